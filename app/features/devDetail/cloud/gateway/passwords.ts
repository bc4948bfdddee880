import { refuse } from '#/components/network/refuse';
import { askDevicePassword } from '#/components/overlay/askDevicePassword';
import { Urls } from '#/core/constants/Urls';
import { checkVUPass } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { cloudCall } from '#/services/cloud/cloudCall';

const { nimboPath } = Urls;

const common = { timeout: 8000, quiet: true };

/** Gives the gateway another administrator's password. */
export const setManagementPassword = cloudCall((sn: string, password: string) => ({
  method: 'POST',
  route: nimboPath.editVuMgntPassword,
  data: { sn, hostname: '', password },
  ...common,
}));

/** Tells the cloud the password that the gateway has. */
export const verifyPassword = cloudCall((sn: string, userPassword: string) => ({
  method: 'PUT',
  route: nimboPath.editVUVerify,
  data: { sn, userPassword },
  ...common,
}));

/** A password that a gateway may have, without blanks around it; nothing when there is none. */
export const askGatewayPassword = async (title: string): Promise<string | undefined> => {
  const password = (await askDevicePassword(title))?.trim();
  if (password === undefined || checkVUPass(password)) return password;
  refuse(I18n.t('NetInfo.VUPassTip'));
  return undefined;
};
