import { NativeModules, Platform } from 'react-native';
import { nativeModule } from '../nativeModule';
import type { AppInstaller } from './types';

export type * from './types';

export const appInstaller: AppInstaller = {
  canInstall: Platform.OS === 'android' && NativeModules.ApkInstaller !== undefined,
  install: async (path) => nativeModule<AppInstaller>('ApkInstaller').install(path),
};
