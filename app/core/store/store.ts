import { applyMiddleware, combineReducers, createStore, type Reducer } from 'redux';
import { createTransform, persistReducer, persistStore, type Storage, type Transform } from 'redux-persist';
import createSagaMiddleware from 'redux-saga';
import { openVault, type Vault } from '#/core/storage/secrets';
import { storage } from '#/platform/storage';
import type { Action } from './actions';
import { slices } from './slices';
import type { AppSlice, StoreState } from './types';
import { rootTask } from './watchers';

/** Never written to the phone: device sessions, what was found on the clipboard, and calls that were under way. */
const PASSING: (keyof AppSlice)[] = ['webTunnel', 'shareParse', 'shareNet', 'fetching', 'smsMsg', 'regMsg'];
const SECRET: (keyof AppSlice)[] = ['nimboAuth', 'userInfo', 'lastNet'];

let vault: Vault | undefined;

/** The login and the last network rest enciphered. What can't be read any more is absent: one is logged out. */
const sealed = createTransform(
  (value: unknown) => (value && vault ? vault.seal(JSON.stringify(value)) : null),
  (text: unknown) => {
    const open = typeof text === 'string' ? vault?.unseal(text) : null;
    return open ? JSON.parse(open) : undefined;
  },
  { whitelist: SECRET },
);

/**
 * Each slice rests under a key of its own: a damaged value costs that slice and no other. There is no time limit on
 * reading: a slow phone would start logged out.
 */
const kept = <S>(
  key: string,
  reducer: Reducer<S, Action>,
  own: { blacklist?: string[]; transforms?: Transform<unknown, unknown>[] } = {},
) => persistReducer<S, Action>({ key, keyPrefix: 'root:', storage: storage as Storage, timeout: 0, ...own }, reducer);

const rootReducer = combineReducers({
  ...slices,
  app: kept('app', slices.app, { blacklist: PASSING, transforms: [sealed] }),
  deviceTypeMap: kept('deviceTypeMap', slices.deviceTypeMap),
  home: kept('home', slices.home),
  userCenter: kept('userCenter', slices.userCenter),
  guide: kept('guide', slices.guide),
}) as unknown as Reducer<StoreState, Action>;

const watcherTasks = createSagaMiddleware({ onError: (error) => console.log('a watcher task failed', error) });

export const store = createStore(rootReducer, applyMiddleware(watcherTasks));

// The stored slices are read once the key to the login is at hand.
export const persistor = persistStore(store, { manualPersist: true } as Parameters<typeof persistStore>[1]);

void openVault()
  .then((opened) => {
    vault = opened;
  })
  .finally(() => persistor.persist());

/** Starts every watcher that has been registered by now. */
export const runWatchers = () => watcherTasks.run(rootTask);
