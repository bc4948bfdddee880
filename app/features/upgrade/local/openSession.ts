import { I18n } from '#/core/text/I18n';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt, WrongPassword } from '#/model/onSite/deviceAccess';
import type { OnSiteNetwork } from '#/model/onSite/keepOnRecord';
import { openUnasked, openWithPassword, rememberPassword } from '#/model/onSite/knownPasswords';

/**
 * Signs in to a device, and returns the session with the password. Tries the passwords that the phone knows, then asks
 * the user until the device accepts his. Returns undefined if he cancels. `sn`: the device's serial number, if it is
 * known. Then known passwords that this device has refused before aren't sent again, and the user's is remembered.
 */
export const openSession = async (host: string, network: OnSiteNetwork, sn?: string) => {
  const { open } = deviceAt(host);
  let question = I18n.t('localUpgrade.inputCorrectPwd');
  const openWith = async (password: string) => {
    try {
      return { sid: await open(password), password };
    } catch (error) {
      // It may say how many tries are left.
      if (error instanceof WrongPassword) question = I18n.t('localUpgrade.passwordRefused', { reason: error.message });
      throw error;
    }
  };
  const ask = () => askDevicePassword(question);
  if (!sn) return (await openWithPassword(network, openWith, ask))?.session;
  const session = await openUnasked(network, sn, openWith);
  if (session) return session;
  const login = await openWithPassword({}, openWith, ask);
  if (login) rememberPassword(network, sn, login.password);
  return login?.session;
};
