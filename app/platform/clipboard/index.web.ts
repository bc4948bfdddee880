import { plainText } from '../plainText';
import { room } from '../simulatedPhone';
import type { Clipboard } from './types';

export type * from './types';

/** The phone has a clipboard of its own; what is copied goes to the computer's too. */
export const clipboard: Clipboard = {
  getString: async () => (await room<{ text: string }>('clipboard')).text,
  setString: async (copied) => {
    const text = plainText(copied);
    await room('clipboard', { text });
    await globalThis.navigator?.clipboard?.writeText(text).catch(() => {});
  },
};
