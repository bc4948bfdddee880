import { StyleSheet, Text, View } from 'react-native';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { SwitchPanel } from '#/components/switch/SwitchPanel';
import { radius, space, type Tone, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { type PanelProps, type ShownSlot, withChosenPlace } from './DevDetailPanel';
import { PanelCard } from './PanelCard';

const states: Record<string, [key: string, tone: Tone]> = {
  ON: ['switch.online', 'success'],
  CARD_WAIT: ['switch.slotWaitTips', 'warning'],
  CONFLICT: ['switch.slotconflictTips', 'danger'],
  NEVER_ONLINE: ['devDetail.unInsertSlot', 'neutral'],
};

/** `chosen`: the number of the port that is marked. */
type SlotProps = { board: ShownSlot; chosen?: number; onPress?: (port: ShownPort) => void };

/**
 * One board of a switch that has several: its slot, model and state, and a picture of its ports. An empty slot only
 * shows its state.
 */
function Slot({ board, chosen, onPress }: SlotProps) {
  const { slot, status, productClass, serialNumber, data } = board;
  const t = I18n.t;
  const [key, tone] = states[status] ?? ['switch.slotOffline', 'neutral'];
  const hasPorts = data.some(({ length }) => length);
  return (
    <View style={[styles.slot, !hasPorts && styles.empty]}>
      <View style={styles.head}>
        <View style={styles.number} role="img" aria-label={t('switch.slotIs', { slot })}>
          {/* The first slot holds the board that manages the others. */}
          <Text style={styles.digits}>{`${slot}` === '1' ? `M${slot}` : slot}</Text>
        </View>
        <View style={styles.names}>
          {hasPorts ? <Text style={type.label}>{productClass || t('switch.slotUnknown')}</Text> : null}
          {hasPorts && serialNumber ? <Text style={type.note}>{serialNumber}</Text> : null}
        </View>
        <StatusBadge text={t(key)} tone={tone} />
      </View>
      {hasPorts ? <SwitchPanel rows={withChosenPlace(data, chosen)} onPress={onPress} chooses={!!onPress} /> : null}
    </View>
  );
}

/** Pictures of all boards of a switch that has several, one under the other. */
export function DevDetailSlotPanel({ portList, onPortPress, chosen, ...head }: PanelProps) {
  return (
    <PanelCard {...head} rows={portList.flatMap(({ data }) => data)}>
      {portList.map((board) => (
        <Slot key={board.slot} board={board} chosen={chosen} onPress={onPortPress} />
      ))}
    </PanelCard>
  );
}

const styles = StyleSheet.create({
  slot: { gap: space.s, padding: space.s, borderRadius: radius.tile, backgroundColor: Colors.bg1 },
  empty: { backgroundColor: 'transparent', borderWidth: 1, borderStyle: 'dashed', borderColor: Colors.line1 },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  number: {
    minWidth: 28,
    height: 28,
    paddingHorizontal: space.xs,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.badge,
    backgroundColor: Colors.text2,
  },
  digits: { ...type.label, color: Colors.bg3 },
  names: { flex: 1 },
});
