import { inTurn } from '#/core/helpers/inTurn';
import type { TextStorage } from '#/platform/storage/types';

export type StoredText = {
  key: string;
  /** Null if nothing is stored under the key. Undefined if nobody knows, as after a failed write. */
  text?: string | null;
};

/** Stores a text in place of the present one, unless it is the same. */
export const writeText = (storage: TextStorage, storedText: StoredText, text: string): Promise<void> =>
  inTurn(`write ${storedText.key}`, async () => {
    if (text === storedText.text) return;
    storedText.text = undefined;
    await storage.setItem(storedText.key, text);
    storedText.text = text;
  });
