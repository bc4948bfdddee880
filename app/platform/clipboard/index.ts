import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { Platform } from 'react-native';
import { plainText } from '../plainText';
import type { Clipboard } from './types';

export type * from './types';

/** Android lets only the window in front read. An application's becomes that so soon after the user has come back to it. */
const COMING = 1000;

export const clipboard: Clipboard = {
  getString: async () => {
    const text = await getStringAsync();
    if (text || Platform.OS !== 'android') return text;
    await new Promise((resolve) => setTimeout(resolve, COMING));
    return getStringAsync();
  },
  setString: async (text) => {
    await setStringAsync(plainText(text));
  },
};
