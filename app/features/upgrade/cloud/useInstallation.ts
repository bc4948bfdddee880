import { askTwice, Refused } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { noteUpdated } from '#/model/devices/sentAway';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getLatestLogDetails } from './cloudUpgradeApi';
import { isPreparing } from './preparation';

export const upgradeKey = keyOfNetwork('upgrade');

const INSTALLING_INTERVAL_MS = 10000;

/** Devices that are offline after an hour have another reason, such as a power cut. */
const MAX_INSTALLATION_MS = 3600 * 1000;

/**
 * Returns the serial numbers of the devices that install firmware from the cloud or from this phone. Throws if the
 * cloud doesn't tell, `Refused` if it has answered.
 */
export const readInstalling = async (network: NetworkRecord): Promise<string[]> => {
  if (!network.nimboGroupId || (await isPreparing(network))) return phoneUpgradesOf(network);
  const log = await getLatestLogDetails(network);
  const { success, hasNone, code, msg, status, startTime = 0, logList = [] } = log;
  if (success ? !status : code) throw new Refused(msg, code);
  if (!success && !hasNone) throw new Error(msg);
  const elapsed = Date.now() - startTime;
  const isRunning = status === 'EXECUTING' && elapsed >= 0 && elapsed < MAX_INSTALLATION_MS;
  if (status && !isRunning) noteUpdated(network.lnid);
  return [...phoneUpgradesOf(network), ...(isRunning ? logList.map(({ deviceSn }) => deviceSn) : [])];
};

/** Returns the devices that are offline without installing firmware. */
const readMissing = async (network: NetworkRecord, installing: string[]) => {
  const { success, msg, deviceList } = await getDevicesList(network, true);
  if (!success) throw new Error(msg);
  return deviceList.filter((device) => !isOnlineNow(device) && !installing.includes(device.serialNumber));
};

/**
 * If devices are offline, reads whether firmware is being installed, and which others are `missing` meanwhile. Returns
 * undefined until that is known.
 */
export const useInstalling = (network: NetworkRecord, isAnyAway: boolean): { missing?: DeviceRecord[] } | undefined => {
  const readInstallingTwice = () => askTwice(() => readInstalling(network)).catch(() => phoneUpgradesOf(network));
  const read = async () => {
    const installing = isAnyAway ? await readInstallingTwice() : [];
    return installing.length ? { missing: await readMissing(network, installing) } : {};
  };
  const key = upgradeKey(network, isAnyAway ? 'installing' : 'allThere');
  return useRead<{ missing?: DeviceRecord[] }>(key, read, isAnyAway ? INSTALLING_INTERVAL_MS : undefined).data;
};

/** Returns whether the devices with these serial numbers are offline only because they install firmware. */
export const useInstallation = (network: NetworkRecord, offlineSns: string[]) =>
  useRead(
    upgradeKey(network, 'away', ...offlineSns),
    async () => {
      const isAway = (serialNumber: string) => offlineSns.includes(serialNumber);
      if (!offlineSns.length || phoneUpgradesOf(network).some(isAway)) return { isRunning: offlineSns.length > 0 };
      return { isRunning: (await askTwice(() => readInstalling(network))).some(isAway) };
    },
    offlineSns.length ? INSTALLING_INTERVAL_MS : undefined,
  );
