import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import type { BridgeTarget } from '../access/BridgeAccess';
import { demandChange } from '../access/belonging';
import { givePassword, loginAnew, passwordsBefore, passwordToKeep } from '../access/newPassword';
import type { useBridge } from '../access/useBridge';
import { bridgesOf } from '../network/loadBridges';

type BridgeRunner = ReturnType<typeof useBridge>;

/** The bridges of a network, as its page shows them. */
export type NamedBridge = { sn: string; name: string };

/** Returns the bridges that are online, or undefined if they can't be read. Waiting for the others would be useless. */
const readOnlineSns = async (runAtBridge: BridgeRunner) => {
  const pairs = await runAtBridge(readBridgePairs).catch(() => undefined);
  return pairs && bridgesOf(pairs.wdsList).map(({ sn }) => sn);
};

/**
 * Gives all wireless bridges of a network a new password. The connected one may end its sessions before it answers, so
 * a login shows whether it took the password. Each of the others has to confirm it. Throws with the names of those that
 * don't; for them the phone keeps the old password, too.
 */
export const changePassword = async (
  runAtBridge: BridgeRunner,
  target: BridgeTarget,
  newPassword: string,
  bridges: NamedBridge[],
): Promise<void> => {
  await demandChange(target);
  const { network } = target;
  const { triedPassword, formerPasswords } = network;

  // Stored before the change: from then on, bridges may have either password.
  if (network.kestroPassword !== newPassword) await keepOnRecord(network, passwordsBefore(network, newPassword), true);
  try {
    await givePassword(runAtBridge, network, newPassword);
  } catch (error) {
    // Refused or never sent: the bridges keep the old one.
    if (!(error instanceof Unanswered)) {
      await keepOnRecord(network, { triedPassword, formerPasswords }, true);
      throw error;
    }
  }
  const { sn: connectedSn } = await loginAnew(target, newPassword);
  await keepOnRecord(network, passwordToKeep(network, newPassword), true);

  const onlineSns = await readOnlineSns(runAtBridge);
  const missedNames: string[] = [];
  for (const { sn, name } of bridges.filter((bridge) => bridge.sn !== connectedSn)) {
    if (onlineSns && !onlineSns.includes(sn)) {
      missedNames.push(name);
      continue;
    }
    await givePassword(runAtBridge, network, newPassword, sn).catch((error) => {
      // Other bridges have the new password already, so the change can't count as cancelled.
      if (error instanceof Canceled) throw new Unanswered();
      missedNames.push(name);
    });
  }
  if (missedNames.length) throw new Error(I18n.t('netBridgeMng.passwordMissed', { names: listed(missedNames) }));
};
