import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewProps, type ViewStyle } from 'react-native';
import { useControlName, useControlState } from '../screen/fieldContext';
import { lineOf, size } from '../theme';
import { kitTheme } from './kitTheme';
import { Press } from './Press';

export type CheckEvent = { target: { checked: boolean } };

type Props = {
  checked?: boolean;
  defaultChecked?: boolean;
  disabled?: boolean;
  onChange?: (event: CheckEvent) => void;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  children?: ReactNode;
};

/** One of several choices. A press can only switch it on. */
function Choice({ checked, defaultChecked = false, disabled, onChange, style, accessibilityLabel, children }: Props) {
  const [innerValue, setInnerValue] = useState(defaultChecked);
  const isOn = checked ?? innerValue;
  return (
    <Press
      role="radio"
      aria-checked={isOn}
      aria-label={accessibilityLabel}
      disabled={disabled}
      reach={(size.touch - kitTheme.rdHeight) / 2}
      onPress={() => {
        if (isOn) return;
        setInnerValue(true);
        onChange?.({ target: { checked: true } });
      }}
      style={[styles.row, disabled && styles.disabled, style]}
    >
      <View style={[styles.ring, isOn && styles.on]}>{isOn ? <View style={styles.dot} /> : null}</View>
      {typeof children === 'string' ? <Text style={styles.title}>{children}</Text> : children}
    </Press>
  );
}

/** Groups radio buttons: screen readers count them, and arrow keys move between them. */
const Group = (props: ViewProps) => (
  <View role="radiogroup" aria-label={useControlName()} {...useControlState()} {...props} />
);

export const Radio = Object.assign(Choice, { Group });

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: kitTheme.rdTitlePaddingLeft },
  disabled: { opacity: kitTheme.rdDisabledOpacity },
  ring: {
    width: kitTheme.rdWidth,
    height: kitTheme.rdHeight,
    borderRadius: kitTheme.rdWidth / 2,
    borderWidth: kitTheme.rdBorderWidth,
    borderColor: kitTheme.rdBorderColor,
    backgroundColor: kitTheme.rdUnCheckedBackground,
    alignItems: 'center',
    justifyContent: 'center',
  },
  on: { borderColor: kitTheme.rdCheckedBackground, backgroundColor: kitTheme.rdCheckedBackground },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: kitTheme.rdIconColor },
  title: {
    fontWeight: '400',
    fontSize: kitTheme.rdFontSize,
    lineHeight: lineOf(20),
    color: kitTheme.rdTitleColor,
    flexShrink: 1,
  },
});
