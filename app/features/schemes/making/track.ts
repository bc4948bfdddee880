import type { EventRecord } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { schemeEdition } from './schemeEdition';

/** Counts what the user does, where this edition counts it. */
export const track = <A>(event: EventRecord<A>, arg?: NoInfer<A>) => {
  if (schemeEdition().isTracked) trackEvent(event, arg);
};
