import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { radius, space, type } from '../theme';

type Props = { text?: string; rightIcon?: boolean; onPress: () => void };

/** A warning that explains itself when it is pressed. */
export const WarnBar = ({ text, rightIcon, onPress }: Props) => (
  <Press onPress={onPress} style={styles.bar}>
    <Iconfont name="alert-circle-outline" size={20} color={Colors.functionOrange} />
    <Text style={styles.text}>{text}</Text>
    {rightIcon ? <Iconfont name="youbian" size={20} color={Colors.functionOrange} /> : null}
  </Press>
);

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    minHeight: 44,
    padding: space.m,
    borderRadius: radius.card,
    backgroundColor: Colors.warning10,
  },
  text: { ...type.text, flex: 1 },
});
