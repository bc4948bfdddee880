import { lostWifis } from '#/components/switch/lostWifis';
import { latestOf, linkedOf, ordersOf } from '#/components/switch/panel';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { formOf } from '#/model/switch/portForm';
import { groupOf } from '#/model/switch/portGroup';
import { isCanSetPortTogether, isSetMediaType } from '#/model/switch/portRules';
import type { VlanForm } from '#/model/switch/portVlans';
import { numExTora, vlansIn } from '#/services/switch/vlanText';

/** Returns why a port can't be set together with the chosen ones, or ''. */
export const refusalToChoose = (port: ShownPort, chosenPorts: ShownPort[]): string => {
  const media = isSetMediaType(port);
  if (!media.success) return media.msg;
  const together = isCanSetPortTogether(chosenPorts, port);
  return together.isCanSet ? '' : together.notCanMsg;
};

/** Returns the chosen ports after the user has pressed one. All ports of a group are chosen together, or none. */
export const chosenAfterPress = (
  pressedPort: ShownPort,
  chosenPorts: ShownPort[],
  allPorts: ShownPort[],
): ShownPort[] => {
  const group = groupOf(pressedPort);
  const pressedPorts = group > 0 ? allPorts.filter((port) => groupOf(port) === group) : [pressedPort];
  const isPressed = ({ port }: ShownPort) => pressedPorts.some((otherPort) => otherPort.port === port);
  const otherPorts = chosenPorts.filter((port) => !isPressed(port));
  const wasChosen = otherPorts.length < chosenPorts.length;
  return wasChosen ? otherPorts : [...otherPorts, ...pressedPorts];
};

/** Returns the ports that can be chosen at once with this one, because they have the same VLAN and no group. */
export const portsOfSameVlan = (firstPort: ShownPort, allPorts: ShownPort[]): ShownPort[] =>
  allPorts.filter(
    (port) => `${port.vlan}` === `${firstPort.vlan}` && groupOf(port) < 1 && isSetMediaType(port).success,
  );

/** Whether all ports let the same VLANs through. */
export const haveSameVlans = (ports: ShownPort[]): boolean =>
  new Set(ports.map(({ vlanList }) => numExTora(vlansIn(vlanList)))).size <= 1;

/** Returns what may happen if these ports get other VLANs, or '' if no device is connected to them. */
export const riskOfOtherVlans = (
  ports: ShownPort[],
  wantedForm: VlanForm,
  opened: Pick<SwitchScreenParams, 'network' | 'portList'>,
): string => {
  const hasUplink = latestOf(ports, opened).some(({ uplink }) => uplink);
  const linkedPorts = linkedOf(ports, opened);
  if (!hasUplink && !linkedPorts.length) return '';
  const risk = hasUplink
    ? I18n.t('switch.swConnBoktaTip1')
    : I18n.t('switch.vlanAttention', { count: linkedPorts.length, ports: ordersOf(linkedPorts) });
  return [risk, lostWifis(opened, ports.map(formOf), wantedForm)].filter(Boolean).join('\n');
};
