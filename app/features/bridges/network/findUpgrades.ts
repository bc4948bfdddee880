import { type FirmwareUpgradeNeed, findUpgrade, isNeedUpgrade } from '#/features/upgrade';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { isIn } from '../access/belonging';

/** The newer firmware of each model, and the bridges that need it. */
export type BridgeUpgrades = {
  devType: string;
  target: NonNullable<FirmwareUpgradeNeed['target']>;
  devList: BridgeDetail[];
}[];

export type FoundUpgrades = {
  upgradeList: BridgeUpgrades;
  /** The cloud didn't answer, and may have newer firmware. */
  isUnsure: boolean;
};

/**
 * Returns the newer firmware for the wireless bridges of a network, by model. Leaves out linked bridges of other
 * networks, which wouldn't get it from these. `isUnsure`: the cloud hasn't answered, so there may be more.
 */
export const findUpgrades = async (bridges: BridgeDetail[], lnid: string): Promise<FoundUpgrades> => {
  const upgradeList: BridgeUpgrades = [];
  let isUnsure = false;
  const checkedModels = new Set<string>();
  for (const bridge of bridges.filter((otherBridge) => isIn(otherBridge, lnid))) {
    const { dev_type: devType, hardversion, softversion } = bridge;
    // `findUpgrade` also asks the cloud: once for each model.
    const findFirmware = checkedModels.has(devType) ? isNeedUpgrade : findUpgrade;
    checkedModels.add(devType);
    const need = await findFirmware(devType, hardversion, softversion);
    if (!need.needUpgrade) {
      isUnsure ||= !!need.isUnsure;
      continue;
    }
    const { target } = need;
    const knownUpgrade = upgradeList.find((upgrade) => upgrade.devType === devType);
    if (knownUpgrade) Object.assign(knownUpgrade, { target, devList: [...knownUpgrade.devList, bridge] });
    else upgradeList.push({ devType, target, devList: [bridge] });
  }
  return { upgradeList, isUnsure };
};
