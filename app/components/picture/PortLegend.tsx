/*
 * Lays out the entries of a legend in a row that wraps, each with its sign before its text. A port
 * is drawn by the same `PortFace` as in `Port`, and faded by the same 0.5, so the legend looks
 * like what it explains.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { type } from '../theme';
import type { PortState } from './drawing';
import { PortFace } from './PortFace';

/**
 * Port, icon and line are each drawn only if given, in this order. `chosen` and `faint` change the
 * port, so they do nothing without `state`. `text` is also the React key, so no two entries may
 * share it.
 */
type Entry = { state?: PortState; chosen?: boolean; faint?: boolean; mark?: IconName; line?: string; text: string };

type Props = { entries: Entry[] };

/** Explains below a switch's ports what their drawings, signs and coloured lines mean. */
export const PortLegend = ({ entries }: Props) => (
  <View style={styles.legend}>
    {entries.map(({ state, chosen, faint, mark, line, text }) => (
      <View key={text} style={styles.entry}>
        {state ? (
          <Svg width={18} height={18} viewBox="0 0 24 24" aria-hidden opacity={faint ? 0.5 : 1}>
            <PortFace state={state} chosen={chosen} />
          </Svg>
        ) : null}
        {mark ? <Iconfont name={mark} size={12} color={Colors.text1} /> : null}
        {line ? <View style={[styles.line, { backgroundColor: line }]} /> : null}
        <Text style={type.note}>{text}</Text>
      </View>
    ))}
  </View>
);

/**
 * The line is as wide as the port drawing, 18, so the texts after either of them start at the same
 * distance.
 */
const styles = StyleSheet.create({
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 6 },
  line: { width: 18, height: 3 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 5 },
});
