import { openLastingVault } from '#/core/storage/secrets';
import { storage } from '#/platform/storage';

const PREFIX = 'kv:';
/** These hold Wi-Fi passwords and rest enciphered. */
const SEALED = new Set(['localSceneCfgList']);
const queues = new Map<string, Promise<unknown>>();

/** Runs the work after all earlier work on the same key, so that no change overwrites another. */
const inTurn = <T>(key: string, work: () => Promise<T>): Promise<T> => {
  const turn = (queues.get(key) ?? Promise.resolve()).then(work, work);
  const settled = turn.catch(() => {});
  queues.set(key, settled);
  void settled.then(() => queues.get(key) === settled && queues.delete(key));
  return turn;
};

const read = async <T>(key: string): Promise<T | undefined> => {
  const stored = await storage.getItem(PREFIX + key);
  const text = stored !== null && SEALED.has(key) ? (await openLastingVault()).unseal(stored) : stored;
  if (text === null) return undefined;
  try {
    return JSON.parse(text) as T;
  } catch {
    return undefined;
  }
};

const write = async (key: string, value: unknown) => {
  if (value === undefined) return storage.removeItem(PREFIX + key);
  const text = JSON.stringify(value);
  return storage.setItem(PREFIX + key, SEALED.has(key) ? (await openLastingVault()).seal(text) : text);
};

/** Small named values that belong to no slice of the store and to no network record. */
export const kvStorage = {
  save: (key: string, value: unknown): Promise<void> => inTurn(key, () => write(key, value)),

  /** Fails when nothing is stored under the key. */
  readData: <T>(key: string): Promise<T> =>
    inTurn(key, async () => {
      const value = await read<T>(key);
      if (value === undefined) throw new Error(`nothing stored under ${key}`);
      return value;
    }),

  /** Calls back with status 1 and the value, or with status 0 when there is none. */
  load: <T>(key: string, callback: (status: number, value?: T) => void): void => {
    void kvStorage.readData<T>(key).then(
      (value) => callback(1, value),
      () => callback(0),
    );
  },

  /** Reads, changes and saves in one turn. The change gets undefined where nothing was stored. */
  update: <T>(key: string, change: (value: T | undefined) => T | undefined): Promise<T | undefined> =>
    inTurn(key, async () => {
      const changed = change(await read<T>(key));
      await write(key, changed);
      return changed;
    }),
};
