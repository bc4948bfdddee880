import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { hairline, size, space, type } from '../theme';

type Props = { text: string; isOpen?: boolean; onPress: () => void };

/** Unfolds a card that shows only its first rows. */
export const Unfold = ({ text, isOpen = false, onPress }: Props) => (
  <Press onlyShows onPress={onPress} aria-expanded={isOpen} style={styles.toggle}>
    <Text style={styles.text}>{text}</Text>
    <Iconfont name={isOpen ? 'shang' : 'xia'} size={18} color={Colors.primary5} />
  </Press>
);

const styles = StyleSheet.create({
  toggle: {
    ...hairline,
    minHeight: size.touch,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
  },
  text: { ...type.text, color: Colors.primary5 },
});
