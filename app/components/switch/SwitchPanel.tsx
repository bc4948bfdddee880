import { StyleSheet, Text } from 'react-native';
import { type PanelCell, PortPanel } from '#/components/device/PortPanel';
import { tones } from '#/components/theme';
import { speedText } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import type { ShownPort, ShownSocket } from '#/model/switch/panelRows';
import { isMediumInUse } from '#/model/switch/portState';
import { isPort, type PanelSocket } from '#/services/switch/SwitchPort';
import { linkedSignOf, portMarksOf, portStateOf } from './portSigns';

/**
 * Returns how a port of a switch is drawn, and what a screen reader says of it. `canChoose`: the user can choose ports.
 * `showsVlan`: the port's VLAN stands above it.
 */
const cellOf = (port: ShownPort, canChoose: boolean, showsVlan: boolean): NonNullable<PanelCell> => {
  const { iconName, showName, LinkName, aggregate_port, speed } = port;
  const state = portStateOf(port);
  const marks = portMarksOf(port);
  const linked = linkedSignOf(port);
  const group = Number(aggregate_port) > 0 ? `${aggregate_port}` : '';
  const vlan = showsVlan && port.vlan ? `${port.vlan}` : '';
  const words = [
    LinkName,
    (state === 'fast' || state === 'slow') && speedText(speed),
    ...marks.map(({ text }) => I18n.t(text)),
    linked?.text,
    group && I18n.t('switch.inGroup', { group }),
    vlan && `VLAN ${vlan}`,
  ];
  return {
    name: showName,
    state,
    fibre: iconName.startsWith('g_'),
    group,
    // There is room for the group or the most important mark.
    marks: group ? [] : marks.slice(0, 1).map(({ mark }) => mark),
    linked: linked?.mark,
    label: words.filter(Boolean).join(', '),
    ...(vlan && { above: <Text style={styles.vlan}>{vlan}</Text> }),
    ...(canChoose && { chosen: port.isCheck }),
  };
};

type Props = {
  rows: ShownSocket[][];
  /** Without it, ports can't be pressed. */
  onPress?: (port: ShownPort) => void;
  /** Ports are chosen, not opened. */
  chooses?: boolean;
  /** Each port shows the VLAN that it is in. */
  vlans?: boolean;
};

/** One board's front panel. */
export function SwitchPanel({ rows, onPress, chooses = false, vlans = false }: Props) {
  const ports = rows.flat().filter((socket): socket is ShownPort => isPort(socket as PanelSocket));
  const press = (name: string) => {
    const sockets = ports.filter(({ showName }) => showName === name);
    // Two sockets can share a number: the one in use stands for the port.
    const port = sockets.find(isMediumInUse) ?? sockets[0];
    if (port) onPress?.(port);
  };
  const cells = rows.map((row) =>
    row.map(
      (socket): PanelCell => (isPort(socket as PanelSocket) ? cellOf(socket as ShownPort, chooses, vlans) : null),
    ),
  );
  return <PortPanel rows={cells} onPress={onPress && press} />;
}

const styles = StyleSheet.create({
  vlan: {
    fontSize: 10,
    fontWeight: '400',
    lineHeight: 14,
    paddingHorizontal: 4,
    borderRadius: 7,
    color: tones.primary.text,
    backgroundColor: tones.primary.ground,
  },
});
