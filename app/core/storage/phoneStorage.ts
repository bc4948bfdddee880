import { inTurn } from '#/core/helpers/inTurn';
import { commonDelay } from '#/core/helpers/time';
import { storage } from '#/platform/storage';

const TRIES = 3;
const PAUSE = 200;

/** A phone that is busy or has just been switched on may refuse for a moment. */
export const patiently = async <T>(work: () => Promise<T>): Promise<T> => {
  for (let tries = 1; ; tries++) {
    try {
      return await work();
    } catch (error) {
      if (tries === TRIES) throw error;
      await commonDelay(PAUSE);
    }
  }
};

const read = (key: string) => patiently(() => storage.getItem(key));
const write = (key: string, text: string) => patiently(() => storage.setItem(key, text));
const remove = (key: string) => patiently(() => storage.removeItem(key));

/** Everything that the application keeps goes through here: what is done to one key is done in its order. */
export const phoneStorage = {
  getItem: (key: string) => inTurn(key, () => read(key)),
  setItem: (key: string, text: string) => inTurn(key, () => write(key, text)),
  removeItem: (key: string) => inTurn(key, () => remove(key)),
  getAllKeys: () => patiently(() => storage.getAllKeys()),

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
