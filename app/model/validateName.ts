import { checkName, type NameKind, type NameResult } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';

/** Whether a name may be used; for a project also whether no stored network bears it. */
export const validateName = (text: string, kind: NameKind = 'progectName'): NameResult => {
  const isTaken =
    kind === 'progectName' &&
    text === text.trim() &&
    text !== '' &&
    networkStore.queryNetwork({ filter: ({ networkName }) => networkName === text }).length > 0;
  return isTaken ? { success: false, message: I18n.t('validate.projectRedundant') } : checkName(text, kind);
};
