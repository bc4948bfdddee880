import { Canceled } from '#/core/changes/Canceled';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { withTimeout } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt, WrongPassword } from '#/model/onSite/deviceAccess';
import type { OnSiteNetwork } from '#/model/onSite/keepOnRecord';
import {
  isPasswordPresent,
  openUnasked,
  openWithPassword,
  passwordsOf,
  rememberPassword,
} from '#/model/onSite/knownPasswords';
import { demandSameDevice } from '#/model/onSite/ownNetwork';
import { DeviceError, isRefusal } from '#/services/device/DeviceError';
import { loqSetKestroPassword, loqTestPassword } from '#/services/switch/loq/loqCare';
import { loqToken } from '#/services/switch/loq/loqDigest';
import { switchCodes } from '#/services/switch/SwitchPort';

type SwitchDevice = {
  serialNumber: string;
  ip?: string;
  softwareVersion?: string;
  /** "LOQ", "FEP" or "SWITCH": in the cloud's records `productType`, in those of devices `product`. */
  productType?: string;
  product?: string;
  /** Sent with every request to the switch. */
  kestroUserToken?: string;
};

/** `code` 0: the login is in `kestroUserToken`, and on the device's record. */
type SwitchLogin = { code: number; msg: string; kestroUserToken?: string };

const LOGIN_TIMEOUT_MS = 5000;

const openSmart = async (device: SwitchDevice, password: string): Promise<string> => {
  const token = loqToken(device, password);
  const { code, msg } = await loqTestPassword(device.ip ?? '', token);
  if (code === switchCodes.wrongPassword) throw new WrongPassword(I18n.t('utils.wrongPwd'));
  if (code !== 0) throw new DeviceError(msg, code);
  return token;
};

const openManaged = async ({ serialNumber, ip = '' }: SwitchDevice, password: string): Promise<string> => {
  try {
    const sid = await withTimeout(deviceAt(ip).open(password), LOGIN_TIMEOUT_MS);
    await demandSameDevice(serialNumber, ip, sid);
    return sid;
  } catch (error) {
    if (error instanceof WrongPassword) throw error;
    // The message may say for how long the switch is locked.
    const msg = isRefusal(error) ? error.message : I18n.t('NetDevDhcpSnooping.getDevInfoAbnormal');
    throw new DeviceError(msg, switchCodes.unreachable);
  }
};

/**
 * Gives a smart switch the network's password, so that the next tool needn't ask for one. Returns its login and
 * password.
 */
const alignPassword = async (device: SwitchDevice, token: string, password: string, network: OnSiteNetwork) => {
  const { kestroPassword: networkPassword } = network;
  // If the network's password can't be read now, the switch keeps its own.
  if (!networkPassword || password === networkPassword) return { token, password };
  if (!(await isPasswordPresent(network))) return { token, password };
  const { code } = await loqSetKestroPassword(device.ip ?? '', token, networkPassword);
  if (code !== 0) return { token, password };
  overlays.show({
    kind: 'alert',
    title: I18n.t('common.notice'),
    message: I18n.t('NetDevDhcpSnooping.switchPasswordChange'),
    buttons: [{ text: I18n.t('common.confirm') }],
  });
  return { token: loqToken(device, networkPassword), password: networkPassword };
};

/**
 * Signs in to a switch on site, with a password that the phone knows or one that the user types, and returns the
 * session. Gives a smart switch the network's password, if it has another. Throws `Canceled` if the user types none.
 */
const logIn = async (device: SwitchDevice, network: OnSiteNetwork): Promise<string> => {
  const { serialNumber: sn } = device;
  const isSmart = (device.productType ?? device.product) === 'LOQ';
  let refusal = '';
  const open = (password: string) =>
    (isSmart ? openSmart : openManaged)(device, password).catch((error) => {
      refusal = error.message;
      throw error;
    });
  const knownLogin = await openUnasked(network, sn, async (password) => ({ session: await open(password), password }));
  // A smart switch may still have its own password, because it could not take the network's.
  if (knownLogin && (!isSmart || passwordsOf(network).includes(knownLogin.password))) return knownLogin.session;
  const askUser = (isRefused: boolean) => {
    const question = I18n.t('NetDevDhcpSnooping.enterPassword', { device: transformDeviceInfo(device).devname, sn });
    return askDevicePassword(isRefused ? `${question}\n${refusal}` : question);
  };
  const login = knownLogin ?? (await openWithPassword({}, open, askUser));
  if (!login) throw new Canceled();
  const { token, password } = isSmart
    ? await alignPassword(device, login.session, login.password, network)
    : { token: login.session, password: login.password };
  rememberPassword(network, sn, password);
  return token;
};

const logins = new Map<string, Promise<string>>();

/** Calls at the same time share one login, because the switch counts wrong passwords. */
const logInOnce = (device: SwitchDevice, network: OnSiteNetwork) => {
  const { serialNumber: sn } = device;
  const login = logins.get(sn) ?? logIn(device, network).finally(() => void logins.delete(sn));
  logins.set(sn, login);
  return login;
};

/**
 * Logs in to one switch with a known password, or with one that the user types. Throws only `Canceled`. Log in to one
 * switch after the other, because only one question can be on screen.
 */
export const _loginLoqDevice = async (device: SwitchDevice, network: OnSiteNetwork): Promise<SwitchLogin> => {
  try {
    device.kestroUserToken = await logInOnce(device, network);
    return { code: 0, msg: '', kestroUserToken: device.kestroUserToken };
  } catch (error) {
    if (error instanceof DeviceError) return { code: error.code, msg: error.message };
    throw error;
  }
};
