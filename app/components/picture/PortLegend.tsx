import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { type } from '../theme';
import type { PortState } from './drawing';
import { portColors } from './PortFace';

type Props = { entries: { state?: PortState; mark?: IconName; text: string }[] };

/** What the colours and marks of a panel mean. */
export const PortLegend = ({ entries }: Props) => (
  <View style={styles.legend}>
    {entries.map(({ state, mark, text }) => (
      <View key={text} style={styles.entry}>
        {state ? <View style={[styles.dot, { backgroundColor: portColors[state] }]} /> : null}
        {mark ? <Iconfont name={mark} size={12} color={Colors.text1} /> : null}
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
