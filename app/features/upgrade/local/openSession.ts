import { I18n } from '#/core/text/I18n';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt, WrongPassword } from '#/model/onSite/deviceAccess';
import type { OnSiteNetwork } from '#/model/onSite/keepOnRecord';
import { openUnasked, openWithPassword, rememberPassword } from '#/model/onSite/knownPasswords';

/**
 * A session at a device, by its address or URL, with the password that opened it. The user is asked for the password until the device takes it;
 * nothing when he calls it off. `sn`: where it is known which device that is, no refused password is sent there again.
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
  if (!sn) return (await openWithPassword(network, openWith, ask))?.opened;
  const known = await openUnasked(network, sn, openWith);
  if (known) return known;
  const login = await openWithPassword({}, openWith, ask);
  if (login) rememberPassword(network, sn, login.password);
  return login?.opened;
};
