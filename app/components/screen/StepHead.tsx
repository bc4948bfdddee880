import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { stepProgress } from '../header/stepProgress';
import { space, type } from '../theme';

type Props = { steps: string[]; step: number };

/** Where a wizard stands, under its header. */
export const StepHead = ({ steps, step }: Props) => (
  <View {...stepProgress(steps, step)} style={styles.row}>
    {steps.map((name, at) => (
      <View key={name} style={styles.step}>
        <View style={[styles.bar, at <= step && styles.done]} />
        <Text numberOfLines={2} style={[type.note, at === step && styles.now]}>
          {name}
        </Text>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 6, paddingBottom: space.m },
  step: { flex: 1, gap: space.s },
  bar: { height: 4, borderRadius: 2, backgroundColor: Colors.line2 },
  done: { backgroundColor: Colors.primary5 },
  now: { color: Colors.primary5, fontWeight: '600' },
});
