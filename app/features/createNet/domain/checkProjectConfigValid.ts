import { checkKestroPassword, checkName, type Validity } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { validateName } from '#/model/validateName';
import { findRecord } from './newProject';

const LONGEST_ALIAS = 64;

const refused = (key: string): Validity => ({ isValid: false, msg: I18n.t(key) });

/**
 * Whether a network may be created under this name, with this password and scene. `networkId`: the network at hand, whose
 * creation may have come far enough for a record of that name.
 */
export const checkProjectConfigValid = (
  networkName: string,
  networkMgrPwd: unknown,
  sceneKey?: string,
  sceneAlias = '',
  networkId = '',
): Validity => {
  const isOwn = findRecord(networkId)?.networkName === networkName;
  const { success, message } = isOwn ? checkName(networkName, 'progectName') : validateName(networkName);
  if (!success) return { isValid: false, msg: message };
  if (!networkMgrPwd || typeof networkMgrPwd !== 'string') return refused('domain.setDevMngPassword');
  const password = checkKestroPassword(networkMgrPwd);
  if (!password.isValid) return password;
  if (!sceneKey) return refused('domain.selectProgramType');
  if (sceneKey === 'COMMON' && sceneAlias.length > LONGEST_ALIAS) return refused('domain.aliasSceneName');
  return { isValid: true, msg: '' };
};
