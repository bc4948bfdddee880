/*
 * Reads a network through the cloud or at its main device and then sets off the scan for notices
 * with the result. Callers get back the very record they passed in, not a copy.
 */
import { readAtMainDevice } from '#/components/network/mainDeviceSession';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { clearAddDeviceHistoryList } from '#/features/createNet';
import { perpareData, prepareLocalData } from '#/model/prepare/perpareData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Brings the network's record up to date for its page. */
export const readNetwork = async (network: NetworkRecord, fromNimbo: boolean): Promise<NetworkRecord> => {
  // Runs before the reading, so it takes effect even if that fails.
  clearAddDeviceHistoryList();
  const prepared = await (fromNimbo
    ? perpareData(network)
    : readAtMainDevice(network, () => prepareLocalData(network)));
  // The devices are known even when the SSIDs are not.
  if (!prepared.success && prepared.failReason !== 'noSsidList') throw new Error(prepared.msg);
  // Only a usable reading gets this far, which includes one that lacks just the SSIDs. Any other
  // failure has thrown before, so it is neither tracked nor scanned.
  trackEvent(eventRecords.evNetworkDetails, {}, { network, fromNimbo });
  const extraData = { reState: prepared, localState: prepared };
  store.dispatch(appActions.scanNotice({ force: true, network, mode: fromNimbo ? 'remote' : 'local', extraData }));
  return network;
};
