/*
 * Draws one button for each weekday and reports the whole new selection on a press. The selection
 * isn't kept here: `value` comes from the owner, who has to pass the days from `onChange` back
 * before a button looks chosen. Several days act as checkboxes, a single one as a radio group.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { type Weekday, weekdayEn, weekdayNameMap } from '#/core/helpers/weekday';
import { Press } from '../kit/Press';
import { useControlName, useIsFixed } from '../screen/fieldContext';
import { outlineColor, radius, size, space, type, unusable } from '../theme';

type Props = {
  value: readonly Weekday[];
  /** Gets the days in order, from Monday on. */
  onChange: (days: Weekday[]) => void;
  /** Exactly one day can be chosen. */
  single?: boolean;
  disabled?: boolean;
};

/**
 * Relies on `weekdayEn` starting with Sunday: the first entry is split off here and put at the end
 * of `week`.
 */
const [sunday, ...daysFromMonday] = weekdayEn;
const week: Weekday[] = [...daysFromMonday, sunday];

const NARROW_WINDOW_WIDTH = 360;

/** The days of the week side by side. The user chooses several of them, or with `single` one. */
export function WeekdayPicker({ value, onChange, single, disabled }: Props) {
  const { width } = useWindowDimensions();
  const isFixed = useIsFixed(disabled);
  const press = (day: Weekday) => {
    // A press on the day already chosen reports it again, so a press never leaves `single` without
    // a day.
    if (single) return onChange([day]);
    const days = value.includes(day) ? value.filter((otherDay) => otherDay !== day) : [...value, day];
    // Filtering `week` puts the days in order, whatever the order of `value`. With Wednesday and
    // Friday chosen, a press on Monday gives Wednesday, Friday, Monday, and this line makes it
    // Monday, Wednesday, Friday. A press on the last chosen day reports an empty list.
    onChange(week.filter((weekday) => days.includes(weekday)));
  };
  return (
    <View role={single ? 'radiogroup' : 'group'} aria-label={useControlName()} style={styles.week}>
      {week.map((day) => {
        const isChosen = value.includes(day);
        return (
          <Press
            key={day}
            role={single ? 'radio' : 'checkbox'}
            aria-checked={isChosen}
            disabled={isFixed}
            onPress={() => press(day)}
            style={[styles.day, isChosen && styles.chosen, isFixed && unusable]}
          >
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit
              style={[width < NARROW_WINDOW_WIDTH ? type.note : type.text, styles.name, isChosen && styles.chosenName]}
            >
              {weekdayNameMap[day]}
            </Text>
          </Press>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  week: { flexDirection: 'row', gap: space.xs, maxWidth: 480 },
  day: {
    flex: 1,
    minHeight: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: outlineColor,
    borderRadius: radius.input,
  },
  chosen: { borderColor: Colors.primary5, backgroundColor: Colors.primary5 },
  name: { color: Colors.text1 },
  chosenName: { color: Colors.bg3, fontWeight: '600' },
});
