import { StyleSheet, Text } from 'react-native';
import { type PanelCell, PortPanel } from '#/components/device/PortPanel';
import type { IconName } from '#/components/icon/Iconfont';
import type { PortState } from '#/components/picture/drawing';
import { tones } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { PortMark, ShownPlace, ShownPort } from '#/model/switch/panelRows';
import { deviceLinkType } from '#/model/switch/portLinkType';
import { isPort, type PanelPlace } from '#/services/switch/SwitchPort';

const states: Record<string, PortState> = {
  '10M100M': 'slow',
  '1G10G20G': 'fast',
  duankai: 'free',
  yichang: 'fault',
  guanbiwk: 'off',
};

const marks: [PortMark, IconName][] = [
  ['arrowtop', 'shanglian'],
  ['prohibit', 'huanlu1'],
  ['normal', 'gongdian'],
  ['abnormal', 'bugongdian'],
];

/** On a port with two media only the one in use says what it does. */
const isShownMedium = ({ media_flag, media_type, media_type_real }: ShownPort) =>
  media_flag !== 1 || media_type === media_type_real;

const toCell = (port: ShownPort, chooses: boolean, vlans: boolean): NonNullable<PanelCell> => {
  const { iconName, portStatus, showName, LinkName, aggregate_port, deviceType, needToCheck, status } = port;
  const mark = isShownMedium(port) ? marks.find(([name]) => portStatus.includes(name))?.[1] : undefined;
  const kind = needToCheck && status !== 'Down' ? 'needToCheck' : deviceType;
  const linked = !port.uplink && kind && kind !== 'weizhi' ? deviceLinkType(kind) : undefined;
  const group = Number(aggregate_port) > 0 ? I18n.t('switch.inGroup', { group: aggregate_port }) : '';
  const vlan = vlans && port.vlan ? `${port.vlan}` : '';
  return {
    name: showName,
    state: states[iconName.replace('g_', '')] ?? 'free',
    fibre: iconName.startsWith('g_'),
    marks: [...(mark ? [mark] : []), ...(linked ? [linked.deviceIconName] : [])],
    label: [LinkName, linked?.deviceName, group, vlan && `VLAN ${vlan}`].filter(Boolean).join(', '),
    ...(vlan && { above: <Text style={styles.vlan}>{vlan}</Text> }),
    ...(chooses && { chosen: port.isCheck }),
  };
};

type Props = {
  rows: ShownPlace[][];
  /** Without it the panel is only looked at. */
  onPress?: (port: ShownPort) => void;
  /** Ports are chosen, not opened. */
  chooses?: boolean;
  /** Each port shows the VLAN that it is in. */
  vlans?: boolean;
};

/** One board's front panel. */
export function SwitchPanel({ rows, onPress, chooses = false, vlans = false }: Props) {
  const ports = rows.flat().filter((place): place is ShownPort => isPort(place as PanelPlace));
  const press = (name: string) => {
    const port = ports.find(({ showName }) => showName === name);
    if (port) onPress?.(port);
  };
  const cells = rows.map((row) =>
    row.map((place): PanelCell => (isPort(place as PanelPlace) ? toCell(place as ShownPort, chooses, vlans) : null)),
  );
  return <PortPanel rows={cells} onPress={onPress && press} />;
}

const styles = StyleSheet.create({
  vlan: {
    fontSize: 10,
    lineHeight: 14,
    paddingHorizontal: 4,
    borderRadius: 7,
    color: tones.primary.text,
    backgroundColor: tones.primary.ground,
  },
});
