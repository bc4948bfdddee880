import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getLatestLogDetails } from './cloudUpgradeApi';

const EVERY = 10000;

/** Who is away when a job has been running for an hour has another reason: his power may have been cut. */
const LONGEST = 3600 * 1000;

/** Whether the cloud is installing firmware on one of them now. */
const isInstalling = async (network: NetworkRecord, serialNumbers: string[]): Promise<boolean> => {
  const { status, startTime = 0, logList = [] } = await getLatestLogDetails(network);
  const since = Date.now() - startTime;
  return (
    status === 'EXECUTING' &&
    since >= 0 &&
    since < LONGEST &&
    logList.some(({ deviceSn }) => serialNumbers.includes(deviceSn))
  );
};

/** Whether devices are `away`, by their serial numbers, because the cloud installs firmware: then nothing is wrong. */
export const useInstallation = (network: NetworkRecord, away: string[]) =>
  useRead(
    ['upgrade', network.lnid, 'away', ...away],
    async () => ({ isRunning: away.length > 0 && (await isInstalling(network, away)) }),
    away.length ? EVERY : undefined,
  );
