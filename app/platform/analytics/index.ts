import { tellNative } from '../nativeModule';
import type { Analytics } from './types';

export type * from './types';

const tell = (work: (module: Analytics) => void) => tellNative('AnalyticsModule', work);

export const analytics: Analytics = {
  track: (event, attributes) => tell((module) => module.track(event, attributes)),
  startTimed: (event) => tell((module) => module.startTimed(event)),
  endTimed: (event, attributes) => tell((module) => module.endTimed(event, attributes)),
  identify: (userId, properties) => tell((module) => module.identify(userId, properties)),
};
