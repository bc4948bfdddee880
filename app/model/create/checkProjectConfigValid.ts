import { checkKestroPassword, checkName, type Validity } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { validateName } from '#/model/validateName';
import { findRecord } from './newProject';

const MAX_ALIAS_LENGTH = 64;

type Field = 'name' | 'password' | 'scene' | 'alias';
type Checked = Validity & { field?: Field };

const refused = (field: Field, key: string): Checked => ({ isValid: false, msg: I18n.t(key), field });

/**
 * Checks whether a network may be created with this name, password and scene, and returns the first field that is wrong.
 * `networkId`: the network itself, which may already have a record with the name after an earlier attempt.
 */
export const checkProjectConfigValid = (
  networkName: string,
  networkMgrPwd: unknown,
  sceneKey?: string,
  sceneAlias = '',
  networkId = '',
): Checked => {
  const isOwn = findRecord(networkId)?.networkName === networkName;
  const { success, message } = isOwn ? checkName(networkName, 'progectName') : validateName(networkName);
  if (!success) return { isValid: false, msg: message, field: 'name' };
  if (!networkMgrPwd || typeof networkMgrPwd !== 'string') return refused('password', 'domain.setDevMngPassword');
  const password = checkKestroPassword(networkMgrPwd);
  if (!password.isValid) return { ...password, field: 'password' };
  if (!sceneKey) return refused('scene', 'domain.selectProgramType');
  if (sceneKey === 'COMMON' && sceneAlias.length > MAX_ALIAS_LENGTH) return refused('alias', 'domain.aliasSceneName');
  return { isValid: true, msg: '' };
};
