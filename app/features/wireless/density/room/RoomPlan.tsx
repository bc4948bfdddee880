import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { PlaceIcon } from './PlaceIcon';
import type { CountedPoint } from './service';

const countTextsOf = ({ normalRateCnt, lowRateCnt }: CountedPoint) => [
  { tone: 'success' as const, text: labelled(I18n.t('common.normal'), normalRateCnt ?? '–') },
  { tone: 'danger' as const, text: labelled(I18n.t('HighDensityLumoOverview.slowly'), lowRateCnt ?? '–') },
];

/** On a narrower screen, four places stand in two rows, with their counts below them. */
const WIDE_PLAN_MIN_WIDTH = 360;

type PlaceProps = { place: CountedPoint; onPress: () => void; isSquare: boolean };

/**
 * Shows a numbered place on the plan of a room, with the normal and slow clients of its access point. A press opens it.
 * `isSquare`: the room has a place in each corner.
 */
const PlaceCell = ({ place, onPress, isSquare }: PlaceProps) => {
  const { locationId } = place;
  const isRight = isSquare && locationId % 2 === 0;
  const isLower = isSquare && locationId > 2;
  const hasRoom = useWindowDimensions().width >= WIDE_PLAN_MIN_WIDTH;
  return (
    <Press
      onPress={onPress}
      aria-label={[
        I18n.t('HighDensityLumo.place', { number: locationId }),
        ...countTextsOf(place).map(({ text }) => text),
      ].join(', ')}
      style={[
        styles.place,
        isSquare && hasRoom && [styles.beside, isRight && styles.right, isLower && styles.lower],
        isSquare && !hasRoom && isRight && styles.rightState,
        !isSquare && [styles.above, !hasRoom && styles.half],
      ]}
    >
      <PlaceIcon number={locationId} />
      <View style={[styles.state, isRight && styles.rightState, !isSquare && styles.centred]}>
        {countTextsOf(place).map(({ tone, text }) => (
          <View key={tone} style={styles.count}>
            <View style={[styles.dot, { backgroundColor: tones[tone].text }]} />
            <Text style={type.note}>{text}</Text>
          </View>
        ))}
        <Text style={styles.link}>{I18n.t('common.detail')}</Text>
      </View>
    </Press>
  );
};

type Props = { places: CountedPoint[]; isSquare: boolean; onOpen: (locationId: number) => void };

/**
 * Shows a room from above, with its access points. A square room has a place in each corner; otherwise the places stand
 * side by side.
 */
export const RoomPlan = ({ places, isSquare, onOpen }: Props) => {
  const renderPlace = (place: CountedPoint) => (
    <PlaceCell key={place.locationId} place={place} isSquare={isSquare} onPress={() => onOpen(place.locationId)} />
  );
  return (
    <View style={styles.room}>
      <View style={[styles.places, isSquare && styles.square]}>
        {isSquare
          ? [1, 2, 3, 4].map((number) => (
              <View key={number} style={styles.corner}>
                {places.filter(({ locationId }) => locationId === number).map(renderPlace)}
              </View>
            ))
          : places.map(renderPlace)}
      </View>
      <Text style={styles.label}>{I18n.t('HighDensityLumoOverview.room')}</Text>
    </View>
  );
};

const styles = StyleSheet.create({
  room: {
    minHeight: 212,
    padding: space.s,
    gap: space.s,
    borderWidth: 2,
    borderColor: Colors.line1,
    borderRadius: radius.card,
  },
  places: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  square: { alignItems: 'stretch' },
  corner: { width: '50%', minHeight: 84 },
  place: { padding: space.xs, gap: space.s, borderRadius: radius.tile },
  beside: { flex: 1, flexDirection: 'row', alignItems: 'flex-start' },
  above: { width: '25%', alignItems: 'center' },
  half: { width: '50%' },
  right: { flexDirection: 'row-reverse' },
  lower: { alignItems: 'flex-end' },
  state: { flexShrink: 1, gap: 2 },
  rightState: { alignItems: 'flex-end' },
  centred: { alignItems: 'center' },
  count: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  dot: { width: 8, height: 8, borderRadius: 4 },
  link: { ...type.note, color: Colors.primary5, fontWeight: '600' },
  label: { ...type.note, alignSelf: 'center', textDecorationLine: 'underline' },
});
