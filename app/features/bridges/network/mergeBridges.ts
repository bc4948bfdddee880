import { askDevicePassword } from '#/components/overlay/askDevicePassword';
import { Canceled } from '#/core/Canceled';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { nbMergeDevice } from '#/services/device/bridges/bridgeCare';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import type { BridgePlace } from '../access/BridgeAccess';
import { accessOf } from '../access/bridgeSession';
import { atReached } from './atReached';
import { type BridgesOfNetwork, isWithoutNetwork } from './loadBridges';

/** So long the bridges need after they have agreed. */
const JOINING = 20000;
const UNANSWERED = -1000;

/** The one that the bridges of the project share. */
const passwordOf = async (place: BridgePlace, isNew: boolean) => {
  // A new bridge was opened with a password of its own.
  const known = (!isNew && accessOf(place).kestroPsd) || place.network.kestroPassword;
  const password = known || (await askDevicePassword(I18n.t('netBridgeMng.passwordOfProject')));
  if (!password) throw new Canceled();
  return password;
};

const haveJoined = async (place: BridgePlace, sns: string[]) => {
  const { wdsList } = await atReached(place, readBridgePairs);
  const bridges = wdsList.flatMap(({ list_pair }) => list_pair.deviceList);
  return sns.every((sn) => bridges.some((one) => one.sn === sn && !isWithoutNetwork(one)));
};

/** Takes the new bridges into the network of those that they are linked to. Fails with the bridge's reason. */
export const mergeBridges = async (place: BridgePlace, { isNew, newSnList, targetSn }: BridgesOfNetwork) => {
  if (!newSnList.length || !targetSn) throw new Error(I18n.t('netBridgeMng.noEquipmentRequiredProject'));
  const password = await passwordOf(place, isNew);
  const request = { fromNetworkId: '0', toNetworkId: place.network.lnid, type: 'noenc', password } as const;
  const { success, code, data } = await atReached(place, (weburl, sid) =>
    nbMergeDevice(weburl, sid, { ...request, fromSn: newSnList, sn: [targetSn] }),
  );
  const isRefused = success ? data?.result !== 'success' : code !== UNANSWERED;
  if (!isRefused) await commonDelay(JOINING);
  if (isRefused || (!success && !(await haveJoined(place, newSnList).catch(() => false)))) {
    throw new Error(data?.reason || I18n.t('netBridgeMng.addFailed') + I18n.t('netBridgeMng.deviceReturnedError'));
  }
  // The new ones open with it from now on.
  await keepOnRecord(place.network, { kestroPassword: password }, true);
};
