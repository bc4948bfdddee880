import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { type Reply, route, send } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import type { SyncRun } from './syncRun';

const GONE_CODES = [0, 5, 31017, 2047];

/** Whether the answer to a deletion says that the network is gone, or was never there. */
export const isGone = ({ code = -1 }: Reply): boolean => GONE_CODES.includes(code);

const deleteInCloud = ({ lnid, nimboGroupId }: NetworkRecord): Promise<Reply> => {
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
 * Deletes in the cloud the networks that the user has removed on this phone. If the cloud refuses, the network is back
 * in the list, and the user is told. Stops if no answer comes: the next synchronisation deletes the rest.
 */
export const deleteRemoved = async (run: SyncRun): Promise<void> => {
  const isOwn = isOwnedBy(run.account);
  const removedNetworks = () =>
    networkStore.queryNetwork({ filter: (network) => network.syncNimboStatus === 'DELETE' && isOwn(network) });
  const refusals: string[] = [];
  try {
    for (const record of removedNetworks()) {
      const reply = await withTenant(run, () => deleteInCloud(record), { anew: true });
      if (run.over) break;
      // The user may have created it again meanwhile.
      if (!removedNetworks().includes(record)) continue;
      const { lnid, networkName, nimboGroupId } = record;
      // If the phone never got the cloud's id of the network, it belongs to another user there.
      if (isGone(reply) || !nimboGroupId) {
        await networkStore.deleteNetwork(lnid);
      } else {
        await networkStore.updateNetwork({ lnid, syncNimboStatus: 'SYNCOK' });
        refusals.push(I18n.t('sync.notRemoved', { networkName, reason: `(${reply.code}) ${reply.msg ?? ''}` }));
      }
    }
  } catch (error) {
    console.log('a removed network is still in the cloud:', error);
  }
  if (refusals.length) {
    const buttons = [{ text: I18n.t('common.confirm') }];
    overlays.show({ kind: 'alert', title: I18n.t('common.notice'), message: refusals.join('\n'), buttons });
  }
};
