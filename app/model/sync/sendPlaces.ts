import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import type { SyncRun } from './syncRun';

/** Tells the cloud what kind of place each new network is, as soon as it has the network. */
export const sendPlaces = async (run: SyncRun): Promise<void> => {
  const isOwn = isOwnedBy(run.account);
  const due = networkStore.queryNetwork({
    filter: (network) => network.placeDue && network.nimboGroupId && isOwn(network),
  });
  for (const network of due) {
    const { lnid, nimboGroupId, placeDue } = network;
    if (run.over) return;
    if (!placeDue) continue;
    const { success } = await callInTenant(network, () => setNimboScene(nimboGroupId, placeDue.scene, placeDue.alias));
    // The user may have chosen another one meanwhile.
    if (success && network.placeDue === placeDue) await networkStore.updateNetwork({ lnid, placeDue: undefined });
  }
};
