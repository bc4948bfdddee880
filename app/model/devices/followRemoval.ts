import { poll } from '#/core/helpers/poll';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncListOf } from '#/model/sync/syncNetworks';
import { getDevicesList } from './getDevicesList';
import { isBeingRemoved, MAX_REMOVAL_MS, noteRemoved } from './removedDevices';

/** The cloud's lists of devices are kept for five seconds. */
const POLL_INTERVAL_MS = 6000;

/**
 * To be called once a device is removed: leaves it out of the lists of devices, even if the cloud still has it. Renews
 * the list of projects, which counts it, as soon as the cloud has dropped it. Never fails.
 */
export const followRemoval = async (network: NetworkRecord, sn: string): Promise<void> => {
  noteRemoved(network, sn);
  if (!network.nimboGroupId || !store.getState().app.nimboAuth) return;
  await poll(
    () => getDevicesList(network, true),
    () => !isBeingRemoved(network, sn),
    { every: POLL_INTERVAL_MS, until: Date.now() + MAX_REMOVAL_MS + POLL_INTERVAL_MS },
  );
  await syncListOf(network);
};
