import { kvStorage } from '#/core/storage/kvStorage';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { noteSentAway } from '#/model/devices/sentAway';
import { keyOfNetwork, networkKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sumCounts } from '#/model/topology/typeCounts';

export const restartKey = keyOfNetwork('restart');

/** A network whose devices were told to restart, how many were online then, and whether they were seen gone since. */
type Restart = { at: number; online: number; wasAway?: boolean };
type Restarts = Record<string, Restart | undefined>;

const KEY = 'networkRestarts';

/** What is still away after that is away for another reason. */
const LONGEST = 6 * 60000;
/** By then the cloud has noticed that the devices are gone. */
const NOTICED = 60000;

const isRecent = ({ at }: Restart) => Date.now() - at < LONGEST;

/** Outlives the application: whoever opens the network's page again finds it restarting. */
export const followRestart = async (network: NetworkRecord) => {
  const { lnid, layers } = network;
  noteSentAway(network, 'restarting');
  await kvStorage.update<Restarts>(KEY, (all = {}) => ({
    ...Object.fromEntries(Object.entries(all).filter(([, one]) => one && isRecent(one))),
    [lnid]: { at: Date.now(), online: sumCounts(layers ?? []).onlineCount },
  }));
  // What was read before is no longer so.
  store.dispatch(appActions.clearCloudDeviceList());
  void queryClient.invalidateQueries({ queryKey: restartKey({ lnid }) });
  void queryClient.invalidateQueries({ queryKey: networkKey({ lnid }) });
};

export const readRestart = async (lnid: string): Promise<{ restart?: Restart }> => {
  const restart = (await kvStorage.readData<Restarts>(KEY).catch((): Restarts => ({})))[lnid];
  return { restart: restart && isRecent(restart) ? restart : undefined };
};

const note = async (lnid: string, change: (restart: Restart) => Restart | undefined) => {
  await kvStorage.update<Restarts>(KEY, (all = {}) => {
    const restart = all[lnid];
    return restart ? { ...all, [lnid]: change(restart) } : all;
  });
  void queryClient.invalidateQueries({ queryKey: restartKey({ lnid }) });
};

/** The devices were seen gone: from now on they are back as soon as all are there. */
export const noteAway = (lnid: string) => note(lnid, (restart) => ({ ...restart, wasAway: true }));

/** All are there again: whoever can't see them from now on has another reason. */
export const noteBack = (lnid: string) => note(lnid, () => undefined);

/** Whether the devices are still on their way. `online`: how many are there now, where that is known. */
export const isUnderWay = (restart: Restart, online: number | undefined): boolean => {
  if (!isRecent(restart)) return false;
  if (online === undefined || online < restart.online) return true;
  return !restart.wasAway && Date.now() - restart.at < NOTICED;
};
