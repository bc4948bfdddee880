import { checkKestroPassword, checkName, type Validity } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { validateName } from '#/model/validateName';
import { findRecord } from './newProject';

const MAX_ALIAS_LENGTH = 64;

type Field = 'name' | 'password' | 'scene' | 'alias';
type ConfigValidity = Validity & { field?: Field };

const invalid = (field: Field, key: string): ConfigValidity => ({ isValid: false, msg: I18n.t(key), field });

/**
 * Checks whether the user may create a network with this name, device password and kind of place (`sceneKey`), and
 * returns the first field that is wrong. The name must be new, unless an earlier attempt to create this network
 * (`networkId`) has stored it.
 */
export const checkProjectConfigValid = (
  networkName: string,
  networkMgrPwd: unknown,
  sceneKey?: string,
  sceneAlias = '',
  networkId = '',
): ConfigValidity => {
  const hasNameAlready = findRecord(networkId)?.networkName === networkName;
  const { success, message } = hasNameAlready ? checkName(networkName, 'progectName') : validateName(networkName);
  if (!success) return { isValid: false, msg: message, field: 'name' };
  if (!networkMgrPwd || typeof networkMgrPwd !== 'string') return invalid('password', 'domain.setDevMngPassword');
  const passwordValidity = checkKestroPassword(networkMgrPwd);
  if (!passwordValidity.isValid) return { ...passwordValidity, field: 'password' };
  if (!sceneKey) return invalid('scene', 'domain.selectProgramType');
  if (sceneKey === 'COMMON' && sceneAlias.length > MAX_ALIAS_LENGTH) return invalid('alias', 'domain.aliasSceneName');
  return { isValid: true, msg: '' };
};
