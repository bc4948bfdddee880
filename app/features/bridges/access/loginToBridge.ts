import { Canceled } from '#/core/changes/Canceled';
import { I18n } from '#/core/text/I18n';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { WrongPassword } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbGetSysinfo } from '#/services/device/bridges/bridgeCare';
import { nbKestroLogin } from '#/services/device/bridges/bridgeLogin';
import { isBridgeWifi } from '#/services/device/bridges/bridgeRecords';
import type { BridgeAccess } from './BridgeAccess';
import { whileHere } from './whileHere';

/** Another device has answered, not a bridge. */
export class NoBridge extends Error {
  constructor() {
    super(I18n.t('netBridgeMng.currentDeviceNotBridgeDevice'));
  }
}

const LOGIN_TRIES = 3;

type BridgeLogin = BridgeAccess & { kestroSid: string; kestroPsd: string };

/**
 * Signs in to a wireless bridge with a known password, or asks the user for one. Throws `Canceled` if he gives none,
 * `WrongPassword` if `mayAsk` forbids to ask, and `NoBridge` if another device answers. `wifi`: the phone's Wi-Fi,
 * which the question names. `sparePassword`: a password to try before asking.
 */
export const loginToBridge = async (
  weburl: string,
  { kestroPsd: acceptedPassword, ...network }: Partial<NetworkRecord & BridgeAccess>,
  wifi = '',
  mayAsk = whileHere(),
  sparePassword?: string,
): Promise<BridgeLogin> => {
  const open = async (password: string) => {
    const sid = await nbKestroLogin(weburl, '', password, LOGIN_TRIES, { stop: false });
    if (!sid) throw new WrongPassword();
    return sid;
  };
  const question = I18n.t(wifi ? 'netBridgeMng.bridgePasswordOn' : 'netBridgeMng.bridgePassword', { wifi });
  // Other devices count wrong passwords, so former ones are tried only where a bridge must answer.
  const formerPasswords = !wifi || isBridgeWifi(wifi) ? network.formerPasswords : undefined;
  const untriedPasswords = [...(formerPasswords ?? []), ...(sparePassword ? [sparePassword] : [])];
  let message = question;
  const nextPassword = async () => {
    const untriedPassword = untriedPasswords.shift();
    if (untriedPassword) return untriedPassword;
    if (!mayAsk()) throw new WrongPassword(I18n.t('netBridgeMng.pwdError'));
    const typedPassword = await askDevicePassword(message);
    message = I18n.t('netBridgeMng.bridgeRefusesPassword');
    return typedPassword;
  };
  const login = await openWithPassword(network, open, nextPassword, acceptedPassword);
  if (!login) throw new Canceled();
  const { session: kestroSid, password: kestroPsd } = login;
  const sysinfo = await nbGetSysinfo(weburl, kestroSid);
  if (`${sysinfo.productType}`.toUpperCase() !== 'PYK') throw new NoBridge();
  return { weburl, kestroSid, kestroPsd, sysinfo, sn: sysinfo.serial_num };
};
