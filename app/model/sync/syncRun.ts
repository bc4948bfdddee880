import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';

/** One synchronisation. It belongs to the login that started it. */
export type SyncRun = {
  readonly account: string | undefined;
  /** It has its turn in the cloud's tenant and is at work there. */
  begun: boolean;
  /** Somebody waits for the end: finish the page at hand and begin no other. */
  stop: boolean;
  /** That login has ended, or the run itself: nothing may be written any more. */
  over: boolean;
};

const loggedIn = () => store.getState().app.nimboAuth ?? undefined;

let current: SyncRun | undefined;
let leaveLogin = () => {};
let waiting: (() => void)[] = [];

export const isSyncing = (): boolean => !!current;

export const clearSyncingFlag = (run = current): void => {
  if (!run) return;
  run.over = true;
  if (run !== current) return;
  current = undefined;
  leaveLogin();
  const waited = waiting;
  waiting = [];
  for (const goOn of waited) goOn();
};

/** Begins a run. Gives nothing when nobody is logged in or another run is under way. */
export const setSyncingFlag = (): SyncRun | undefined => {
  const login = loggedIn();
  if (current || !login) return undefined;
  const run: SyncRun = { account: login.account, begun: false, stop: false, over: false };
  current = run;
  leaveLogin = store.subscribe(() => {
    const now = loggedIn();
    if (!now || now.account !== run.account) clearSyncingFlag(run);
  });
  return run;
};

const runEnd = () => new Promise<void>((resolve) => waiting.push(resolve));

export const syncEnd = async (): Promise<void> => {
  while (current) await runEnd();
};

/**
 * For whoever is about to work in another tenant. A run that still waits for its own turn is called off: its turn may
 * have to wait for the caller. The home editions let a run finish that is at work.
 */
export const waitSyncFinish = async (): Promise<void> => {
  while (current) {
    if (!current.begun) return clearSyncingFlag();
    current.stop = !Constant.isHomeApp();
    await runEnd();
  }
};
