import { askDevicePassword } from '#/components/overlay/askDevicePassword';
import { tell } from '#/components/overlay/tell';
import { withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { deviceAt, WrongPassword } from '#/model/onSite/deviceAccess';
import { loqSetKestroPassword, loqTestPassword } from '#/services/switch/loq/loqCare';
import { loqToken } from '#/services/switch/loq/loqDigest';
import { switchCodes } from '#/services/switch/SwitchPort';

export type SwitchDevice = {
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
export type SwitchLogin = { code: number; msg: string; kestroUserToken?: string };

/** The user called the question for a password off. */
export class Canceled extends Error {
  constructor() {
    super('User canceled.');
  }
}

const LIMIT = 5000;

const askPassword = async (isRefused: boolean) => {
  const question = isRefused ? 'createNet.devicePwdRefused' : 'NetDevDhcpSnooping.enterPassword';
  const typed = await askDevicePassword(I18n.t(question));
  if (typed === undefined) throw new Canceled();
  return typed;
};

/** A smart switch takes the network's password over, so that the next tool needs none. */
const loginSmart = async (device: SwitchDevice, networkPassword: string, typed?: string): Promise<SwitchLogin> => {
  const { ip = '' } = device;
  const password = typed ?? (networkPassword || (await askPassword(false)));
  const token = loqToken(device, password);
  const { code, msg } = await loqTestPassword(ip, token);
  if (code === switchCodes.wrongPassword) {
    return loginSmart(device, networkPassword, await askPassword(password !== networkPassword));
  }
  if (code !== 0) return { code, msg };
  // One that can't be read now is no password to give to a switch.
  if (!networkPassword || password === networkPassword) return { code: 0, msg: '', kestroUserToken: token };
  const changed = await loqSetKestroPassword(ip, token, networkPassword);
  if (changed.code !== 0) return { code: 0, msg: '', kestroUserToken: token };
  tell('common.notice', I18n.t('NetDevDhcpSnooping.switchPasswordChange'));
  return { code: 0, msg: '', kestroUserToken: loqToken(device, networkPassword) };
};

const loginManaged = async (device: SwitchDevice, networkPassword: string, typed?: string): Promise<SwitchLogin> => {
  const password = typed ?? (networkPassword || (await askPassword(false)));
  try {
    const kestroUserToken = await withTimeout(deviceAt(device.ip ?? '').open(password), LIMIT);
    return { code: 0, msg: '', kestroUserToken };
  } catch (error) {
    if (error instanceof WrongPassword) {
      return loginManaged(device, networkPassword, await askPassword(password !== networkPassword));
    }
    return { code: switchCodes.unreachable, msg: I18n.t('NetDevDhcpSnooping.getDevInfoAbnormal') };
  }
};

/**
 * Logs in to one switch with the network's password, or with the one that the user then types. Fails with `Canceled`
 * only. One after another: there is one question at a time.
 */
export const _loginLoqDevice = async (device: SwitchDevice, networkPassword: string): Promise<SwitchLogin> => {
  const isSmart = (device.productType ?? device.product) === 'LOQ';
  const login = await (isSmart ? loginSmart : loginManaged)(device, networkPassword);
  if (login.kestroUserToken) device.kestroUserToken = login.kestroUserToken;
  return login;
};
