import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { flatten, formateSwitchPortInfo, type ShownPort } from '#/model/switch/panelRows';
import type { SwitchPort } from '#/services/switch/SwitchPort';

/** The switch that a port's screens speak to. */
export type SwitchInUse = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq' | 'productType'>;

/** A port with all that is shown of it, whether or not it comes from a panel. */
export const toShownPort = (port: SwitchPort, { item, fromNimbo, isLoq }: SwitchInUse): ShownPort => {
  const { portArr } = formateSwitchPortInfo([[port]], { device: item, fromNimbo, isLoq });
  return (flatten(portArr)[0] ?? port) as ShownPort;
};

export const isFibre = ({ iconName }: ShownPort) => iconName.startsWith('g_');

/** The group of joined ports that it belongs to; nothing for a port on its own. */
export const groupOf = ({ aggregate_port: group }: SwitchPort) => (Number(group) > 0 ? group : undefined);

/** `managed`: what managed switches have of their own for it. */
export const trackPort = (
  { network, item, fromNimbo, isLoq, productType }: SwitchInUse,
  motion: string,
  managed = eventRecords.evSetLoq,
) => trackEvent(isLoq ? eventRecords.evSetLoq : managed, { motion }, { network, item, fromNimbo, isLoq, productType });
