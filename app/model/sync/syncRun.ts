import { store } from '#/core/store/store';

/** One synchronisation. It belongs to the login that started it. */
export type SyncRun = {
  readonly account: string | undefined;
  /** The user's own tenant, in which it works. */
  tenantId: number;
  /** The login or the run has ended: nothing may be written any more. */
  over: boolean;
};

const loggedIn = () => store.getState().app.nimboAuth ?? undefined;

let current: SyncRun | undefined;
let leaveLogin = () => {};
let waiting: (() => void)[] = [];

export const isSyncing = (): boolean => !!current;

/** Ends a run at once, however far it has come. */
export const clearSyncingFlag = (run = current): void => {
  if (!run) return;
  run.over = true;
  if (run !== current) return;
  current = undefined;
  leaveLogin();
  const waited = waiting;
  waiting = [];
  for (const resume of waited) resume();
};

/** Begins a run. Returns undefined if nobody is logged in or another run is under way. */
export const setSyncingFlag = (): SyncRun | undefined => {
  const login = loggedIn();
  if (current || !login) return undefined;
  const run: SyncRun = { account: login.account, tenantId: -1, over: false };
  current = run;
  leaveLogin = store.subscribe(() => {
    const currentLogin = loggedIn();
    if (!currentLogin || currentLogin.account !== run.account) clearSyncingFlag(run);
  });
  return run;
};

export const syncEnd = async (): Promise<void> => {
  while (current) await new Promise<void>((resolve) => waiting.push(resolve));
};
