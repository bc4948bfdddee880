import { goBackToPage } from '#/core/helpers/goBack';
import { commonDelay } from '#/core/helpers/time';
import { navigate } from '#/core/navigation';
import { triggerNeighbor } from '#/model/scene/triggerNeighbor';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';

/**
 * Hands the cloud what it is to know of a new network. Without Internet a later synchronisation does, but for what is
 * around the devices. `mainDeviceUrl`: where they are reached from afar. Never fails.
 */
export const tellCloud = async (network: NetworkRecord, password: string, mainDeviceUrl?: string) => {
  const { lnid } = network;
  try {
    if (password) await networkStore.updateNetwork({ lnid, kestroPassword: password });
    await commonDelay(1000);
    await syncEnd();
    await syncNetworks();
    const [known = network] = networkStore.queryNetwork({ filter: (each) => each.lnid === lnid });
    if (!known.nimboGroupId) return;
    const sent = await triggerNeighbor({ ...known, mainDeviceUrl });
    console.log('new network: neighbours', sent.msg || 'sent');
  } catch (error) {
    console.log('the cloud does not know all of the new network', error);
  }
};

/** Opens the network's page: beside its devices, or from afar through the cloud, which may not have it yet. */
export const openCreated = (network: NetworkRecord, isFromAfar: boolean) => {
  if (!isFromAfar) {
    return navigate('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false, firstCreateNet: true });
  }
  if (!network.nimboGroupId) return goBackToPage(undefined, 'HomeTabs');
  navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
};
