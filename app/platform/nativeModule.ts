import { DeviceEventEmitter, NativeEventEmitter, NativeModules, Platform } from 'react-native';
import type { Subscription } from './subscription';

/** A module that belongs to the application's own phone builds. Where it is missing, using it fails by its name. */
export const nativeModule = <T>(name: string): T => {
  const found = NativeModules[name];
  if (!found) throw new Error(`This build has no ${name}`);
  return found;
};

export const hasNative = (name: string): boolean => !!NativeModules[name];

/** For what such a module is only told: builds without it go on in silence. */
export const tellNative = <T>(name: string, work: (module: T) => void) => {
  const found = NativeModules[name];
  if (found) work(found);
};

/** Listens to such a module; one that is missing says nothing. */
export const onNative = <T>(module: string, event: string, listener: (payload: T) => void): Subscription => {
  if (Platform.OS === 'android') return DeviceEventEmitter.addListener(event, listener);
  const found = NativeModules[module];
  return found ? new NativeEventEmitter(found).addListener(event, listener as () => void) : { remove: () => {} };
};
