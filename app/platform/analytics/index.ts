import { nativeModule } from '../nativeModule';
import type { Analytics } from './types';

export type * from './types';

/** Nothing that the user does may fail because it cannot be counted. */
const tell = (work: (module: Analytics) => void) => {
  try {
    work(nativeModule<Analytics>('AnalyticsModule'));
  } catch (error) {
    if (__DEV__) console.debug('analytics', error);
  }
};

export const analytics: Analytics = {
  track: (event, attributes) => tell((module) => module.track(event, attributes)),
  startTimed: (event) => tell((module) => module.startTimed(event)),
  endTimed: (event, attributes) => tell((module) => module.endTimed(event, attributes)),
  identify: (userId, properties) => tell((module) => module.identify(userId, properties)),
};
