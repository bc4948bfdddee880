import { checkName, type NameKind, type NameResult } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

/**
 * Checks whether a name may be used. A project's must differ from those of the user's networks, except removed ones.
 */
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
