import type { SecureStore } from './types';

export type * from './types';

const memory = new Map<string, string>();
const kept = typeof sessionStorage === 'undefined' ? undefined : sessionStorage;

/** A browser has no safe place for keys: they last as long as the tab, over reloads too. */
export const secureStore: SecureStore = {
  getItem: async (key) => (kept ? kept.getItem(`secure.${key}`) : (memory.get(key) ?? null)),
  setItem: async (key, value) => {
    if (kept) kept.setItem(`secure.${key}`, value);
    else memory.set(key, value);
  },
  removeItem: async (key) => {
    if (kept) kept.removeItem(`secure.${key}`);
    else memory.delete(key);
  },
};
