import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { withTenant } from '#/services/cloud/tenants';
import { deleteRemoved } from './deleteRemoved';
import { pruneScenes } from './pruneScenes';
import { pullDetails } from './pullDetails';
import { pullOwn } from './pullOwn';
import { pullShared } from './pullShared';
import { pushNetworkToServer } from './pushNetworkToServer';
import { readOwnList } from './readOwnList';
import { clearSyncingFlag, type SyncRun, setSyncingFlag } from './syncRun';
import { dropUnlisted, strikeListed, type Unlisted } from './unlisted';

/** Gives the networks that were to be pushed. */
const pushNew = async (run: SyncRun, tenantId: number, onlyPush: boolean) => {
  const isOwn = isOwnedBy(run.account);
  const due = networkStore.queryNetwork({
    filter: (network) =>
      (network.syncNimboStatus === 'NOSYNC' || (!onlyPush && network.syncNimboStatus === 'SYNCERR')) && isOwn(network),
  });
  for (const record of due) {
    const { nimboAuth } = store.getState().app;
    if (run.over || !nimboAuth) break;
    await pushNetworkToServer(record, nimboAuth, tenantId);
  }
  return due;
};

/**
 * Takes over the shared networks and removes what neither list holds any more. A network may have changed hands, which
 * takes it from one list to the other; and a list misses what moves up a page while it is read, or all of it when the
 * account's other phone works in another tenant. So the own list is looked through again before anything goes: with a
 * record goes the password of its devices.
 */
const settleShared = async (run: SyncRun, tenantId: number, unlisted: Unlisted = new Map()) => {
  const left = await pullShared(run, unlisted);
  if (!left?.size || run.over) return;
  const isSure = await withTenant({ tenantId }, () => readOwnList(run, false, (groups) => strikeListed(left, groups)));
  if (isSure) await dropUnlisted(left);
};

/** The steps of a synchronisation in their order: what happened here goes to the cloud before the cloud's lists come. */
const runIn = async (run: SyncRun, tenantId: number, onlyPush: boolean) => {
  const pushed = await pushNew(run, tenantId, onlyPush);
  const refused = onlyPush || run.over ? [] : await deleteRemoved(run);
  if (run.over || run.stop) return;
  const unlisted = onlyPush ? undefined : await pullOwn(run, tenantId, pushed, refused);
  if (run.over) return;
  if (Constant.isHomeApp() || unlisted?.size) await settleShared(run, tenantId, unlisted);
  if (!unlisted || run.over) return;
  await pruneScenes();
  await pullDetails(run, tenantId);
};

/** One run at a time, in the tenant of who is logged in; the mark stands until the work has ended, however it ends. */
const asRun = async (work: (run: SyncRun, tenantId: number) => Promise<void>) => {
  const run = setSyncingFlag();
  if (!run) return;
  try {
    await networkStore.loading;
    const place: { tenantId?: number } = {};
    await withTenant(place, async () => {
      run.begun = true;
      if (!run.over) await work(run, place.tenantId as number);
    });
  } catch (error) {
    console.log('the synchronisation ended early:', error);
  } finally {
    if (!run.over) void networkStore.flushDb();
    clearSyncingFlag(run);
  }
};

/**
 * Brings the phone and the cloud in line: pushes what was created here, deletes what was removed here, and takes over
 * the cloud's list. Does nothing when nobody is logged in or a run is under way. Never fails.
 */
export const syncNetworks = (onlyPush = false): Promise<void> =>
  asRun((run, tenantId) => runIn(run, tenantId, onlyPush));

/** Takes over the list of networks that others share with the user. Never fails. */
export const syncShareNetworks = (): Promise<void> => asRun(settleShared);
