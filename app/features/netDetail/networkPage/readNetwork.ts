import { commonDelay } from '#/core/helpers/time';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { queryClient, readAhead } from '#/core/useRead';
import { readClientsAhead } from '#/features/clients';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { readState } from '#/model/prepare/perpareCommonData';
import { perpareData, prepareLocalData } from '#/model/prepare/perpareData';
import { networkKey } from '#/model/readKeys';
import { NO_SCENE } from '#/model/scene/config/sceneRecords';
import { hasProgramsOf, initSmartScene } from '#/model/scene/smart/initSmartScene';
import { learnRight } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

export const stateKey = ({ lnid }: NetworkRecord, fromNimbo: boolean) =>
  networkKey({ lnid }, fromNimbo ? 'cloud' : 'site');

/** Reads the notices: with `force` all, otherwise only those that are out of date, or another network's. */
export const scanNotices = (network: NetworkRecord, fromNimbo: boolean, force: boolean, state: object = network) => {
  const extraData = { reState: state, localState: state };
  store.dispatch(appActions.scanNotice({ force, network, mode: fromNimbo ? 'remote' : 'local', extraData }));
};

/** When everything about a network was last read. In between, only its devices are read. */
const fullReads = new Map<string, number>();
const FULL_READ_INTERVAL_MS = 3 * 60000;

/** Reads everything about a network. */
const readFully = async (network: NetworkRecord, fromNimbo: boolean) => {
  // The page shows the devices while their settings are still being read.
  const show = () => queryClient.setQueryData(stateKey(network, fromNimbo), { ...network });
  const state = await (fromNimbo
    ? perpareData(network, show)
    : readAtMainDevice(network, () => prepareLocalData(network, true, show)));
  // The devices are known even when the SSIDs are not.
  if (!state.success && state.failReason !== 'noSsidList') throw new Error(state.msg);
  const page = { network, fromNimbo };
  trackEvent(eventRecords.evNetworkDetails, {}, page);
  const { networkScene = NO_SCENE } = network;
  if (networkScene !== NO_SCENE) trackEvent(eventRecords.evEnterSceneNet, { scene: networkScene }, page);
  scanNotices(network, fromNimbo, true, state);
};

/** Reads only the devices of a network. */
const readDevices = async (network: NetworkRecord, fromNimbo: boolean) => {
  // The programmes are missing after a visit to another page, or if the cloud didn't answer.
  if (!hasProgramsOf(network, fromNimbo)) void initSmartScene(network, fromNimbo);
  const read = () => readState(network, fromNimbo);
  const { success, msg } = await (fromNimbo ? read() : readAtMainDevice(network, read));
  if (!success) throw new Error(msg);
  scanNotices(network, fromNimbo, false);
};

/** The page doesn't wait longer for what the user may do there once it has the devices. */
const MAX_RIGHT_DELAY_MS = 1000;

/** Brings the network's record up to date for its page, and what the user may do there. */
export const readNetwork = async (network: NetworkRecord, fromNimbo: boolean): Promise<NetworkRecord> => {
  // The owner may have changed the user's right since the page was opened.
  const rightRead = learnRight(network);
  // The record now gets the devices' values, so the next visit through the cloud has to read anew.
  if (!fromNimbo) queryClient.removeQueries({ queryKey: stateKey(network, true) });
  const key = `${network.lnid} ${fromNimbo}`;
  if (Date.now() - (fullReads.get(key) ?? 0) < FULL_READ_INTERVAL_MS) {
    await readDevices(network, fromNimbo);
  } else {
    await readFully(network, fromNimbo);
    fullReads.set(key, Date.now());
  }
  // On site the cloud may be out of reach.
  if (fromNimbo) await Promise.race([rightRead, commonDelay(MAX_RIGHT_DELAY_MS)]);
  return network;
};

/** Starts to read a network whose page is about to open. */
export const askForNetwork = (network: NetworkRecord) => {
  // Otherwise the page on site would begin with the cloud's values.
  queryClient.removeQueries({ queryKey: stateKey(network, false) });
  return Promise.all([readAhead(stateKey(network, true), () => readNetwork(network, true)), readClientsAhead(network)]);
};

const refreshCounts = new Map<string, number>();

/** Returns how often the user has had this network read again. */
export const refreshCount = ({ lnid }: NetworkRecord) => refreshCounts.get(lnid) ?? 0;

/** Reads everything about this network on the open page again. */
export const readAnew = (network: NetworkRecord) => {
  const { lnid } = network;
  refreshCounts.set(lnid, refreshCount(network) + 1);
  fullReads.delete(`${lnid} true`);
  fullReads.delete(`${lnid} false`);
  store.dispatch(appActions.clearCloudDeviceList());
  return queryClient.refetchQueries({ type: 'active', predicate: ({ queryKey }) => queryKey[1] === lnid });
};
