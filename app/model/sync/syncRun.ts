import { store } from '#/core/store/store';

/** One synchronisation. It belongs to the login that started it. */
export type SyncRun = {
  readonly account: string | undefined;
  /** The user's own tenant, in which it works. */
  tenantId: number;
  /** The login or the run has ended: nothing may be written any more. */
  over: boolean;
};

const readLogin = () => store.getState().app.nimboAuth ?? undefined;

let currentRun: SyncRun | undefined;
let stopWatchingLogin = () => {};
/** Called when the current run ends. */
let endListeners: (() => void)[] = [];

export const isSyncing = (): boolean => !!currentRun;

/** Ends a run at once, however far it has come. */
export const clearSyncingFlag = (run = currentRun): void => {
  if (!run) return;
  run.over = true;
  if (run !== currentRun) return;
  currentRun = undefined;
  stopWatchingLogin();
  const listeners = endListeners;
  endListeners = [];
  for (const onEnd of listeners) onEnd();
};

/** Begins a run. Returns undefined if nobody is logged in or another run is under way. */
export const setSyncingFlag = (): SyncRun | undefined => {
  const login = readLogin();
  if (currentRun || !login) return undefined;
  const run: SyncRun = { account: login.account, tenantId: -1, over: false };
  currentRun = run;
  stopWatchingLogin = store.subscribe(() => {
    const currentLogin = readLogin();
    if (!currentLogin || currentLogin.account !== run.account) clearSyncingFlag(run);
  });
  return run;
};

/** Waits until no synchronisation is under way. */
export const syncEnd = async (): Promise<void> => {
  while (currentRun) await new Promise<void>((resolve) => endListeners.push(resolve));
};
