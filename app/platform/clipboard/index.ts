import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { plainText } from '../plainText';
import type { Clipboard } from './types';

export type * from './types';

export const clipboard: Clipboard = {
  getString: () => getStringAsync(),
  setString: async (text) => {
    await setStringAsync(plainText(text));
  },
};
