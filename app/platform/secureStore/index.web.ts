import type { SecureStore } from './types';

export type * from './types';

const memory = new Map<string, string>();
const tabStorage = typeof sessionStorage === 'undefined' ? undefined : sessionStorage;

/** A browser has no safe place for keys: they last as long as the tab, over reloads too. */
export const secureStore: SecureStore = {
  getItem: async (key) => (tabStorage ? tabStorage.getItem(`secure.${key}`) : (memory.get(key) ?? null)),
  setItem: async (key, value) => {
    if (tabStorage) tabStorage.setItem(`secure.${key}`, value);
    else memory.set(key, value);
  },
  removeItem: async (key) => {
    if (tabStorage) tabStorage.removeItem(`secure.${key}`);
    else memory.delete(key);
  },
};
