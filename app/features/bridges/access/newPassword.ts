import { isCalledOff } from '#/core/changes/Canceled';
import { ensureSuccess, Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { WrongPassword } from '#/model/onSite/deviceAccess';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import { networkIdOf } from '#/services/device/deviceNetwork';
import type { BridgePlace } from './BridgeAccess';
import { atBridge, login } from './bridgeSession';
import type { useBridge } from './useBridge';

type Ask = ReturnType<typeof useBridge>;

/** Signs in with the password that the bridges were given: the one that is reached ends its sessions with the old one. */
export const loginAnew = (place: BridgePlace, password: string) =>
  retryUntilAnswered(() => ensureSuccess(atBridge(place, () => login(place, () => false, password)))).catch((error) => {
    if (error instanceof WrongPassword) throw new Error(I18n.t('netBridgeMng.passwordNotTaken'));
    // Who doesn't come back to their Wi-Fi can't see whether they took it.
    throw isCalledOff(error) ? new Unanswered() : error;
  });

/**
 * Tells one bridge its new password, or with no `sn` all of the network. It may end its sessions before it has answered: it is
 * told once more, with whichever password it takes by then.
 */
export const givePassword = async (ask: Ask, network: NetworkRecord, newPassword: string, sn?: string) => {
  const given = { lnid: networkIdOf(network), lgid: network.lgid, newPassword };
  const write = () => ensureSuccess(ask((weburl, sid) => nbSetWebPassword(weburl, sid, true, given, sn)));
  await write().catch(async (unanswered) => {
    if (!(unanswered instanceof Unanswered)) throw unanswered;
    // What keeps the second one from going out says nothing of the first.
    await write().catch((error) => {
      throw error instanceof Refused ? error : unanswered;
    });
  });
};

/** Trying several does no harm: bridges don't count wrong passwords. */
const MAX_FORMER_PASSWORDS = 3;

/** What the phone keeps before the bridges get a new password: from then on they may have either, or an older one. */
export const passwordsBefore = (
  { triedPassword, formerPasswords = [] }: NetworkRecord,
  newPassword: string,
): Partial<NetworkRecord> => {
  const former = [triedPassword, ...formerPasswords].filter((one) => one !== undefined && one !== newPassword);
  return {
    triedPassword: newPassword,
    formerPasswords: [...new Set(former as string[])].slice(0, MAX_FORMER_PASSWORDS),
  };
};

/**
 * What the phone keeps of a password that a bridge takes. The one before stays, since another bridge may still have it. Where
 * there are more devices than bridges, those have their own.
 */
export const passwordToKeep = (
  { isBridgeProject, kestroPassword, triedPassword }: NetworkRecord,
  password?: string,
): Partial<NetworkRecord> => {
  if (!isBridgeProject) return { triedPassword: password };
  return { kestroPassword: password, triedPassword: password === kestroPassword ? triedPassword : kestroPassword };
};
