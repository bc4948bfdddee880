/*
 * Words for the user what stands against joining a port, or what parting a group may cause. The
 * tests run in order and the first that applies gives the text, so reasons that lie in the port
 * itself come before those that depend on the ports chosen so far.
 */
import { latestOf, linkedOf, ordersOf } from '#/components/switch/panel';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { I18n } from '#/core/text/I18n';
import { getPortType, type ShownPort } from '#/model/switch/panelRows';
import { groupOf } from '#/model/switch/portGroup';
import { isSetMediaType } from '#/model/switch/portRules';

const MAX_MEMBERS = 8;

/** Returns why a port can't be joined with the chosen ones, or ''. `memberNum`: the most that the model joins. */
export const refusalToJoin = (port: ShownPort, chosenPorts: readonly ShownPort[], memberNum = 0): string => {
  const t = I18n.t;
  const media = isSetMediaType(port, t('switch.switchPortEnableAgTips'));
  if (!media.success) return media.msg;
  if (port.uplink) return t('switch.aggrNotUplink');
  const group = groupOf(port);
  if (group > 0) return t('switch.aggrIDExist', { aggregate_portEn: group });
  const [firstPort] = chosenPorts;
  // Comparing with the first port is enough as long as each chosen port has passed this test.
  if (firstPort && firstPort.portType !== port.portType) return t('switch.optCannotElec');
  const [firstType, type] = [getPortType(firstPort?.portName), getPortType(port.portName)];
  if (firstPort && firstType !== type)
    return t('switch.cannotConfigTip', { portTypeNameEn: firstType, portTypeNameItemEn: type });
  // With `memberNum` 4, a fifth port is refused here. With 0 this test is skipped, and with 12 the
  // limit of 8 below still applies.
  if (memberNum > 0 && chosenPorts.length >= memberNum) return t('switch.aggregationPortNumberMax', { num: memberNum });
  return chosenPorts.length >= MAX_MEMBERS ? t('switch.portLimit') : '';
};

/** Returns what may happen if a group is deleted, and its ports work by themselves again. */
export const riskOfParting = (members: ShownPort[], opened: Pick<SwitchScreenParams, 'portList'>): string => {
  const t = I18n.t;
  // A member in use as uplink outweighs the other warnings, so linked ports are counted only
  // without one.
  if (latestOf(members, opened).some(({ uplink }) => uplink)) return t('switch.swConnBoktaTip1');
  const linkedPorts = linkedOf(members, opened);
  return linkedPorts.length
    ? t('switch.hasConnYi', { count: linkedPorts.length, portstrEn: ordersOf(linkedPorts) })
    : t('switch.aggrDelText');
};
