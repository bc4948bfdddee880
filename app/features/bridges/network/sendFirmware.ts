import { labelled } from '#/core/text/phrases';
import { doDevicePykUpGrade, downloadFirmware, isOlder, newestOf } from '#/features/upgrade';
import { notePhoneUpgrade } from '#/model/devices/phoneUpgrades';
import { readBridgeDetails } from '#/services/device/bridges/bridgePairs';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import type { BridgeTarget } from '../access/BridgeAccess';
import { accessOf, atBridge } from '../access/bridgeSession';
import type { BridgeUpgrades } from './findUpgrades';

export const readVersions = async (target: BridgeTarget): Promise<BridgeDetail[]> =>
  (await atBridge(target, readBridgeDetails)).wdsList.flatMap(({ list_pair }) => list_pair);

type Upgrade = BridgeUpgrades[number];

export const isUpgraded = ({ softversion = '' }: BridgeDetail, { target }: Pick<Upgrade, 'target'>) =>
  !isOlder(softversion, newestOf(target).versionCode);

/**
 * Sends newer firmware to all wireless bridges of one model, unless they have it already. Downloads it before if the
 * phone doesn't have the file.
 */
const sendToModel = async (
  bridgeTarget: BridgeTarget,
  { target, devType, devList }: Upgrade,
  onProgress: (percent: number) => void,
) => {
  const currentBridges = await readVersions(bridgeTarget);
  const currentStateOf = (bridge: BridgeDetail) => currentBridges.find(({ sn }) => sn === bridge.sn) ?? bridge;
  // Another user or an earlier attempt may have installed it.
  if (devList.every((bridge) => isUpgraded(currentStateOf(bridge), { target }))) return;
  // A file on the phone is complete: broken downloads aren't kept.
  if (!target.existFirmwareFile) await downloadFirmware(target, () => {}, new AbortController().signal);
  const fault = await atBridge(bridgeTarget, (weburl, sid) =>
    doDevicePykUpGrade(weburl, sid, newestOf(target), onProgress),
  );
  if (fault) throw new Error(labelled(devType, fault));
  for (const { sn } of devList) notePhoneUpgrade(bridgeTarget.network.lnid, sn);
};

/**
 * Sends the firmware to the connected bridge, which passes it on to all of the same model. Its own model comes last,
 * because it restarts afterwards.
 */
export const sendFirmware = async (
  target: BridgeTarget,
  upgrades: BridgeUpgrades,
  onProgress: (percent: number) => void,
) => {
  const { sn } = accessOf(target);
  const isForConnectedBridge = ({ devList }: Upgrade) => devList.some((bridge) => bridge.sn === sn);
  const ownModelLast = [...upgrades].sort((a, b) => Number(isForConnectedBridge(a)) - Number(isForConnectedBridge(b)));
  for (const [index, upgrade] of ownModelLast.entries()) {
    await sendToModel(target, upgrade, (percent) => onProgress((index * 100 + percent) / ownModelLast.length));
  }
};
