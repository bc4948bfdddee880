import type { Task } from 'redux-saga';
import { all, call, spawn } from 'redux-saga/effects';

export type Watcher = () => Generator<unknown, void, never>;

const registry: Watcher[] = [];

/** Registers watcher tasks while modules load. Tasks that are registered after the start never run. */
export const addWatcher = (...watchers: Watcher[]) => {
  registry.push(...watchers);
};

function* guarded(watcher: Watcher) {
  try {
    yield call(watcher);
  } catch (error) {
    console.log('a watcher task ended', error);
  }
}

/** Runs every registered watcher side by side for the life of the application. */
export function* rootTask(): Generator<unknown, Task[], Task[]> {
  return yield all(registry.map((watcher) => spawn(guarded, watcher)));
}
