import { DeviceEventEmitter, NativeEventEmitter, NativeModules, Platform } from 'react-native';
import type { Subscription } from './subscription';

/** Returns a native module of the application's own phone builds. Throws if this build doesn't have it. */
export const nativeModule = <T>(name: string): T => {
  const found = NativeModules[name];
  if (!found) throw new Error(`This build has no ${name}`);
  return found;
};

export const hasNative = (name: string): boolean => !!NativeModules[name];

/** Calls a native module. Does nothing in builds without it. */
export const tellNative = <T>(name: string, work: (module: T) => void) => {
  const found = NativeModules[name];
  if (found) work(found);
};

/** Listens to a native module. In builds without it, no event ever comes. */
export const onNative = <T>(module: string, event: string, listener: (payload: T) => void): Subscription => {
  if (Platform.OS === 'android') return DeviceEventEmitter.addListener(event, listener);
  const found = NativeModules[module];
  return found ? new NativeEventEmitter(found).addListener(event, listener as () => void) : { remove: () => {} };
};
