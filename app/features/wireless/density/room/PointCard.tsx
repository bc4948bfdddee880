import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { size, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { PlaceIcon } from './PlaceIcon';
import type { PlannedPoint, Room } from './service';

/** Where in the room the access point stands. */
const PlaceMap = ({ room: { places, isSquare }, shownId }: { room: Room; shownId: number }) => {
  const usedIds = places.map(({ locationId }) => locationId);
  return (
    <View aria-hidden style={[styles.map, isSquare && styles.square]}>
      {(isSquare ? [1, 2, 3, 4] : usedIds).map((id) => (
        <View key={id} style={styles.slot}>
          {id === shownId ? <PlaceIcon number={id} small /> : null}
          {id !== shownId && usedIds.includes(id) ? <View style={styles.dot} /> : null}
        </View>
      ))}
    </View>
  );
};

type CountProps = { value?: number; label: string; isBad?: boolean };

const Count = ({ value, label, isBad }: CountProps) => (
  <View style={styles.count}>
    <Text style={[type.title, isBad && !!value && { color: tones.danger.text }]}>{value ?? '–'}</Text>
    <Text style={type.note}>{label}</Text>
  </View>
);

type Props = {
  room: Room;
  /** The number of the place. */
  shownId: number;
  place?: PlannedPoint;
  /** Unknown until the clients are read. */
  clientCount?: number;
  slowCount?: number;
  /** Absent for users who may only read. */
  onRename?: () => void;
};

/**
 * Shows the access point at a place of the room: its name, where it stands, and how many normal and slow clients it
 * has.
 */
export const PointCard = ({ room, shownId, place, clientCount, slowCount, onRename }: Props) => (
  <Card>
    <View style={styles.head}>
      <View style={styles.words}>
        <View style={styles.name}>
          <Text role="heading" style={[type.title, styles.shrinks]}>
            {place?.devName || '--'}
          </Text>
          {place && onRename ? (
            <Press aria-label={I18n.t('netInfo.updateDevName')} onPress={onRename} style={styles.edit}>
              <Iconfont name="bianji" size={18} color={Colors.primary5} />
            </Press>
          ) : null}
        </View>
        <Text style={type.note}>{labelled('SN', place?.sn || '--')}</Text>
      </View>
      <PlaceMap room={room} shownId={shownId} />
    </View>
    <View style={styles.counts}>
      <Count value={clientCount} label={I18n.t('common.sta')} />
      <Count
        value={clientCount === undefined || slowCount === undefined ? undefined : clientCount - slowCount}
        label={I18n.t('common.normal')}
      />
      <Count value={slowCount} label={I18n.t('HighDensityLumoOverview.slowly')} isBad />
    </View>
  </Card>
);

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, minWidth: 0 },
  name: { flexDirection: 'row', alignItems: 'center' },
  shrinks: { flexShrink: 1 },
  edit: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
  map: {
    flexDirection: 'row',
    padding: space.xs,
    borderWidth: 1,
    borderColor: Colors.line1,
    borderRadius: 8,
  },
  square: { width: 86, flexWrap: 'wrap' },
  slot: { width: 38, height: 30, alignItems: 'center', justifyContent: 'center' },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Colors.text3 },
  counts: { flexDirection: 'row' },
  count: { flex: 1, alignItems: 'center' },
});
