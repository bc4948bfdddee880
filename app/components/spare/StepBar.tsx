import { StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { usePageWidth } from '../pageWidth';

/** A row of bars, one for each flag. */
export function StepBar({ active }: { active: boolean[] }) {
  const width = (usePageWidth() - 6) / 4;
  return (
    <View style={styles.row}>
      {active.map((isActive, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place
        <View key={index} style={[styles.bar, { width }, isActive && styles.active]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between' },
  bar: { height: 3.7, backgroundColor: 'rgb(217,222,231)' },
  active: { backgroundColor: Colors.primary5 },
});
