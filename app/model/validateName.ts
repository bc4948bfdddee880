import { checkName, type NameKind, type NameResult } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

/** Whether a name may be used; for a project also whether none of the user's networks bears it, but for removed ones. */
export const validateName = (text: string, kind: NameKind = 'progectName'): NameResult => {
  const isOwn = isOwnedBy(getOwner());
  const isTaken =
    kind === 'progectName' &&
    text === text.trim() &&
    text !== '' &&
    networkStore.queryNetwork({
      filter: (network) => network.networkName === text && network.syncNimboStatus !== 'DELETE' && isOwn(network),
    }).length > 0;
  return isTaken ? { success: false, message: I18n.t('validate.projectRedundant') } : checkName(text, kind);
};
