import { StyleSheet, Text } from 'react-native';
import Svg from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import type { PortState } from './drawing';
import { PortFace } from './PortFace';

type Props = {
  state: PortState;
  fibre?: boolean;
  /** Its number or name, below it. */
  name: string;
  chosen?: boolean;
  upsideDown?: boolean;
  onPress?: () => void;
  /** The state in words, for a screen reader. */
  label?: string;
};

/** One port of a switch panel. Ports stand 30 apart, in groups. */
export const Port = ({ name, onPress, label, ...face }: Props) => (
  <Press
    disabled={!onPress}
    onPress={onPress}
    aria-label={label ? `${name}, ${label}` : name}
    role={face.chosen === undefined ? 'button' : 'checkbox'}
    aria-checked={face.chosen}
    reach={2}
    style={styles.port}
  >
    <Svg width={26} height={26} viewBox="0 0 24 24" aria-hidden>
      <PortFace {...face} />
    </Svg>
    <Text numberOfLines={1} style={[styles.name, face.chosen && styles.chosen]}>
      {name}
    </Text>
  </Press>
);

const styles = StyleSheet.create({
  port: { width: 30, alignItems: 'center', gap: 2 },
  name: { fontSize: 10, lineHeight: 13, color: Colors.text2 },
  chosen: { color: Colors.primary5, fontWeight: '700' },
});
