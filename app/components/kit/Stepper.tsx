import { useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useControlName } from '../screen/fieldContext';
import { Input } from '../screen/Input';
import { size, space } from '../theme';
import { Press } from './Press';
import { pressableButtons, type StepperChange, type StepperValue, stepped, typedNumber } from './stepperMath';

type Props = {
  /** The stepper keeps no value of its own. */
  value?: StepperValue;
  onChange?: (value: number | '', before: StepperValue, change: StepperChange) => void;
  min?: number;
  /** The least number that can be typed, if it isn't `min`. A form can then say that a typed 0 is wrong. */
  minTyped?: number;
  max?: number;
  /** The greatest number that can be typed, if it isn't `max`. A form can then refuse a larger one than `max`. */
  maxTyped?: number;
  step?: number;
  editable?: boolean;
  style?: StyleProp<ViewStyle>;
  operatorStyle?: StyleProp<ViewStyle>;
  operatorIconColor?: string;
  accessibilityLabel?: string;
};

/**
 * A whole number between two buttons. What is typed is shown unchanged until the field is left; `onChange` gets the
 * number within the limits. A text that is no number isn't taken.
 */
export function Stepper({
  value,
  onChange,
  min = 1,
  minTyped,
  max = 99999999,
  maxTyped,
  step = 1,
  editable = true,
  style,
  operatorStyle,
  operatorIconColor = Colors.bg3,
  accessibilityLabel,
}: Props) {
  const name = useControlName(accessibilityLabel);
  const [draft, setDraft] = useState<string>();
  const limits = { min, max, step, minTyped, maxTyped };
  const isPressable = pressableButtons(value, limits);
  /** `text`: what the user has typed, and `typed` its number. */
  const changeValue = (change: StepperChange, text?: string, typed?: string) => {
    setDraft(text);
    onChange?.(stepped(value, change, limits, typed), value, change);
  };
  const takeText = (text: string) => {
    const typed = typedNumber(text);
    if (typed !== undefined) changeValue('input', text, typed);
  };
  const bar = { backgroundColor: operatorIconColor };
  const button = (change: 'decrease' | 'increase') => (
    <Press
      reach={(size.touch - 24) / 2}
      aria-label={[name, I18n.t(`components.${change}`)].filter(Boolean).join(', ')}
      disabled={!isPressable[change]}
      onPress={() => changeValue(change)}
      style={[styles.ctrl, operatorStyle, !isPressable[change] && styles.disabled]}
    >
      <View style={[styles.ctrlSymbolHor, bar]} />
      {change === 'increase' ? <View style={[styles.ctrlSymboVer, bar]} /> : null}
    </Press>
  );
  return (
    <View style={[styles.container, style]}>
      {button('decrease')}
      <Input
        accessibilityLabel={name}
        value={draft ?? `${value ?? ''}`}
        keyboardType="numeric"
        editable={editable}
        selectTextOnFocus
        onChangeText={takeText}
        onBlur={() => setDraft(undefined)}
        style={styles.input}
        textStyle={styles.text}
      />
      {button('increase')}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  ctrl: {
    width: 24,
    height: 24,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.primary5,
  },
  disabled: { opacity: 0.6, backgroundColor: Colors.text3 },
  ctrlSymbolHor: { width: 12, height: 1 },
  ctrlSymboVer: { position: 'absolute', width: 1, height: 12 },
  input: { width: 76, minHeight: 40, height: 40, paddingHorizontal: space.xs },
  text: { textAlign: 'center', fontSize: 14 },
});
