import { goBackToPage } from '#/core/helpers/goBack';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { currentNav, innermostRoute, navigate, replace } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isStoredText } from '#/core/text/storedTexts';
import { triggerNeighbor } from '#/model/scene/triggerNeighbor';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';

/** Synchronises the network, and returns its record with its group in the cloud. */
const syncAndReread = async (network: NetworkRecord): Promise<NetworkRecord> => {
  await syncEnd();
  await syncNetworks();
  return networkStore.queryNetwork({ filter: ({ lnid }) => lnid === network.lnid })[0] ?? network;
};

/**
 * Sends a new network to the cloud, and has it look around the devices. Without Internet, a later synchronisation only
 * sends the network. `mainDeviceUrl`: the devices' address from afar. Never throws.
 */
export const tellCloud = async (network: NetworkRecord, mainDeviceUrl?: string) => {
  try {
    await commonDelay(1000);
    const knownNetwork = await syncAndReread(network);
    if (!knownNetwork.nimboGroupId) return;
    const answer = await triggerNeighbor({ ...knownNetwork, mainDeviceUrl });
    console.log('new network: neighbours', answer.msg || 'sent');
  } catch (error) {
    console.log('the cloud does not know all of the new network', error);
  }
};

/** Returns why the cloud doesn't have the new network: the cloud's reason, or that it will get it later. */
export const whyNotInCloud = ({ syncNimboStatus, syncErrorMsg: reason }: NetworkRecord): string => {
  if (!store.getState().app.nimboAuth) return I18n.t('createNet2.cloudNeedsLogin');
  return syncNimboStatus === 'SYNCERR' && reason && !isStoredText('common.failedForNow', reason)
    ? I18n.t('createNet2.cloudRefused', { reason })
    : I18n.t('createNet2.cloudLater');
};

/** Opens the network's page, on site or through the cloud, which may not have it yet. */
export const openCreated = (network: NetworkRecord, isFromAfar: boolean) => {
  if (!isFromAfar) {
    return navigate('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false, firstCreateNet: true });
  }
  if (!network.nimboGroupId) return goBackToPage(undefined, 'HomeTabs');
  navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
};

/** Opens a network elsewhere that turned out to be set up already, in place of the search for it. */
export const openFoundAfar = async (network: NetworkRecord, searchKey: string) => {
  const knownNetwork = network.nimboGroupId ? network : await syncAndReread(network).catch(() => network);
  if (innermostRoute(currentNav())?.key !== searchKey) return;
  toast.showCenterTips(I18n.t('createNet2.inList', { name: knownNetwork.networkName }), 5000);
  if (knownNetwork.nimboGroupId)
    replace('NetInfoDetailTabs', { network: knownNetwork, localOnly: false, fromNimbo: true });
  else goBackToPage(undefined, 'HomeTabs');
};
