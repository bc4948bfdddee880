import { type FirmwareUpgradeNeed, findUpgrade, isNeedUpgrade } from '#/features/upgrade';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { isIn } from '../access/belonging';

/** By model: the firmware that is newer, and the bridges that need it. */
export type BridgeUpgrades = {
  devType: string;
  target: NonNullable<FirmwareUpgradeNeed['target']>;
  devList: BridgeDetail[];
}[];

/** What the phone's firmware list has for the bridges of a network. Others that they hear would not get it from them. */
export const findUpgrades = async (bridges: BridgeDetail[], lnid: string): Promise<BridgeUpgrades> => {
  const upgrades: BridgeUpgrades = [];
  const asked = new Set<string>();
  for (const bridge of bridges.filter((one) => isIn(one, lnid))) {
    const { dev_type: devType, hardversion, softversion } = bridge;
    // Once for each model the cloud is asked as well.
    const find = asked.has(devType) ? isNeedUpgrade : findUpgrade;
    asked.add(devType);
    const { target } = await find(devType, hardversion, softversion);
    if (!target) continue;
    const known = upgrades.find((one) => one.devType === devType);
    if (known) Object.assign(known, { target, devList: [...known.devList, bridge] });
    else upgrades.push({ devType, target, devList: [bridge] });
  }
  return upgrades;
};
