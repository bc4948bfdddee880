import { isCalledOff } from '#/core/changes/Canceled';
import { ensureSuccess, Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { WrongPassword } from '#/model/onSite/deviceAccess';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import { networkIdOf } from '#/services/device/deviceNetwork';
import type { BridgeTarget } from './BridgeAccess';
import { atBridge, login } from './bridgeSession';
import type { useBridge } from './useBridge';

type BridgeRunner = ReturnType<typeof useBridge>;

/** Signs in with the bridges' new password: the connected one ends its sessions with the old one. */
export const loginAnew = (target: BridgeTarget, password: string) =>
  retryUntilAnswered(() => ensureSuccess(atBridge(target, () => login(target, () => false, password)))).catch(
    (error) => {
      if (error instanceof WrongPassword) throw new Error(I18n.t('netBridgeMng.passwordNotTaken'));
      // Without the Wi-Fi, nobody can tell whether the bridges took the password.
      throw isCalledOff(error) ? new Unanswered() : error;
    },
  );

/**
 * Gives a new password to one bridge, or without `sn` to all. The bridge may end its sessions before it answers. The
 * request is then repeated with the password that it takes by now.
 */
export const givePassword = async (
  runAtBridge: BridgeRunner,
  network: NetworkRecord,
  newPassword: string,
  sn?: string,
) => {
  const request = { lnid: networkIdOf(network), lgid: network.lgid, newPassword };
  const write = () => ensureSuccess(runAtBridge((weburl, sid) => nbSetWebPassword(weburl, sid, true, request, sn)));
  await write().catch(async (firstError) => {
    if (!(firstError instanceof Unanswered)) throw firstError;
    // If the second request can't be sent, nobody knows whether the first was carried out.
    await write().catch((error) => {
      throw error instanceof Refused ? error : firstError;
    });
  });
};

/** Trying several does no harm: bridges don't count wrong passwords. */
const MAX_FORMER_PASSWORDS = 3;

/**
 * Returns what to store before the bridges get a new password: from then on they may have the old, the new or an older
 * one.
 */
export const passwordsBefore = (
  { triedPassword, formerPasswords = [] }: NetworkRecord,
  newPassword: string,
): Partial<NetworkRecord> => {
  const olderPasswords = [triedPassword, ...formerPasswords].filter(
    (password) => password !== undefined && password !== newPassword,
  );
  return {
    triedPassword: newPassword,
    formerPasswords: [...new Set(olderPasswords as string[])].slice(0, MAX_FORMER_PASSWORDS),
  };
};

/**
 * Returns what to store of a password that a bridge has accepted. The former one stays: another bridge may still have
 * it. In projects with other devices, `kestroPassword` is theirs.
 */
export const passwordToKeep = (
  { isBridgeProject, kestroPassword, triedPassword }: NetworkRecord,
  password?: string,
): Partial<NetworkRecord> => {
  if (!isBridgeProject) return { triedPassword: password };
  return { kestroPassword: password, triedPassword: password === kestroPassword ? triedPassword : kestroPassword };
};
