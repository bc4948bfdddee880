import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { radius, type, unusable } from '../theme';

type Props = {
  icon: IconName | (string & {});
  label: string;
  onPress: () => void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** One of several tools in a grid. */
export const ToolTile = ({ icon, label, onPress, disabled, style }: Props) => (
  <Press onPress={onPress} disabled={disabled} style={[styles.tool, disabled && unusable, style]}>
    <View style={styles.ground}>
      <Iconfont name={icon} />
    </View>
    <Text numberOfLines={3} style={styles.label}>
      {label}
    </Text>
  </Press>
);

const styles = StyleSheet.create({
  tool: { alignItems: 'center', gap: 6, minWidth: 72 },
  ground: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.tile,
    backgroundColor: Colors.bg1,
  },
  label: { ...type.note, color: Colors.text1, textAlign: 'center' },
});
