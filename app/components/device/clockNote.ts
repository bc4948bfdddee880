import { zoneOffset } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';

/**
 * Whose clock some times follow, for a page that shows the phone's and the project's, or the account's. Nothing while both
 * show the same. `zone`: the project's, or the account's.
 */
export const clockNote = (whose: 'phone' | 'project' | 'account', zone?: string | null): string | undefined => {
  const now = Date.now();
  if (zoneOffset(now, zone) === zoneOffset(now)) return undefined;
  return I18n.t(`devDetail.${whose}Time`);
};
