import type { Analytics, Attributes } from './types';

export type * from './types';

const startTimes = new Map<string, number>();

/** Nothing is sent: the events appear only in the browser's console, as debug messages. */
const note = (event: string, attributes: Attributes) => console.debug('analytics', event, attributes);

export const analytics: Analytics = {
  track: note,
  startTimed: (event) => void startTimes.set(event, Date.now()),
  endTimed: (event, attributes) => {
    note(event, { ...attributes, duration: Date.now() - (startTimes.get(event) ?? Date.now()) });
    startTimes.delete(event);
  },
  identify: (userId, properties) => note('identify', { userId, ...properties }),
};
