import { DeviceEventEmitter, NativeEventEmitter, NativeModules, Platform } from 'react-native';
import type { Subscription } from './subscription';

/** Returns a native module of the application's own phone builds. Throws if this build doesn't have it. */
export const nativeModule = <T>(name: string): T => {
  const module = NativeModules[name];
  if (!module) throw new Error(`This build has no ${name}`);
  return module;
};

export const hasNative = (name: string): boolean => !!NativeModules[name];

/** Calls a native module. Does nothing in builds without it. */
export const tellNative = <T>(name: string, work: (module: T) => void) => {
  const module = NativeModules[name];
  if (module) work(module);
};

/** Listens to a native module. In builds without it, no event ever comes. */
export const onNative = <T>(name: string, event: string, listener: (payload: T) => void): Subscription => {
  if (Platform.OS === 'android') return DeviceEventEmitter.addListener(event, listener);
  const module = NativeModules[name];
  return module ? new NativeEventEmitter(module).addListener(event, listener as () => void) : { remove: () => {} };
};
