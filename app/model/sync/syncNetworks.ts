import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import { deleteRemoved } from './deleteRemoved';
import { dropUnlisted } from './pull';
import { pullDetails, pullOwn } from './pullOwn';
import { pullShared } from './pullShared';
import { pushNetworkToServer } from './pushNetworkToServer';
import { clearSyncingFlag, type SyncRun, setSyncingFlag } from './syncRun';

const pushNew = async (run: SyncRun, onlyPush: boolean, tenantId: number) => {
  const due = networkStore.queryNetwork({
    filter: ({ syncNimboStatus, nimboUserId }) =>
      (syncNimboStatus === 'NOSYNC' || (!onlyPush && syncNimboStatus === 'SYNCERR')) &&
      (!nimboUserId || nimboUserId === run.account),
  });
  for (const record of due) {
    const { nimboAuth } = store.getState().app;
    if (run.over || !nimboAuth) return;
    await pushNetworkToServer(record, nimboAuth, tenantId);
  }
};

const runIn = async (run: SyncRun, tenantId: number, onlyPush: boolean) => {
  await pushNew(run, onlyPush, tenantId);
  const refused = onlyPush || run.over ? new Set<string>() : await deleteRemoved(run);
  if (run.over || run.stop) return;
  const unlisted = onlyPush ? undefined : await pullOwn(run, tenantId, refused);
  if (run.over) return;
  // A network that was handed over may be shared from now on: it keeps its record, with the password of its devices.
  try {
    const unshared = Constant.isHomeApp() || unlisted?.size ? await pullShared(run) : new Map();
    if (!run.over) await dropUnlisted(new Map([...(unlisted ?? []), ...unshared]));
  } catch (error) {
    console.log('nothing is removed before the shared networks are known:', error);
  }
  if (run.over) return;
  if (unlisted) await pullDetails(run, tenantId);
  if (!run.over) await networkStore.flushDb();
};

/** One run at a time, for who is logged in; the mark stands until the work has ended, however it ends. */
const asRun = async (work: (run: SyncRun) => Promise<void>) => {
  const run = setSyncingFlag();
  if (!run) return;
  try {
    await networkStore.loading;
    await work(run);
  } catch (error) {
    console.log('the synchronisation ended early:', error);
  } finally {
    clearSyncingFlag(run);
  }
};

/**
 * Brings the phone and the cloud in line: pushes what was created here, deletes what was removed here, and takes over
 * the cloud's list. Does nothing when nobody is logged in or a run is under way. Never fails.
 */
export const syncNetworks = (onlyPush = false): Promise<void> =>
  asRun(async (run) => {
    const place: { tenantId?: number } = {};
    await withTenant(place, async () => {
      run.begun = true;
      if (!run.over) await runIn(run, place.tenantId as number, onlyPush);
    });
  });

/** Takes over the list of networks that others share with the user. Never fails. */
export const syncShareNetworks = (): Promise<void> =>
  asRun(async (run) => {
    run.begun = true;
    const unlisted = await pullShared(run);
    if (run.over) return;
    await dropUnlisted(unlisted);
    await networkStore.flushDb();
  });
