import { inTurn } from '#/core/helpers/inTurn';
import { commonDelay } from '#/core/helpers/time';
import { storage } from '#/platform/storage';

const MAX_TRIES = 3;
const RETRY_DELAY_MS = 200;

/** Tries again: a phone that is busy or has just been switched on may refuse for a moment. */
export const withRetries = async <T>(work: () => Promise<T>): Promise<T> => {
  for (let tries = 1; ; tries++) {
    try {
      return await work();
    } catch (error) {
      if (tries === MAX_TRIES) throw error;
      await commonDelay(RETRY_DELAY_MS);
    }
  }
};

const read = (key: string) => withRetries(() => storage.getItem(key));
const write = (key: string, text: string) => withRetries(() => storage.setItem(key, text));
const remove = (key: string) => withRetries(() => storage.removeItem(key));

/** All stored data goes through here. Reads and writes of one key run one after the other. */
export const phoneStorage = {
  getItem: (key: string) => inTurn(key, () => read(key)),
  setItem: (key: string, text: string) => inTurn(key, () => write(key, text)),
  removeItem: (key: string) => inTurn(key, () => remove(key)),
  getAllKeys: () => withRetries(() => storage.getAllKeys()),

  /**
   * Replaces the stored text by what `change` returns; null deletes it, undefined leaves it. If `change` fails, nothing
   * is written, so a text that can't be read is never overwritten.
   */
  changeItem: (
    key: string,
    change: (readText: () => Promise<string | null>) => Promise<string | null | undefined>,
  ): Promise<void> =>
    inTurn(key, async () => {
      const text = await change(() => read(key));
      if (typeof text === 'string') await write(key, text);
      else if (text === null) await remove(key);
    }),
};
