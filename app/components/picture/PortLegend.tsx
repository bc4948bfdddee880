import { StyleSheet, Text, View } from 'react-native';
import { type } from '../theme';
import type { PortState } from './drawing';
import { portColors } from './PortFace';

type Props = { entries: { state: PortState; text: string }[] };

/** What the colours of a panel mean. */
export const PortLegend = ({ entries }: Props) => (
  <View style={styles.legend}>
    {entries.map(({ state, text }) => (
      <View key={state} style={styles.entry}>
        <View style={[styles.dot, { backgroundColor: portColors[state] }]} />
        <Text style={type.note}>{text}</Text>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 6 },
  dot: { width: 8, height: 8, borderRadius: 2 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 5 },
});
