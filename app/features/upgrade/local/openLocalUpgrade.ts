import { navigate, type replace } from '#/core/navigation';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import type { FirmwareTarget } from './firmwareNeed';

export type OnSiteUpgrade = {
  network: NetworkRecord;
  /** What `isNeedUpgrade` found. */
  targetVersion: FirmwareTarget;
  /** The device to upgrade; without it, the network's main device. */
  device?: DeviceRecord;
  needGobackHome?: boolean;
};

/** The phone has the file and is on the network's Wi-Fi. */
export const beginLocalUpgrade = (given: OnSiteUpgrade, open: typeof navigate | typeof replace) => {
  const { network, device } = given;
  open('DeviceUpgrade', {
    ...given,
    sn: device?.serialNumber ?? network.masterList?.[0]?.serialNumber ?? network.mainDeviceSn,
    kestroSid: device ? undefined : network.kestroUserToken,
  });
};

/**
 * Upgrades a device from the phone, beginning with what is missing: the file, or the network's Wi-Fi. Ask the user before:
 * when nothing is missing, it begins at once.
 */
export const openLocalUpgrade = async (given: OnSiteUpgrade, open: typeof navigate | typeof replace = navigate) => {
  const { network, targetVersion } = given;
  if (!targetVersion.existFirmwareFile) return open('UpgradeLocalIng', given);
  const { success } = await checkWifiConnect(network.ssidList, network.mainSsid);
  if (success) beginLocalUpgrade(given, open);
  else open('UpgradeLocalReady', given);
};
