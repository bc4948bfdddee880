import { commonDelay } from '#/core/helpers/time';
import { triggerNeighbor } from '#/model/scene/triggerNeighbor';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';

/** Hands the cloud what it is to know of a new network. Whoever has no Internet now does without; never fails. */
export const tellCloud = async (network: NetworkRecord, password: string, scene: string, alias: string) => {
  const { lnid } = network;
  try {
    if (password) await networkStore.updateNetwork({ lnid, kestroPassword: password });
    await commonDelay(1000);
    await syncNetworks();
    const [known = network] = networkStore.queryNetwork({ filter: (each) => each.lnid === lnid });
    if (!known.nimboGroupId) return;
    const noted = await callInTenant(known, () => setNimboScene(known.nimboGroupId, scene, alias));
    const sent = await triggerNeighbor(known);
    console.log('new network: scene', noted.msg || 'noted', ', neighbours', sent.msg || 'sent');
  } catch (error) {
    console.log('the cloud does not know all of the new network', error);
  }
};
