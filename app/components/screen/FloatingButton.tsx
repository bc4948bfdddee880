import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { radius, shadow, type } from '../theme';

type Props = { icon?: IconName | (string & {}); label: string; onPress: () => void };

/** The one thing a list screen is there to start. */
export const FloatingButton = ({ icon = 'jia', label, onPress }: Props) => (
  <Press onPress={onPress} style={styles.button} pressedStyle={styles.pressed}>
    <Iconfont name={icon} color={Colors.bg3} />
    <Text style={styles.label}>{label}</Text>
  </Press>
);

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 52,
    paddingHorizontal: 20,
    borderRadius: radius.full,
    backgroundColor: Colors.primary5,
    ...shadow.floating,
  },
  pressed: { backgroundColor: Colors.primary6 },
  label: { ...type.name, color: Colors.bg3 },
});
