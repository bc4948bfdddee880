import { clear } from 'idb-keyval';
import { RESTORE } from '#/core/storage/keepSlices';
import type { Action } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { networkStore } from '#/model/store/networkStore';

type PutBack = () => void;

/** Returns functions that restore the present contents of a collection and of those in it: they change in place. */
const keepContents = (value: unknown, depth = 2): PutBack[] => {
  if (!depth || !value || typeof value !== 'object') return [];
  if (value instanceof Set) {
    const formerContents = [...value];
    const restore = () => {
      value.clear();
      for (const element of formerContents) value.add(element);
    };
    return [restore];
  }
  if (value instanceof Map) {
    const formerContents = [...value];
    const restore = () => {
      value.clear();
      for (const [key, element] of formerContents) value.set(key, element);
    };
    return [restore, ...formerContents.flatMap(([, element]) => keepContents(element, depth - 1))];
  }
  if (!Array.isArray(value) && Object.getPrototypeOf(value) !== Object.prototype) return [];
  const fields = value as Record<string, unknown>;
  const old = { ...fields };
  const refill = () => {
    for (const key of Object.keys(fields)) if (!(key in old)) delete fields[key];
    for (const key of Object.keys(old)) if (fields[key] !== old[key]) fields[key] = old[key];
    if (Array.isArray(value)) value.length = Object.keys(old).length;
  };
  return [refill, ...Object.values(old).flatMap((element) => keepContents(element, depth - 1))];
};

/** A module's collections and variables. `testing/moduleMemory.js` adds them as the module loads. */
type Memory = { filled: unknown[]; read: () => unknown[]; write: (old: unknown[]) => void };

const keep = ({ filled, read, write }: Memory): PutBack[] => {
  const old = read();
  return [() => write(old), ...[...filled, ...old].flatMap((value) => keepContents(value))];
};

const scope = globalThis as { moduleMemory?: { push: (memory: Memory) => void } };
let kept: PutBack[] | undefined;

/**
 * Restores all modules. The first call only saves their present state. Modules that load later are saved as they load.
 */
const forget = () => {
  for (const putBack of kept ?? []) putBack();
  if (kept) return;
  const all = ((scope.moduleMemory ?? []) as Memory[]).flatMap(keep);
  kept = all;
  scope.moduleMemory = { push: (memory) => all.push(...keep(memory)) };
};

const firstState = store.getState();

/** Resets the application as on a new phone: nobody is signed in, nothing is stored or remembered. */
export const takeNewPhone = async (): Promise<void> => {
  await networkStore.clearNetworks();
  forget();
  queryClient.clear();
  store.dispatch({ type: RESTORE, slices: firstState } as unknown as Action);
  await clear();
};
