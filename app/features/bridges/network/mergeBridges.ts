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
import type { BridgePlace } from '../access/BridgeAccess';
import { demandChange, isIn } from '../access/belonging';
import { accessOf, atBridge } from '../access/bridgeSession';
import { loginToBridge } from '../access/loginToBridge';
import { passwordToKeep } from '../access/newPassword';
import { type BridgesOfNetwork, bridgesOf } from './loadBridges';

const JOINING_TIME_MS = 20000;

/** Returns the password that the project's bridges share. The stored one may be old, so the connected bridge checks it. */
const passwordOf = async (place: BridgePlace, isNew: boolean, isAgain: boolean) => {
  const { kestroPassword } = place.network;
  if (!isNew) {
    const known = { kestroPassword: accessOf(place).kestroPsd, triedPassword: kestroPassword };
    return (await atBridge(place, (weburl) => loginToBridge(weburl, known))).kestroPsd;
  }
  // The connected bridge is new and has another password, so it can't check this one. After a failure, the user is asked.
  const password = (!isAgain && kestroPassword) || (await askDevicePassword(I18n.t('netBridgeMng.passwordOfProject')));
  if (!password) throw new Canceled();
  return password;
};

const haveJoined = async (place: BridgePlace, sns: string[]) => {
  const bridges = bridgesOf((await atBridge(place, readBridgePairs)).wdsList);
  return sns.every((sn) => bridges.some((one) => one.sn === sn && isIn(one, networkIdOf(place.network))));
};

/**
 * Adds the new bridges to the network of those that they are linked with. Throws the bridge's reason. `isAgain`: it has failed
 * before.
 */
export const mergeBridges = async (
  place: BridgePlace,
  { isNew, newSnList, targetSn }: BridgesOfNetwork,
  isAgain = false,
) => {
  await demandChange(place);
  if (!newSnList.length || !targetSn) throw new Error(I18n.t('netBridgeMng.noEquipmentRequiredProject'));
  const password = await passwordOf(place, isNew, isAgain);
  const request = { fromNetworkId: '0', toNetworkId: networkIdOf(place.network), type: 'noenc', password } as const;
  const wordless = sentences(I18n.t('netBridgeMng.addFailed'), I18n.t('netBridgeMng.deviceReturnedError'));
  const haveAllJoined = () => haveJoined(place, newSnList);
  const merge = async () => {
    const answer = await atBridge(place, (weburl, sid) =>
      dataOf(nbMergeDevice(weburl, sid, { ...request, fromSn: newSnList, sn: [targetSn] })),
    );
    if (answer?.result !== 'success') throw new Refused(answer?.reason || wordless);
    await commonDelay(JOINING_TIME_MS);
  };
  const lookLater = async () => {
    await commonDelay(JOINING_TIME_MS);
    return haveAllJoined();
  };
  await writeAndVerify(merge, lookLater).catch(async (error) => {
    // Another user may have added them before.
    const wasDone = error instanceof Refused && (await haveAllJoined().catch(() => false));
    if (!wasDone) throw error;
  });
  // The new bridges have this password from now on.
  await keepOnRecord(place.network, passwordToKeep(place.network, password), true);
};
