import { zoneOffset } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';

/**
 * Says whose clock the times on a page follow. Returns undefined if the phone's clock shows the same as the one in
 * `zone`, the project's or account's time zone.
 */
export const clockNote = (whose: 'phone' | 'project' | 'account', zone?: string | null): string | undefined => {
  const now = Date.now();
  if (zoneOffset(now, zone) === zoneOffset(now)) return undefined;
  return I18n.t(`devDetail.${whose}Time`);
};
