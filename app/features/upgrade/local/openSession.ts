import { I18n } from '#/core/text/I18n';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt, WrongPassword } from '#/model/onSite/deviceAccess';

/**
 * A session at a device, by its address or URL, with the password that opened it. The user is asked for the password until the device takes it;
 * nothing when he calls it off.
 */
export const openSession = async (host: string, known?: string) => {
  const { open } = deviceAt(host);
  let question = I18n.t('localUpgrade.inputCorrectPwd');
  let password = known ?? (await askDevicePassword(question));
  while (password !== undefined) {
    try {
      return { sid: await open(password), password };
    } catch (error) {
      if (!(error instanceof WrongPassword)) throw error;
      // It may say how many tries are left.
      question = I18n.t('localUpgrade.passwordRefused', { reason: error.message });
      password = await askDevicePassword(question);
    }
  }
  return undefined;
};
