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

/** A device of ours answers, but no bridge. */
export class NoBridge extends Error {
  constructor() {
    super(I18n.t('netBridgeMng.currentDeviceNotBridgeDevice'));
  }
}

/** How often a bridge is asked again that gives no clear answer. */
const LOGIN_TRIES = 3;

type BridgeLogin = BridgeAccess & { kestroSid: string; kestroPsd: string };

/**
 * Signs in to the bridge at an address with a password that is known, else with one that the user is asked for. Fails with
 * `Canceled` when he gives none, and with `NoBridge` when another device answers. `wifi`: the one that the phone is on, so
 * that he sees whose password is wanted. `spare`: tried before he is asked.
 */
export const loginToBridge = async (
  weburl: string,
  { kestroPsd: taken, ...network }: Partial<NetworkRecord & BridgeAccess>,
  wifi = '',
  mayAsk = whileHere(),
  spare?: string,
): Promise<BridgeLogin> => {
  const open = async (password: string) => {
    const sid = await nbKestroLogin(weburl, '', password, LOGIN_TRIES, { stop: false });
    if (!sid) throw new WrongPassword();
    return sid;
  };
  const question = I18n.t(wifi ? 'netBridgeMng.bridgePasswordOn' : 'netBridgeMng.bridgePassword', { wifi });
  // Where something else may answer, that would count them.
  const former = !wifi || isBridgeWifi(wifi) ? network.formerPasswords : undefined;
  const spares = [...(former ?? []), ...(spare ? [spare] : [])];
  let message = question;
  const ask = async () => {
    const next = spares.shift();
    if (next) return next;
    if (!mayAsk()) throw new WrongPassword(I18n.t('netBridgeMng.pwdError'));
    const typed = await askDevicePassword(message);
    message = I18n.t('netBridgeMng.bridgeRefusesPassword');
    return typed;
  };
  const login = await openWithPassword(network, open, ask, taken);
  if (!login) throw new Canceled();
  const { opened: kestroSid, password: kestroPsd } = login;
  const sysinfo = await nbGetSysinfo(weburl, kestroSid);
  if (`${sysinfo.productType}`.toUpperCase() !== 'PYK') throw new NoBridge();
  return { weburl, kestroSid, kestroPsd, sysinfo, sn: sysinfo.serial_num };
};
