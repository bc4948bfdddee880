import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { Platform } from 'react-native';
import { plainText } from '../plainText';
import type { Clipboard } from './types';

export type * from './types';

/**
 * Android lets only the focused window read the clipboard. After the user's return it takes this long to get the focus.
 */
const FOCUS_DELAY_MS = 1000;

export const clipboard: Clipboard = {
  getString: async () => {
    const text = await getStringAsync();
    if (text || Platform.OS !== 'android') return text;
    await new Promise((resolve) => setTimeout(resolve, FOCUS_DELAY_MS));
    return getStringAsync();
  },
  setString: async (text) => {
    await setStringAsync(plainText(text));
  },
};
