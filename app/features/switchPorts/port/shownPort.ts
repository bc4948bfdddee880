import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { flatten, formateSwitchPortInfo, type ShownPort } from '#/model/switch/panelRows';
import type { SwitchPort } from '#/services/switch/SwitchPort';

/** The switch that a port's screens use. */
export type SwitchInUse = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq' | 'productType'>;

/** Returns a port with all fields that are shown, whether or not it comes from a panel. */
export const toShownPort = (port: SwitchPort, { item, fromNimbo, isLoq }: SwitchInUse): ShownPort => {
  const { portArr } = formateSwitchPortInfo([[port]], { device: item, fromNimbo, isLoq });
  return (flatten(portArr)[0] ?? port) as ShownPort;
};

export const isFibre = ({ iconName }: ShownPort) => iconName.startsWith('g_');

/** Returns the port's group, or undefined if it has none. */
export const groupOf = ({ aggregate_port: group }: SwitchPort) => (Number(group) > 0 ? group : undefined);

/**
 * Reports the use of a port's settings. `motion`: what the user did. `managedEvent`: the event for managed switches, if
 * they have their own.
 */
export const trackPort = (
  { network, item, fromNimbo, isLoq, productType }: SwitchInUse,
  motion: string,
  managedEvent = eventRecords.evSetLoq,
) =>
  trackEvent(
    isLoq ? eventRecords.evSetLoq : managedEvent,
    { motion },
    { network, item, fromNimbo, isLoq, productType },
  );
