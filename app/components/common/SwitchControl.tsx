import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Switch } from '../kit/Switch';
import { space } from '../theme';

type Props = {
  switchText?: string;
  miniSwitchText?: string;
  enable?: boolean;
  disabled?: boolean;
  onValueChange?: (value: boolean) => void;
  onTintColor?: string;
  thumbTintColor?: string;
  tintColor?: string;
  switchWrapStyle?: StyleProp<ViewStyle>;
};

/** A label with a switch. */
export const SwitchControl = ({
  switchText = 'switch',
  miniSwitchText,
  enable = false,
  disabled = false,
  onValueChange,
  onTintColor = Colors.primary5,
  thumbTintColor = Colors.bg3,
  tintColor = Colors.line1,
  switchWrapStyle,
}: Props) => (
  <View style={[styles.row, switchWrapStyle]}>
    <Text style={styles.title}>
      {switchText}
      {miniSwitchText ? <Text style={styles.mini}> {miniSwitchText}</Text> : null}
    </Text>
    <Switch
      value={enable}
      disabled={disabled}
      onChange={onValueChange}
      onColor={onTintColor}
      thumbColor={thumbTintColor}
      offThumbColor={tintColor}
      accessibilityLabel={switchText}
    />
  </View>
);

const styles = StyleSheet.create({
  row: {
    height: 53,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.line1,
  },
  title: { flex: 1, fontSize: 14, lineHeight: 20, color: Colors.text2 },
  mini: { fontSize: 12, color: Colors.text2 },
});
