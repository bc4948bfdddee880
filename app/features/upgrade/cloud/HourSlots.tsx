import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { UpgradeHourSlot } from './cloudUpgradeApi';

type Props = {
  title?: string;
  slots: UpgradeHourSlot[];
  chosen?: UpgradeHourSlot;
  onChoose: (slot: UpgradeHourSlot) => void;
};

/** Shows the hours of a day, of which the user chooses one. */
export const HourSlots = ({ title, slots, chosen, onChoose }: Props) =>
  slots.length ? (
    <View style={styles.day}>
      {title ? (
        <Text role="heading" style={type.label}>
          {title}
        </Text>
      ) : null}
      <View role="radiogroup" aria-label={title} style={styles.hours}>
        {slots.map((slot) => {
          const isChosen = slot.hour === chosen?.hour && slot.day === chosen.day;
          return (
            <Press
              key={slot.hour}
              role="radio"
              aria-checked={isChosen}
              onPress={() => onChoose(slot)}
              style={[styles.hour, isChosen && styles.chosen]}
            >
              <Text style={[type.text, isChosen && styles.chosenText]}>
                {`${slot.content} ${slot.luckWords ?? ''}`.trim()}
              </Text>
            </Press>
          );
        })}
      </View>
    </View>
  ) : null;

const styles = StyleSheet.create({
  day: { gap: space.s },
  hours: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  hour: {
    minWidth: 64,
    minHeight: size.touch,
    paddingHorizontal: space.m,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.tile,
    backgroundColor: Colors.bg1,
  },
  chosen: { backgroundColor: Colors.primary1 },
  chosenText: { color: Colors.primary5, fontWeight: '600' },
});
