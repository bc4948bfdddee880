import { useRead } from '#/core/useRead';
import { installingHere } from '#/model/devices/brought';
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
  return [...installingHere(network), ...(isRunning ? logList.map(({ deviceSn }) => deviceSn) : [])];
};

/** How many devices the cloud is installing firmware on, which is asked while some are away; undefined: not known yet. */
export const useInstalling = (network: NetworkRecord, isAnyAway: boolean): number | undefined => {
  const read = async () => ({ count: isAnyAway ? (await readInstalling(network).catch(() => [])).length : 0 });
  const key = upgradeKey(network, isAnyAway ? 'installing' : 'allThere');
  return useRead(key, read, isAnyAway ? EVERY : undefined).data?.count;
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
