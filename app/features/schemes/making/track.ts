import type { EventRecord } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { schemeEdition } from './schemeEdition';

/** Counts a user's action, if this edition counts them. */
export const track = <A>(event: EventRecord<A>, arg?: NoInfer<A>) => {
  if (schemeEdition().isTracked) trackEvent(event, arg);
};
