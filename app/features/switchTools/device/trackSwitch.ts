import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';

/** Reports the use of a switch's tool. `motion`: what the user did there. */
export const trackSwitch = (
  { network, fromNimbo, item, isLoq, isFep, productType }: SwitchScreenParams,
  motion?: string,
  event = eventRecords.evSetLoq,
) => trackEvent(event, { ...(motion && { motion }) }, { network, fromNimbo, item, isLoq, isFep, productType });
