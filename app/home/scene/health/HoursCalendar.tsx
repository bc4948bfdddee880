import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { hairline, tones, type } from '#/components/theme';
import { weekdayNameMap } from '#/core/helpers/weekday';
import type { HoursProps } from './HoursList';
import { week } from './schedule';

const MINUTE_HEIGHT = 0.5;
const markedHours = [0, 3, 6, 9, 12, 15, 18, 21, 24];
const MIN_WINDOW_WIDTH_FOR_TIMES = 360;
const MIN_BAR_HEIGHT_FOR_TIMES = 40;

/** Returns how far below midnight a time such as "08:30" is drawn. */
const offsetOf = (time: string) => {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return (hours * 60 + minutes) * MINUTE_HEIGHT;
};

/** Shows the hours of a week as bars, in a column for each day. A tap on a bar calls `onPress`. */
export function HoursCalendar({ zone, time, onPress }: HoursProps) {
  const hasRoomForTimes = useWindowDimensions().width >= MIN_WINDOW_WIDTH_FOR_TIMES;
  return (
    <Card more={clockNote('project', zone)}>
      <View style={styles.row}>
        <View style={styles.hours} />
        {week.map((day) => (
          <Text key={day} numberOfLines={1} style={styles.day}>
            {weekdayNameMap[day]}
          </Text>
        ))}
      </View>
      <View style={styles.week}>
        {markedHours.map((hour) => (
          <View key={hour} style={[styles.line, { top: hour * 60 * MINUTE_HEIGHT }]}>
            <Text style={styles.hour}>{hour}</Text>
          </View>
        ))}
        <View style={styles.hours} />
        {week.map((day) => (
          <View key={day} style={styles.column}>
            {time[day]?.map((period, index) => {
              const [start, end] = period;
              const height = offsetOf(end) - offsetOf(start);
              return (
                <Press
                  key={start}
                  aria-label={`${weekdayNameMap[day]} ${start} – ${end}`}
                  onPress={() => onPress(day, period, index)}
                  style={[styles.bar, { top: offsetOf(start), height }]}
                >
                  {hasRoomForTimes && height > MIN_BAR_HEIGHT_FOR_TIMES ? (
                    <>
                      <Text style={styles.time}>{start}</Text>
                      <Text style={styles.time}>{end}</Text>
                    </>
                  ) : null}
                </Press>
              );
            })}
          </View>
        ))}
      </View>
    </Card>
  );
}

const HOURS_WIDTH = 22;

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  hours: { width: HOURS_WIDTH },
  day: { ...type.note, flex: 1, textAlign: 'center', fontWeight: '600' },
  week: { flexDirection: 'row', height: 24 * 60 * MINUTE_HEIGHT, marginBottom: 8 },
  line: { ...hairline, position: 'absolute', left: HOURS_WIDTH, right: 0 },
  hour: { ...type.note, position: 'absolute', top: -8, left: -HOURS_WIDTH },
  column: { flex: 1, marginHorizontal: 1 },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    justifyContent: 'space-between',
    paddingVertical: 4,
    borderRadius: 6,
    backgroundColor: tones.primary.ground,
    borderLeftWidth: 3,
    borderColor: tones.primary.text,
  },
  time: { ...type.note, color: tones.primary.text, textAlign: 'center' },
});
