import { isUpdating } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getNewestJobId } from './cloudUpgradeApi';

/** By network: the newest upgrade in the cloud's list before the user began another one. */
const formerIds = new Map<string, string | undefined>();

/** Notes that the user has begun an upgrade. `formerId`: the newest one that the cloud listed before. */
export const notePreparation = ({ lnid }: Pick<NetworkRecord, 'lnid'>, formerId?: string) => {
  formerIds.set(lnid, formerId);
};

/**
 * Returns whether the cloud still prepares the upgrade that the user has begun. Until then the newest one in its list is
 * an earlier one.
 */
export const isPreparing = async (network: NetworkRecord): Promise<boolean> => {
  const { lnid } = network;
  if (!formerIds.has(lnid) || !isUpdating(lnid)) return false;
  if ((await getNewestJobId(network)) === formerIds.get(lnid)) return true;
  formerIds.delete(lnid);
  return false;
};
