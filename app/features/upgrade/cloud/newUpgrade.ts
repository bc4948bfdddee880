import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getNewestJobId } from './cloudUpgradeApi';

/** Until the cloud lists a new job, the newest in its list is an earlier one. */
export const NEW_JOB_DELAY_MS = 2 * 60000;

/** An upgrade that runs or waits for its hour. `jobUniqueId` is missing until the cloud lists it. */
export type CurrentUpgrade = {
  status: 'EXECUTING';
  startTime?: number;
  jobUniqueId?: string;
  isScheduleUpgrade: boolean;
};

type NewUpgrade = {
  upgrade: CurrentUpgrade & { startTime: number };
  /** The newest upgrade before it. */
  formerId?: string;
  /** The serial numbers of its devices. */
  snList: string[];
  /** Until then the cloud may not list it. */
  listedBy: number;
};

/** By network. */
const newUpgrades = new Map<string, NewUpgrade>();

/**
 * Notes that the user has ordered an upgrade which the cloud doesn't list yet. Without `snList`, it may take every
 * device of the network. Without `startTime`, it begins now.
 */
export const noteNewUpgrade = async (
  network: NetworkRecord,
  { startTime, snList = [], formerId }: { startTime?: number; snList?: string[]; formerId?: string },
): Promise<void> => {
  const now = Date.now();
  const newUpgrade: NewUpgrade = {
    upgrade: { status: 'EXECUTING', startTime: startTime ?? now, isScheduleUpgrade: !!startTime },
    formerId,
    snList,
    listedBy: now + NEW_JOB_DELAY_MS,
  };
  newUpgrades.set(network.lnid, newUpgrade);
  if (snList.length) return;
  const { deviceList } = await getDevicesList(network, true);
  newUpgrade.snList = deviceList.map(({ serialNumber }) => serialNumber);
};

/** Returns the upgrade that this user has just ordered, if the phone hasn't seen it in the cloud's list yet. */
export const newUpgradeOf = ({ lnid }: Pick<NetworkRecord, 'lnid'>): NewUpgrade | undefined => {
  const newUpgrade = newUpgrades.get(lnid);
  return newUpgrade && Date.now() < newUpgrade.listedBy ? newUpgrade : undefined;
};

/**
 * Returns the upgrade that this user has just ordered, if the cloud doesn't list it yet. Call it before you read the
 * cloud's newest upgrade: that is an earlier one until this returns undefined.
 */
export const readUnlistedUpgrade = async (network: NetworkRecord): Promise<CurrentUpgrade | undefined> => {
  const newUpgrade = newUpgradeOf(network);
  if (!newUpgrade) return undefined;
  const newestId = await getNewestJobId(network);
  if (!newestId || newestId === newUpgrade.formerId) return newUpgrade.upgrade;
  newUpgrades.delete(network.lnid);
  return undefined;
};
