import { useEffect, useRef } from 'react';
import { useIsInFront } from '#/core/inFront';
import { queryClient, useRead } from '#/core/useRead';
import { clearAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { isUnderWay, readRestart, restartKey } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Counts } from '#/model/topology/TopoLayer';
import { sumCounts } from '#/model/topology/typeCounts';
import { isRefusal } from '#/services/device/DeviceError';
import { RequestError } from '#/services/RequestError';
import { readNetwork, scanNotices, stateKey } from './readNetwork';

const RESTARTING_INTERVAL_MS = 5000;
const OFFLINE_INTERVAL_MS = 15000;
const USUAL_INTERVAL_MS = 60000;
const MAX_STATE_AGE_MS = 90000;

/**
 * The network's state, which all parts of its page share. `counts`: how many devices there are now. `storedCounts`: the
 * same from the record, which may be old.
 */
export const useNetworkState = (network: NetworkRecord, fromNimbo: boolean) => {
  const { lnid } = network;
  const query = useRead(stateKey(network, fromNimbo), () => readNetwork(network, fromNimbo));
  const { data: mark } = useRead(restartKey({ lnid }), () => readRestart(lnid));
  const isCurrent = !!query.data && !query.error && Date.now() - query.dataUpdatedAt < MAX_STATE_AGE_MS;
  const storedCounts: Counts | undefined = network.layers?.length ? sumCounts(network.layers) : undefined;
  const counts = isCurrent ? storedCounts : undefined;
  const isRestarting = !!mark?.restart && isUnderWay(mark.restart, counts?.onlineCount);
  return { query, storedCounts, counts, isRestarting };
};

/** Not after the device has refused the password, or the user has cancelled the question for it. */
const mayAskAgain = (error: unknown) => {
  const { origin } = (error ?? {}) as { origin?: unknown };
  return !isRefusal(error) && (!origin || origin instanceof RequestError);
};

/** Returns after how many milliseconds the network is read again, or undefined if that can't help. */
const intervalFor = (fromNimbo: boolean, { query, counts, isRestarting }: ReturnType<typeof useNetworkState>) => {
  const { error } = query;
  // On site each try at a device that doesn't answer begins with a login.
  if (!fromNimbo && error && !(isRestarting && mayAskAgain(error))) return undefined;
  if (isRestarting) return RESTARTING_INTERVAL_MS;
  return error || counts?.offlineCount ? OFFLINE_INTERVAL_MS : USUAL_INTERVAL_MS;
};

/**
 * Has everything that depends on the devices read again when some of them come or go. `state`: how many are online, or
 * "silent" if they didn't answer. Then other reads may have failed, too.
 */
const useRenewalWithDevices = (network: NetworkRecord, fromNimbo: boolean, state: number | 'silent' | undefined) => {
  const lastState = useRef(state);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change of the devices
  useEffect(() => {
    if (state === undefined) return;
    const isChanged = lastState.current !== undefined && lastState.current !== state;
    lastState.current = state;
    if (!isChanged || state === 'silent') return;
    for (const name of ['clients', 'score', 'interference']) {
      void queryClient.invalidateQueries({ queryKey: [name, network.lnid] });
    }
    scanNotices(network, fromNimbo, true);
  }, [state]);
};

/** Reads the network's state again and again while its page is open. */
export const useRenewal = (network: NetworkRecord, fromNimbo: boolean) => {
  const state = useNetworkState(network, fromNimbo);
  useRead(stateKey(network, fromNimbo), () => readNetwork(network, fromNimbo), intervalFor(fromNimbo, state));

  // Begins a new list of the devices that the user adds. Not with each read: he may be adding further ones while the
  // page is covered.
  const isInFront = useIsInFront();
  useEffect(() => {
    if (isInFront) clearAddDeviceHistoryList();
  }, [isInFront]);

  useRenewalWithDevices(network, fromNimbo, state.query.error ? 'silent' : state.counts?.onlineCount);
};
