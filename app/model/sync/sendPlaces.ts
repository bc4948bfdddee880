import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { getSmartScene } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import type { SyncRun } from './syncRun';

/** "COMMON" may only be the cloud's default. */
const isChosen = (scene = '') => !['', 'COMMON'].includes(scene);

/**
 * Sends the cloud what kind of place the user has chosen for each new network (`placeDue`), as soon as the cloud has
 * the network. A choice that another user has made there stays.
 */
export const sendPlaces = async (run: SyncRun): Promise<void> => {
  const isOwn = isOwnedBy(run.account);
  const dueNetworks = networkStore.queryNetwork({
    filter: (network) => network.placeDue && network.nimboGroupId && isOwn(network),
  });
  for (const network of dueNetworks) {
    const { lnid, nimboGroupId, placeDue } = network;
    if (run.over) return;
    if (!placeDue) continue;
    const current = await callInTenant(network, () => getSmartScene(network));
    if (run.over) return;
    if (!current.success) continue;
    const send = () => setNimboScene(nimboGroupId, placeDue.scene, placeDue.alias);
    // What a colleague has chosen in the cloud is newer.
    const isSettled = isChosen(current.sceneType) || (await callInTenant(network, send)).success;
    if (isSettled) await networkStore.updateNetwork({ lnid, placeDue: undefined });
  }
};
