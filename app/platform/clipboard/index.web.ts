import { plainText } from '../plainText';
import { room } from '../simulatedPhone';
import type { Clipboard } from './types';

export type * from './types';

/** The simulated phone has its own clipboard. Copied texts also go to that of the computer. */
export const clipboard: Clipboard = {
  getString: async () => (await room<{ text: string }>('clipboard')).text,
  setString: async (copied) => {
    const text = plainText(copied);
    await room('clipboard', { text });
    await globalThis.navigator?.clipboard?.writeText(text).catch(() => {});
  },
};
