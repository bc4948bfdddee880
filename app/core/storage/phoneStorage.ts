import { inTurn } from '#/core/helpers/inTurn';
import { commonDelay } from '#/core/helpers/time';
import { storage } from '#/platform/storage';

const MAX_TRIES = 3;
const RETRY_DELAY_MS = 200;

/** A phone that is busy or has just been switched on may refuse for a moment. */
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

/** Everything that the application keeps goes through here: what is done to one key is done in its order. */
export const phoneStorage = {
  getItem: (key: string) => inTurn(key, () => read(key)),
  setItem: (key: string, text: string) => inTurn(key, () => write(key, text)),
  removeItem: (key: string) => inTurn(key, () => remove(key)),
  getAllKeys: () => withRetries(() => storage.getAllKeys()),

  /**
   * Stores the text that `change` makes of the stored one; null removes it, undefined leaves it. Nothing is written when
   * `change` fails, so what cannot be read is never written over.
   */
  changeItem: (
    key: string,
    change: (stored: () => Promise<string | null>) => Promise<string | null | undefined>,
  ): Promise<void> =>
    inTurn(key, async () => {
      const text = await change(() => read(key));
      if (typeof text === 'string') await write(key, text);
      else if (text === null) await remove(key);
    }),
};
