import { networkStore } from '#/model/store/networkStore';
import { route, send } from '#/services/cloud/cloudCall';
import type { SyncRun } from './syncRun';

/** Deleted, or not there in the first place. */
const GONE = [0, 5, 31017, 2047];

/** Deletes in the cloud what the user removed here. Gives the networks that the cloud would not let go of. */
export const deleteRemoved = async (run: SyncRun): Promise<Set<string>> => {
  const refused = new Set<string>();
  const removed = networkStore.queryNetwork({
    filter: ({ syncNimboStatus, nimboUserId }) =>
      syncNimboStatus === 'DELETE' && (!nimboUserId || nimboUserId === run.account),
  });
  for (const record of removed) {
    const { lnid, nimboGroupId } = record;
    const isOld = lnid.includes('old_');
    const { code, msg } =
      isOld && !nimboGroupId
        ? { code: 0 }
        : await send({
            method: 'DELETE',
            route: isOld
              ? route`/service/api/group/${nimboGroupId}?access_token=`
              : route`/service/api/ovra/app/network/${lnid}?access_token=`,
            data: {},
            timeout: 5000,
          });
    if (run.over) break;
    if (GONE.includes(code as number)) {
      await networkStore.deleteNetwork(lnid);
    } else {
      refused.add(lnid);
      record.syncErrorMsg = `(${code}) ${msg ?? ''}`;
    }
    if (run.stop || run.over) break;
  }
  return refused;
};
