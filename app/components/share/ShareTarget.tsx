import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { space, type } from '../theme';

type Props = { icon: string; color?: string; label: string; onPress?: () => void };

export const ShareTarget = ({ icon, color = Colors.success5, label, onPress }: Props) => (
  <Press onPress={onPress} style={styles.target}>
    <Iconfont name={icon} size={48} color={color} />
    <Text numberOfLines={1} style={styles.label}>
      {label}
    </Text>
  </Press>
);

const styles = StyleSheet.create({
  target: { alignItems: 'center', gap: space.xs },
  label: { ...type.note, color: Colors.text1 },
});
