import { phoneStorage } from '#/core/storage/phoneStorage';
import { openVault } from '#/core/storage/secrets';

const PREFIX = 'kv:';
/** Their values hold passwords. */
const ENCRYPTED_KEYS = new Set(['localSceneCfgList', 'begunNetworks']);

const fromText = async <T>(key: string, storedText: string | null): Promise<T | undefined> => {
  const isEncrypted = storedText !== null && ENCRYPTED_KEYS.has(key);
  const text = isEncrypted ? (await openVault()).unseal(storedText) : storedText;
  if (text === null) return undefined;
  try {
    return JSON.parse(text) as T;
  } catch {
    return undefined;
  }
};

const toText = async (key: string, value: unknown) => {
  if (value === undefined) return null;
  const text = JSON.stringify(value);
  return ENCRYPTED_KEYS.has(key) ? (await openVault()).seal(text) : text;
};

/** Small named values that belong to no slice of the store and to no network record. */
export const kvStorage = {
  save: (key: string, value: unknown): Promise<void> => phoneStorage.changeItem(PREFIX + key, () => toText(key, value)),

  /** Fails when nothing is stored under the key. */
  readData: async <T>(key: string): Promise<T> => {
    const value = await fromText<T>(key, await phoneStorage.getItem(PREFIX + key));
    if (value === undefined) throw new Error(`nothing stored under ${key}`);
    return value;
  },

  /** Calls back with status 1 and the value, or with status 0 when there is none. */
  load: <T>(key: string, callback: (status: number, value?: T) => void): void => {
    void kvStorage.readData<T>(key).then(
      (value) => callback(1, value),
      () => callback(0),
    );
  },

  /** Reads, changes and saves a value in one turn. `change` gets undefined if nothing is stored. */
  update: async <T>(key: string, change: (value: T | undefined) => T | undefined): Promise<T | undefined> => {
    let newValue: T | undefined;
    await phoneStorage.changeItem(PREFIX + key, async (readText) => {
      newValue = change(await fromText<T>(key, await readText()));
      return toText(key, newValue);
    });
    return newValue;
  },
};
