import { StyleSheet, Text, View } from 'react-native';
import { type PanelCell, PortPanel } from '#/components/device/PortPanel';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { portMarkOf, type ScenePort } from '#/model/scene/config/SceneSwitch';
import { isPort } from '#/services/switch/SwitchPort';
import { portLines } from './PortCard';
import type { SwitchRecord } from './portChoice';

type Slot = NonNullable<SwitchRecord['loqPortsList']>[number] & { productClass?: string };

/**
 * Returns how a switch's port is drawn: free, chosen, taken by another network, or closed because it leads to a managed
 * device. The port's mark tells which network has it. `itemKeyId`: the wired network whose ports the user chooses.
 * `row`: its row on the panel, from 0.
 */
const cellFor = (port: ScenePort, itemKeyId: number, row: number): PanelCell => {
  const { portSelectStatus: mark = 0, hasLinkTolvarDev, uplink, order, media_type, mediumType } = port;
  const cell: PanelCell = {
    name: `${order}`,
    state: 'free',
    fibre: media_type === 2 || mediumType === 'Fiber',
    upsideDown: row % 2 === 1,
    chosen: false,
  };
  if (hasLinkTolvarDev || uplink) {
    const label = I18n.t('renderPortSelector.onlineTolvarDevice');
    return { ...cell, disabled: true, faint: true, line: portLines.managed, label };
  }
  if (mark === portMarkOf({ keyId: itemKeyId })) return { ...cell, chosen: true };
  // 1 only says that a port is in another VLAN than the default one.
  const isTaken = mark > 1;
  if (!isTaken) return cell;
  return { ...cell, faint: true, line: portLines.taken, label: I18n.t('renderPortSelector.onlineOtherBusiness') };
};

type Props = { slots: Slot[]; itemKeyId: number; onPress: (port: ScenePort) => void };

/**
 * Draws a switch's front panel, on which the user chooses ports. The boards of a modular switch are shown below each
 * other.
 */
export const SwitchPorts = ({ slots, itemKeyId, onPress }: Props) =>
  slots.map(({ slot, productClass, data = [] }) => {
    const ports: ScenePort[] = data.flat().filter(isPort);
    return (
      <View key={slot} style={productClass ? styles.board : undefined}>
        {productClass ? (
          <Text style={type.note}>{I18n.t('renderPortSelector.slotTitle', { slot, productClass })}</Text>
        ) : null}
        <PortPanel
          rows={data.map((row, rowIndex) =>
            row.map((socket) => (isPort(socket) ? cellFor(socket, itemKeyId, rowIndex) : null)),
          )}
          onPress={(name) => {
            const port = ports.find(({ order }) => `${order}` === name);
            if (port) onPress(port);
          }}
        />
      </View>
    );
  });

const styles = StyleSheet.create({
  board: { gap: space.xs, padding: space.s, borderWidth: 1, borderColor: Colors.line2, borderRadius: radius.input },
});
