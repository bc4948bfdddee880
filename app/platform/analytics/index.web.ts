import type { Analytics, Attributes } from './types';

export type * from './types';

const started = new Map<string, number>();

/** Nothing is sent: the events appear only in the browser's console, as debug messages. */
const note = (event: string, attributes: Attributes) => console.debug('analytics', event, attributes);

export const analytics: Analytics = {
  track: note,
  startTimed: (event) => void started.set(event, Date.now()),
  endTimed: (event, attributes) => {
    note(event, { ...attributes, duration: Date.now() - (started.get(event) ?? Date.now()) });
    started.delete(event);
  },
  identify: (userId, properties) => note('identify', { userId, ...properties }),
};
