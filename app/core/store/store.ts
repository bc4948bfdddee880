import { applyMiddleware, combineReducers, createStore, type Reducer } from 'redux';
import createSagaMiddleware from 'redux-saga';
import { keepSlices, restorable } from '#/core/storage/keepSlices';
import type { Action } from './actions';
import { slices } from './slices';
import type { AppSlice, StoreState } from './types';
import { rootTask } from './watchers';

/** Device sessions, the offer on the clipboard, and calls that are under way. */
const NEVER_STORED: (keyof AppSlice)[] = ['webTunnel', 'shareParse', 'shareNet', 'fetching', 'smsMsg', 'regMsg'];
const ENCRYPTED: (keyof AppSlice)[] = ['nimboAuth', 'userInfo', 'lastNet'];

const rootReducer = combineReducers(slices) as unknown as Reducer<StoreState, Action>;

const watcherTasks = createSagaMiddleware({ onError: (error) => console.log('a watcher task failed', error) });

export const store = createStore(restorable(rootReducer), applyMiddleware(watcherTasks));

/** If a login expired in an earlier version, only `accountList` still has its account, as the first. */
const completeApp = ({ nimboAuth, owner, accountList }: Partial<AppSlice>) =>
  nimboAuth === null && owner === undefined ? { owner: accountList?.find(Boolean) ?? null } : {};

export const persistor = keepSlices(store, {
  app: { neverStored: NEVER_STORED, secret: ENCRYPTED, complete: completeApp },
  deviceTypeMap: {},
  home: {},
  userCenter: {},
  guide: {},
});

/** Starts every watcher that has been registered by now. */
export const runWatchers = () => watcherTasks.run(rootTask);
