import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { ownTenant } from '#/services/cloud/tenants';
import { deleteRemoved } from './deleteRemoved';
import { pruneScenes } from './pruneScenes';
import { pullDetails } from './pullDetails';
import { pullOwn } from './pullOwn';
import { pullShared } from './pullShared';
import { pushNetworkToServer } from './pushNetworkToServer';
import { sendPlaces } from './sendPlaces';
import { clearSyncingFlag, type SyncRun, setSyncingFlag, syncEnd } from './syncRun';
import { dropUnlisted, type UnlistedNetworks } from './unlisted';

/** Sends new networks to the cloud, and unless `onlyPush` also those that it has refused before. */
const pushNew = async (run: SyncRun, onlyPush: boolean) => {
  const isOwn = isOwnedBy(run.account);
  const dueNetworks = networkStore.queryNetwork({
    filter: (network) =>
      (network.syncNimboStatus === 'NOSYNC' || (!onlyPush && network.syncNimboStatus === 'SYNCERR')) && isOwn(network),
  });
  for (const record of dueNetworks) {
    const { nimboAuth } = store.getState().app;
    if (run.over || !nimboAuth) break;
    await pushNetworkToServer(record, nimboAuth, run.tenantId);
  }
};

/** Whether each of the cloud's lists was last read to its end: the user's own networks, and those that others share. */
const wholeLists = { own: true, shared: true };

export const isListWhole = (list: keyof typeof wholeLists): boolean => wholeLists[list];

/** Deletes networks that are on neither list any more. One that has changed hands moves from one list to the other. */
const settleShared = async (run: SyncRun, unlistedIds: UnlistedNetworks = new Set()) => {
  wholeLists.shared = false;
  const missingNetworks = await pullShared(run, unlistedIds);
  // A later run may have read the list meanwhile.
  if (run.over) return;
  wholeLists.shared = !!missingNetworks;
  if (missingNetworks) await dropUnlisted(run, missingNetworks);
};

/**
 * Runs a synchronisation with the cloud. First sends it new networks, and deletes there those that the user has removed
 * on the phone. Then reads its lists of networks, and deletes the phone's records of networks on neither list.
 * `onlyPush`: neither deletes networks in the cloud nor reads the list of the user's own.
 */
const runSteps = async (run: SyncRun, onlyPush: boolean) => {
  if (!onlyPush) wholeLists.own = false;
  run.tenantId = await ownTenant();
  await pushNew(run, onlyPush);
  await sendPlaces(run);
  if (!onlyPush && !run.over) await deleteRemoved(run);
  if (run.over) return;
  const unlistedIds = onlyPush ? undefined : await pullOwn(run);
  if (run.over) return;
  if (!onlyPush) wholeLists.own = !!unlistedIds;
  // Another user may own the missing networks now, and share them with this one.
  if (Constant.isHomeApp() || unlistedIds?.size) await settleShared(run, unlistedIds);
  if (!unlistedIds || run.over) return;
  await pruneScenes();
  // The details of thousands of networks take long, and the application may be closed before the end.
  void networkStore.flushDb();
  await pullDetails(run);
};

/** Runs `work` as a synchronisation with the cloud, unless one is under way or nobody is signed in. Never throws. */
const runAlone = async (work: (run: SyncRun) => Promise<void>) => {
  const run = setSyncingFlag();
  if (!run) return;
  try {
    await networkStore.loading;
    // A full phone forgets at its next start that networks of other users are hidden.
    if (run.account) await networkStore.showTo(isOwnedBy(run.account));
    await work(run);
  } catch (error) {
    console.log('the synchronisation ended early:', error);
  } finally {
    if (!run.over) void networkStore.flushDb();
    clearSyncingFlag(run);
  }
};

/**
 * Brings the phone and the cloud in line: pushes what was created here, deletes what was removed here, and takes over
 * the cloud's list. Does nothing if nobody is logged in or a run is under way. Never fails.
 *
 * Each request enters the tenant by itself, so that requests in other tenants get their turn between two pages.
 */
export const syncNetworks = (onlyPush = false): Promise<void> => runAlone((run) => runSteps(run, onlyPush));

/** Takes over the list of networks that others share with the user. Never fails. */
export const syncShareNetworks = (): Promise<void> =>
  runAlone(async (run) => {
    run.tenantId = await ownTenant();
    await settleShared(run);
  });

/** Reads again the list that holds the network. Waits for a run under way, which may have read it too early. */
export const syncListOf = async (network: NetworkRecord): Promise<void> => {
  await syncEnd();
  await (isShared(network) ? syncShareNetworks() : syncNetworks());
};
