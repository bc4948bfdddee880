import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { queryClient, useRead } from '#/core/useRead';
import { clearAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { isUnderWay, noteAway, noteDone, readRestart, restartKey } from '#/model/devices/sentAway';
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
 * The network's state, which all parts of its page share. `counts`: the present numbers. `known`: those of the record, which may
 * be old.
 */
export const useNetworkState = (network: NetworkRecord, fromNimbo: boolean) => {
  const { lnid } = network;
  const query = useRead(stateKey(network, fromNimbo), () => readNetwork(network, fromNimbo));
  const { data: mark } = useRead(restartKey({ lnid }), () => readRestart(lnid));
  const isCurrent = !!query.data && !query.error && Date.now() - query.dataUpdatedAt < MAX_STATE_AGE_MS;
  const known: Counts | undefined = network.layers?.length ? sumCounts(network.layers) : undefined;
  const counts = isCurrent ? known : undefined;
  const restart = mark?.restart && isUnderWay(mark.restart, counts?.onlineCount) ? mark.restart : undefined;
  const isBack = !!mark?.restart?.wasAway && !!counts && !restart;
  return { query, known, counts, restart, isRestarting: !!restart, isBack };
};

/** Not after the device has refused the password, or the user has cancelled the question for it. */
const mayAskAgain = (error: unknown) => {
  const { origin } = (error ?? {}) as { origin?: unknown };
  return !isRefusal(error) && (!origin || origin instanceof RequestError);
};

/** Keeps the open page up to date. */
export const useRenewal = (network: NetworkRecord, fromNimbo: boolean) => {
  const { lnid } = network;
  const { query, counts, restart, isRestarting, isBack } = useNetworkState(network, fromNimbo);
  const { error } = query;
  const every = isRestarting
    ? RESTARTING_INTERVAL_MS
    : error || counts?.offlineCount
      ? OFFLINE_INTERVAL_MS
      : USUAL_INTERVAL_MS;
  // On site each try at a device that doesn't answer begins with a login.
  const isHopeless = !fromNimbo && error && !(isRestarting && mayAskAgain(error));
  useRead(stateKey(network, fromNimbo), () => readNetwork(network, fromNimbo), isHopeless ? undefined : every);

  // Not with each read: the user may be adding further devices while the page is covered.
  const isInFront = useIsFocused();
  useEffect(() => {
    if (isInFront) clearAddDeviceHistoryList();
  }, [isInFront]);

  const isAway = !!restart && !restart.wasAway && (!!error || (counts?.onlineCount ?? restart.online) < restart.online);
  useEffect(() => {
    if (isAway) noteAway(lnid);
  }, [lnid, isAway]);
  useEffect(() => {
    if (isBack) noteDone(lnid, 'restarting');
  }, [lnid, isBack]);

  // When devices come or go, the clients, the score and the notices change, too.
  const online = counts?.onlineCount;
  const latest = useRef(network);
  latest.current = network;
  const before = useRef(online);
  const isSilent = !!error;
  useEffect(() => {
    // If the devices didn't answer, other reads may have failed, too.
    if (isSilent) before.current = -1;
    if (online === undefined) return;
    if (before.current !== undefined && before.current !== online) {
      for (const what of ['clients', 'score']) void queryClient.invalidateQueries({ queryKey: [what, lnid] });
      scanNotices(latest.current, fromNimbo, true);
    }
    before.current = online;
  }, [lnid, fromNimbo, online, isSilent]);
};
