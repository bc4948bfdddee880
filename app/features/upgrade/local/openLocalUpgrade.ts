import { navigate, type Routes, type replace } from '#/core/navigation';
import { phoneRun } from '#/core/startRun';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import type { FirmwareTarget } from './firmwareNeed';
import { localUpgradeKey } from './useLocalUpgrade';

export type OnSiteUpgrade = {
  network: NetworkRecord;
  /** What `isNeedUpgrade` found. */
  targetVersion: FirmwareTarget;
  /** The device to upgrade; without it, the network's main device. */
  device?: DeviceRecord;
  needGobackHome?: boolean;
  /** Opened by the search for new devices, which starts again afterwards. */
  isCreateNet?: boolean;
};

/** The parameters of the upgrades that were begun, by the device's serial number. */
const paramsOfUpgrades = new Map<string, Routes['DeviceUpgrade']>();

/**
 * Opens the page on which the upgrade begins at once. Call it when the phone has the file and is on the network's
 * Wi-Fi.
 */
export const beginLocalUpgrade = (upgrade: OnSiteUpgrade, open: typeof navigate | typeof replace) => {
  const { network, device } = upgrade;
  const sn = device?.serialNumber ?? network.masterList?.[0]?.serialNumber ?? network.mainDeviceSn ?? '';
  const params = { ...upgrade, sn, kestroSid: device ? undefined : network.kestroUserToken };
  paramsOfUpgrades.set(sn, params);
  open('DeviceUpgrade', params);
};

/** Opens the device's upgrade that runs on this phone. */
export const followLocalUpgrade = async (sn: string) => {
  const params = paramsOfUpgrades.get(sn);
  // It may just have ended, and its screen would begin anew.
  if (params && (await phoneRun(localUpgradeKey(sn))).isRunning) navigate('DeviceUpgrade', params);
};

/**
 * Upgrades a device from the phone, beginning with what is missing: the page to download the file, or to join the
 * network's Wi-Fi. Ask the user before: if nothing is missing, it begins at once.
 */
export const openLocalUpgrade = async (upgrade: OnSiteUpgrade, open: typeof navigate | typeof replace = navigate) => {
  const { network, targetVersion } = upgrade;
  if (!targetVersion.existFirmwareFile) return open('UpgradeLocalIng', upgrade);
  const { success } = await checkWifiConnect(network.ssidList, network.mainSsid);
  if (success) beginLocalUpgrade(upgrade, open);
  else open('UpgradeLocalReady', upgrade);
};
