/*
 * Turns a device's ports into drawn cells that tell which ports are in the VLAN and which of those
 * are connected. The fronts for switches and for gateways both pass the ports they draw through
 * `cellOf`, which looks them up in `members`, and each adds what its own kind of device needs,
 * such as boards or LAN names. The legend repeats the three looks that `cellOf` can give, so the
 * two must change together.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type PanelCell, PortPanel } from '#/components/device/PortPanel';
import { PortLegend } from '#/components/picture/PortLegend';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { lanNumbers } from '#/model/scene/config/lanNumbers';
import type { SceneSwitch } from '#/model/scene/config/SceneSwitch';
import type { GatewayPort } from '#/services/cloud/sceneProbe';
import { isPort } from '#/services/switch/SwitchPort';
import type { MapDevice } from './businessMap';

/**
 * May be undefined. `cellOf` then takes it as an empty list, and every port is pale.
 */
type Members = MapDevice['portList'];

const words = (key: string) => I18n.t(`SmartSceneBusinessTopo.${key}`);

/** Returns how a port is drawn. Ports outside the VLAN are pale, whatever is connected. */
const cellOf = (name: string, port: number, members: Members = []): NonNullable<PanelCell> => {
  // `Number` lets a `row.port` of '3' match port 3. If several rows match, the first decides.
  const member = members.find((row) => Number(row.port) === port);
  if (!member) return { name, state: 'free', faint: true, label: words('unBelong') };
  // Any status other than exactly 'Up' counts as disconnected, including a missing one.
  const isUp = member.status === 'Up';
  return { name, state: isUp ? 'fast' : 'free', faint: false, label: words(isUp ? 'connect' : 'disConnect') };
};

const Legend = () => (
  <PortLegend
    entries={[
      { state: 'fast', text: words('connect') },
      { state: 'free', text: words('disConnect') },
      { state: 'free', faint: true, text: words('unBelong') },
    ]}
  />
);

/**
 * A slot with a `productClass` is drawn as a board, with a frame and a title; one without it is
 * drawn as a bare panel.
 */
export type Slots = (NonNullable<SceneSwitch['loqPortsList']>[number] & { productClass?: string })[];

/**
 * Draws a switch's front panel. `members`: the ports in the VLAN; the others are pale. The boards of a modular switch
 * are shown below each other.
 */
export const SwitchFront = ({ slots, members }: { slots: Slots; members: Members }) => (
  <View style={styles.front}>
    {slots.map(({ slot, productClass, data = [] }) => (
      <View key={slot} style={productClass ? styles.board : undefined}>
        {productClass ? (
          <Text style={type.note}>{I18n.t('renderPortSelector.slotTitle', { slot, productClass })}</Text>
        ) : null}
        <PortPanel
          rows={data.map((row, rowIndex) =>
            row.filter(isPort).map(({ port, order, media_type, mediumType }) => ({
              ...cellOf(port >= 0 ? `${order}` : '', port, members),
              fibre: media_type === 2 || mediumType === 'Fiber',
              upsideDown: rowIndex % 2 === 1,
            })),
          )}
        />
      </View>
    ))}
    <Legend />
  </View>
);

type GatewayProps = { ports: GatewayPort[]; productClass?: string; members: Members };

/** A gateway's LAN ports. */
export function GatewayFront({ ports, productClass = '', members }: GatewayProps) {
  // Upper and lower case don't matter, so 'lan' counts too.
  const lanPorts = ports.filter((port) => port.type.toUpperCase() === 'LAN');
  // Must be made from the same filtered list as the cells, because `numbers[index]` pairs the two
  // by position.
  const numbers = lanNumbers(lanPorts);
  const cells = lanPorts.map(({ port, alias }, index) => {
    const name = `LAN${numbers[index]}`;
    // With 'VU' in the product class, the numbered name is used even if the port has an alias.
    // Otherwise the alias comes first, and an empty one gives way to the number, as in 'LAN2'.
    return cellOf(productClass.includes('VU') ? name : alias || name, Number(port), members);
  });
  return (
    <View style={styles.front}>
      <PortPanel rows={[cells]} />
      <Legend />
    </View>
  );
}

const styles = StyleSheet.create({
  front: { gap: space.m },
  board: { gap: space.xs, padding: space.s, borderWidth: 1, borderColor: Colors.line2, borderRadius: radius.input },
});
