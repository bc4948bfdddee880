import { inTurn } from '#/core/helpers/inTurn';
import type { TextStorage } from '#/platform/storage/types';
import { readText } from './formerTexts';

/**
 * Returns the functions that read and write a bucket, which is a group of networks that are stored together. It has two
 * texts: `lines` has a line for each network, `frequent` the fields that change often. A text that is stored already
 * isn't written again.
 */
export const createBucketTexts = (storage: TextStorage, bucketNumber: number) => {
  let linesKey = '';
  const frequentKey = `networkPulses:at:${bucketNumber}`;
  /** The stored texts by key. After a failed write nobody knows what is stored, so the text is missing. */
  const storedTexts = new Map<string, string>();

  const write = async (key: string, text: string) => {
    if (storedTexts.get(key) === text) return;
    storedTexts.delete(key);
    await storage.setItem(key, text);
    storedTexts.set(key, text);
  };

  return {
    read: async (storedKeys: string[]) => {
      const [{ key, text }, frequentText] = await Promise.all([
        readText(storage, storedKeys, `networks:at:${bucketNumber}:`),
        storedKeys.includes(frequentKey) ? storage.getItem(frequentKey) : null,
      ]);
      linesKey = key;
      const texts = { lines: text, frequent: frequentText ?? '' };
      storedTexts.set(linesKey, texts.lines).set(frequentKey, texts.frequent);
      return texts;
    },

    /** Whether it is read, and no network is stored in it. */
    isEmpty: (): boolean => storedTexts.get(linesKey) === '',

    write: (texts: { lines: string; frequent: string }): Promise<void> =>
      inTurn(`write ${linesKey}`, async () => {
        await write(linesKey, texts.lines);
        await write(frequentKey, texts.frequent);
      }),
  };
};
