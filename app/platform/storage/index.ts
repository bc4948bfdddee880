import Storage from 'expo-sqlite/kv-store';
import type { TextStorage } from './types';

export const storage: TextStorage = {
  getItem: (key) => Storage.getItem(key),
  setItem: (key, value) => Storage.setItem(key, value),
  removeItem: (key) => Storage.removeItem(key),
  getAllKeys: () => Storage.getAllKeys(),
  multiGet: async (keys) => {
    const found = new Map(await Storage.multiGet(keys));
    return keys.map((key) => found.get(key) ?? null);
  },
  multiSet: (entries) => Storage.multiSet(entries),
  multiRemove: (keys) => Storage.multiRemove(keys),
};
