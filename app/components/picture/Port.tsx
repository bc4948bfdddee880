import { StyleSheet, Text, View } from 'react-native';
import Svg from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { memoControl } from '../kit/memoControl';
import { Press } from '../kit/Press';
import type { PortState } from './drawing';
import { PortFace } from './PortFace';

export type PortProps = {
  state: PortState;
  fibre?: boolean;
  /** Its number or name, below it. */
  name: string;
  nameAbove?: boolean;
  /** Icons for what it also does, in its lower corners. */
  marks?: IconName[];
  /** The icon of the connected device, in its upper corner. */
  linked?: IconName;
  /** The number of its group of joined ports, in a lower corner. */
  group?: string;
  chosen?: boolean;
  upsideDown?: boolean;
  /** Can't be chosen. */
  faint?: boolean;
  /** The colour of a line below it, which a legend explains. */
  line?: string;
  onPress?: () => void;
  /** The state in words, for a screen reader. */
  label?: string;
  size?: number;
};

const MARK_SIZE = 13;

const DrawnPort = ({
  name,
  nameAbove,
  marks = [],
  linked,
  group,
  faint,
  line,
  onPress,
  label,
  size = 26,
  ...face
}: PortProps) => {
  const isChoice = face.chosen !== undefined;
  const otherRole = onPress ? 'button' : 'img';
  return (
    <Press
      disabled={!onPress}
      onPress={onPress}
      aria-label={label ? `${name}, ${label}` : name}
      role={isChoice ? 'checkbox' : otherRole}
      aria-checked={face.chosen}
      reach={onPress ? 2 : 0}
      style={[styles.port, { width: size + 4 }, nameAbove && styles.above]}
    >
      <View>
        <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden opacity={faint ? 0.5 : 1}>
          <PortFace {...face} />
        </Svg>
        {linked ? (
          <View style={[styles.mark, styles.linked]}>
            <Iconfont name={linked} size={MARK_SIZE - 2} color={Colors.text1} />
          </View>
        ) : null}
        {line ? <View style={[styles.line, { backgroundColor: line }]} /> : null}
        <View style={styles.marks}>
          {group ? (
            <View style={[styles.mark, styles.group]}>
              <Text style={styles.number}>{group}</Text>
            </View>
          ) : null}
          {marks.map((mark) => (
            <View key={mark} style={styles.mark}>
              <Iconfont name={mark} size={MARK_SIZE - 2} color={Colors.text1} />
            </View>
          ))}
        </View>
      </View>
      <Text numberOfLines={1} style={[styles.name, face.chosen && styles.chosen]}>
        {name}
      </Text>
    </Press>
  );
};

/**
 * Draws one port of a network switch with its name and small signs for what it is used for. `linked` is the icon of the
 * connected device, `group` the number of its group of joined ports. With `onPress` the user can press the port; with
 * `chosen` it works as a checkbox.
 */
export const Port = memoControl(DrawnPort);

const styles = StyleSheet.create({
  port: { alignItems: 'center', gap: 2 },
  above: { flexDirection: 'column-reverse' },
  line: { position: 'absolute', left: 1, right: 1, bottom: -3, height: 3 },
  // Within the port's own width, away from its neighbours' icons. The first is on the right, a second one on the left.
  marks: {
    position: 'absolute',
    left: -2,
    right: -2,
    bottom: -3,
    flexDirection: 'row-reverse',
    justifyContent: 'space-between',
  },
  linked: { position: 'absolute', left: -2, top: -3 },
  mark: {
    width: MARK_SIZE,
    height: MARK_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: MARK_SIZE / 2,
    backgroundColor: Colors.bg3,
  },
  group: { width: 'auto', minWidth: MARK_SIZE, paddingHorizontal: 2, backgroundColor: Colors.text2 },
  number: { fontSize: 9, lineHeight: MARK_SIZE, fontWeight: '700', color: Colors.bg3 },
  name: { fontWeight: '400', fontSize: 10, lineHeight: 13, color: Colors.text2 },
  chosen: { color: Colors.primary5, fontWeight: '700' },
});
