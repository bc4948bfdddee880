/*
 * Puts a label, an optional smaller text and a switch into a `Row`. The row has no press handler
 * of its own, so only the switch responds. The value stays with the owner, who passes `enable` and
 * gets changes through `onValueChange`.
 */
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Switch } from '../kit/Switch';
import { Row } from '../screen/Row';
import { type } from '../theme';

type Props = {
  /**
   * Also names the switch for screen readers, without the smaller text, so each row needs its own;
   * the default is the same for all.
   */
  switchText?: string;
  miniSwitchText?: string;
  enable?: boolean;
  disabled?: boolean;
  onValueChange?: (value: boolean) => void;
  onTintColor?: string;
  thumbTintColor?: string;
  /**
   * The colour of the thumb while the switch is off.
   */
  tintColor?: string;
  switchWrapStyle?: StyleProp<ViewStyle>;
};

/** A row with a label and a switch that the user turns on or off. */
export const SwitchControl = ({
  switchText = 'switch',
  miniSwitchText,
  enable,
  disabled,
  onValueChange,
  onTintColor,
  thumbTintColor,
  tintColor = Colors.line1,
  switchWrapStyle,
}: Props) => (
  <Row
    title={
      <Text style={styles.title}>
        {switchText}
        {miniSwitchText ? <Text style={type.note}> {miniSwitchText}</Text> : null}
      </Text>
    }
    control={
      <Switch
        value={enable}
        disabled={disabled}
        onChange={onValueChange}
        onColor={onTintColor}
        thumbColor={thumbTintColor}
        offThumbColor={tintColor}
        accessibilityLabel={switchText}
      />
    }
    style={switchWrapStyle}
    lineStyle={styles.line}
  />
);

const styles = StyleSheet.create({
  line: { minHeight: 53, borderColor: Colors.line1 },
  title: { ...type.text, color: Colors.text2 },
});
