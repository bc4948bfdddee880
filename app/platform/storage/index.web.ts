import { keys as allKeys, del, get, set } from 'idb-keyval';
import type { TextStorage } from './types';

export const storage: TextStorage = {
  getItem: async (key) => (await get<string>(key)) ?? null,
  setItem: (key, value) => set(key, value),
  removeItem: (key) => del(key),
  getAllKeys: () => allKeys<string>(),
};
