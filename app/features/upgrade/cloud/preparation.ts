import { startStopwatch } from '#/core/helpers/time';
import { isUpdating } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getNewestJobId } from './cloudUpgradeApi';

/** An upgrade that the cloud doesn't list by then hasn't begun. */
const MAX_PREPARATION_MS = 2 * 60000;

/** By network: the newest upgrade in the cloud's list before the user began another one, and the time since. */
const preparations = new Map<string, { formerId?: string; elapsedMs: () => number }>();

/** Notes that the user has begun an upgrade. `formerId`: the newest one that the cloud listed before. */
export const notePreparation = ({ lnid }: Pick<NetworkRecord, 'lnid'>, formerId?: string) => {
  preparations.set(lnid, { formerId, elapsedMs: startStopwatch() });
};

/**
 * Returns whether the cloud still prepares the upgrade that the user has begun. Until then the newest one in its list is
 * an earlier one.
 */
export const isPreparing = async (network: NetworkRecord): Promise<boolean> => {
  const { lnid } = network;
  const preparation = preparations.get(lnid);
  if (!preparation || preparation.elapsedMs() > MAX_PREPARATION_MS || !isUpdating(lnid)) return false;
  if ((await getNewestJobId(network)) === preparation.formerId) return true;
  preparations.delete(lnid);
  return false;
};
