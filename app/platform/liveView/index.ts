import { hasNative, nativeModule, onNative } from '../nativeModule';
import type { LiveView } from './types';

export type * from './types';

const NAME = 'LiveViewModule';

export const liveView: LiveView = {
  isBuiltIn: () => hasNative(NAME),
  start: async (activity, record) => nativeModule<LiveView>(NAME).start(activity, record),
  addLiveViewListener: (listener) => onNative(NAME, 'liveViewEvent', listener),
};
