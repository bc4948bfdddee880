import { getContentUriAsync } from 'expo-file-system/legacy';
import { startActivityAsync } from 'expo-intent-launcher';
import { Platform } from 'react-native';
import { settings } from '#/core/settings';
import type { AppInstaller } from './types';

export type * from './types';

/**
 * Lets the installer read the file, and starts it as a task of its own: otherwise the application would wait for its
 * end.
 */
const INTENT_FLAGS = 0x1 | 0x10000000;

export const appInstaller: AppInstaller = {
  // Only the builds of these editions have the permission, see app.config.js.
  get canInstall() {
    return Platform.OS === 'android' && (settings.edition === 'default' || settings.edition === 'homeDefault');
  },
  install: async (path) => {
    const data = await getContentUriAsync(path);
    const type = 'application/vnd.android.package-archive';
    await startActivityAsync('android.intent.action.VIEW', { data, type, flags: INTENT_FLAGS });
  },
};
