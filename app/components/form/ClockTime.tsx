import { StyleSheet, Text } from 'react-native';
import { Phrase } from '../screen/Phrase';
import { type } from '../theme';

/** A time of day, or "next day 07:00" with the words in small letters. */
export const ClockTime = ({ time, isNextDay }: { time: string; isNextDay?: boolean }) =>
  isNextDay ? (
    <Text style={styles.day}>
      <Phrase text="accessControl.tomorrow" params={{ time }} marks={{ time: type.title }} />
    </Text>
  ) : (
    <Text style={type.title}>{time}</Text>
  );

const styles = StyleSheet.create({ day: { ...type.text, color: type.note.color, fontWeight: '400' } });
