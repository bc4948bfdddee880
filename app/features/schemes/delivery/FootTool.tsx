import { StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { radius, size, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Props = { icon: string; label: string; onPress: () => void };

/** One of several equal buttons at the foot of a page. */
export const FootTool = ({ icon, label, onPress }: Props) => (
  <Press onPress={onPress} style={styles.tool} pressedStyle={styles.pressed}>
    <Iconfont name={icon} size={22} color={Colors.primary5} />
    <Text numberOfLines={2} style={styles.label}>
      {label}
    </Text>
  </Press>
);

const styles = StyleSheet.create({
  tool: { alignItems: 'center', justifyContent: 'center', gap: 2, minHeight: size.touch, borderRadius: radius.input },
  pressed: { backgroundColor: Colors.primary1 },
  label: { ...type.note, color: Colors.primary5, fontWeight: '600', textAlign: 'center' },
});
