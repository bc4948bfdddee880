import Storage from 'expo-sqlite/kv-store';
import type { TextStorage } from './types';

export const storage: TextStorage = {
  getItem: (key) => Storage.getItem(key),
  setItem: (key, value) => Storage.setItem(key, value),
  removeItem: (key) => Storage.removeItem(key),
  getAllKeys: () => Storage.getAllKeys(),
};
