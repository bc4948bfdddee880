import { Canceled } from '#/core/changes/Canceled';
import { Refused } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { nbMergeDevice } from '#/services/device/bridges/bridgeCare';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import { dataOf } from '#/services/device/deviceCommand';
import { networkIdOf } from '#/services/device/deviceNetwork';
import type { BridgeTarget } from '../access/BridgeAccess';
import { demandChange, isIn } from '../access/belonging';
import { accessOf, atBridge } from '../access/bridgeSession';
import { loginToBridge } from '../access/loginToBridge';
import { passwordToKeep } from '../access/newPassword';
import { type BridgesOfNetwork, bridgesOf } from './loadBridges';

const JOINING_TIME_MS = 20000;

/**
 * Returns the password that the project's bridges share. The stored one may be old, so the connected bridge checks it.
 */
const passwordOfProject = async (target: BridgeTarget, isNew: boolean, hasFailed: boolean) => {
  const { kestroPassword } = target.network;
  if (!isNew) {
    const knownPasswords = { kestroPassword: accessOf(target).kestroPsd, triedPassword: kestroPassword };
    return (await atBridge(target, (weburl) => loginToBridge(weburl, knownPasswords))).kestroPsd;
  }
  // The connected bridge is new and has another password, so it can't check this one. After a failure, the user is
  // asked.
  const password =
    (!hasFailed && kestroPassword) || (await askDevicePassword(I18n.t('netBridgeMng.passwordOfProject')));
  if (!password) throw new Canceled();
  return password;
};

const haveJoined = async (target: BridgeTarget, sns: string[]) => {
  const bridges = bridgesOf((await atBridge(target, readBridgePairs)).wdsList);
  return sns.every((sn) => bridges.some((bridge) => bridge.sn === sn && isIn(bridge, networkIdOf(target.network))));
};

/**
 * Adds new wireless bridges to the network of those that they are linked with. Throws the reason if they refuse.
 * `hasFailed`: an earlier try has failed, so the stored password may be wrong, and the user is asked for it.
 */
export const mergeBridges = async (
  target: BridgeTarget,
  { isNew, newSnList, targetSn }: BridgesOfNetwork,
  hasFailed = false,
) => {
  await demandChange(target);
  if (!newSnList.length || !targetSn) throw new Error(I18n.t('netBridgeMng.noEquipmentRequiredProject'));
  const password = await passwordOfProject(target, isNew, hasFailed);
  const request = { fromNetworkId: '0', toNetworkId: networkIdOf(target.network), type: 'noenc', password } as const;
  const usualReason = sentences(I18n.t('netBridgeMng.addFailed'), I18n.t('netBridgeMng.deviceReturnedError'));
  const haveAllJoined = () => haveJoined(target, newSnList);
  const merge = async () => {
    const answer = await atBridge(target, (weburl, sid) =>
      dataOf(nbMergeDevice(weburl, sid, { ...request, fromSn: newSnList, sn: [targetSn] })),
    );
    if (answer?.result !== 'success') throw new Refused(answer?.reason || usualReason);
    await commonDelay(JOINING_TIME_MS);
  };
  const checkLater = async () => {
    await commonDelay(JOINING_TIME_MS);
    return haveAllJoined();
  };
  await writeAndVerify(merge, checkLater).catch(async (error) => {
    // Another user may have added them before.
    const isDoneAlready = error instanceof Refused && (await haveAllJoined().catch(() => false));
    if (!isDoneAlready) throw error;
  });
  // The new bridges have this password from now on.
  await keepOnRecord(target.network, passwordToKeep(target.network, password), true);
};
