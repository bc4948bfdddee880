import { useRead } from '#/core/useRead';
import { installingHere } from '#/model/devices/brought';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { noteDone } from '#/model/devices/sentAway';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getLatestLogDetails } from './cloudUpgradeApi';

export const upgradeKey = keyOfNetwork('upgrade');

const EVERY = 10000;

/** Who is away when a job has been running for an hour has another reason: his power may have been cut. */
const LONGEST = 3600 * 1000;

/** Those that are installing what the cloud or this phone has given them, by their serial numbers. */
export const readInstalling = async (network: NetworkRecord): Promise<string[]> => {
  const { status, startTime = 0, logList = [] } = await getLatestLogDetails(network);
  const since = Date.now() - startTime;
  const isRunning = status === 'EXECUTING' && since >= 0 && since < LONGEST;
  if (status && !isRunning) noteDone(network.lnid, 'updating');
  return [...installingHere(network), ...(isRunning ? logList.map(({ deviceSn }) => deviceSn) : [])];
};

/** Who is away although nobody installs anything on him: what the list of devices tells. */
const readMissing = async (network: NetworkRecord, installing: string[]) => {
  const { success, msg, deviceList } = await getDevicesList(network, true);
  if (!success) throw new Error(msg);
  return deviceList.filter((device) => !isOnlineNow(device) && !installing.includes(device.serialNumber));
};

/**
 * Whether the cloud is installing firmware, which is asked while some devices are away, and who is `missing` meanwhile;
 * undefined: not known yet.
 */
export const useInstalling = (network: NetworkRecord, isAnyAway: boolean): { missing?: DeviceRecord[] } | undefined => {
  const read = async () => {
    const installing = isAnyAway ? await readInstalling(network).catch(() => []) : [];
    return installing.length ? { missing: await readMissing(network, installing) } : {};
  };
  const key = upgradeKey(network, isAnyAway ? 'installing' : 'allThere');
  return useRead<{ missing?: DeviceRecord[] }>(key, read, isAnyAway ? EVERY : undefined).data;
};

/** Whether devices are `away`, by their serial numbers, because the cloud installs firmware: then nothing is wrong. */
export const useInstallation = (network: NetworkRecord, away: string[]) =>
  useRead(
    upgradeKey(network, 'away', ...away),
    async () => ({
      isRunning: away.length > 0 && (await readInstalling(network)).some((serialNumber) => away.includes(serialNumber)),
    }),
    away.length ? EVERY : undefined,
  );
