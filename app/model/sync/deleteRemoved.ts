import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { type Reply, route, send } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import type { SyncRun } from './syncRun';

const GONE_CODES = [0, 5, 31017, 2047];

/** What the cloud was asked to delete is deleted, or was not there in the first place. */
export const isGone = ({ code = -1 }: Reply): boolean => GONE_CODES.includes(code);

const askToDelete = ({ lnid, nimboGroupId }: NetworkRecord): Promise<Reply> => {
  const isOld = lnid.includes('old_');
  // Such a network is known by its group; without one the cloud never had it.
  if (isOld && !nimboGroupId) return Promise.resolve({ code: 0 });
  return send({
    method: 'DELETE',
    route: isOld
      ? route`/service/api/group/${nimboGroupId}?access_token=`
      : route`/service/api/ovra/app/network/${lnid}?access_token=`,
    data: {},
    timeout: 5000,
  });
};

/**
 * Deletes in the cloud what the user removed here, until no answer comes; the rest waits for the next run. Gives the
 * networks that the cloud would not let go of.
 */
export const deleteRemoved = async (run: SyncRun): Promise<NetworkRecord[]> => {
  const refused: NetworkRecord[] = [];
  const isOwn = isOwnedBy(run.account);
  const removed = () =>
    networkStore.queryNetwork({ filter: (network) => network.syncNimboStatus === 'DELETE' && isOwn(network) });
  try {
    for (const record of removed()) {
      const reply = await withTenant(run, () => askToDelete(record), { anew: true });
      if (run.over) break;
      // It may have been set up anew while the cloud was asked.
      if (!removed().includes(record)) continue;
      if (isGone(reply)) {
        await networkStore.deleteNetwork(record.lnid);
      } else {
        refused.push(record);
        record.syncErrorMsg = `(${reply.code}) ${reply.msg ?? ''}`;
      }
    }
  } catch (error) {
    console.log('a removed network is still in the cloud:', error);
  }
  return refused;
};
