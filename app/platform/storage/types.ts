/** Texts by key that survive a restart. `multiSet` writes all its entries or none. */
export type TextStorage = {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
  getAllKeys(): Promise<string[]>;
  /** The values in the order of the keys, null where there is none. */
  multiGet(keys: string[]): Promise<(string | null)[]>;
  multiSet(entries: [string, string][]): Promise<void>;
  multiRemove(keys: string[]): Promise<void>;
};
