import { Children, isValidElement, type ReactElement, type ReactNode, useRef } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { ActionSheet } from '../kit/ActionSheet';
import { Press } from '../kit/Press';
import { useControlName } from '../screen/fieldContext';
import { radius, space, type } from '../theme';

type Value = string | number;
type OptionProps = { value: Value; children: ReactNode };
type Props = {
  value?: Value;
  onChange?: (value: Value) => void;
  /** Shown until an option is chosen. */
  placeholder?: string;
  style?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
  children: ReactNode;
};

/** Carries a value and its label; `Select` draws it. */
const Option = (_props: OptionProps) => null;

/**
 * Shows the chosen option. A press opens a sheet with all options. `onChange` gets the new value, and the owner has to
 * pass it back.
 */
function Picker({ value, onChange, placeholder, style, labelStyle, children }: Props) {
  const options = (Children.toArray(children).filter(isValidElement) as ReactElement<OptionProps>[]).map((option) => ({
    value: option.props.value,
    label: Children.toArray(option.props.children).join(''),
  }));
  const label = options.find((option) => option.value === value)?.label ?? placeholder;
  const name = useControlName();
  // The page may pass another handler while the sheet is open.
  const latest = useRef(onChange);
  latest.current = onChange;
  const choose = () =>
    ActionSheet.showActionSheetWithOptions(
      {
        options: [...options.map((option) => option.label), I18n.t('Common.Cancel')],
        cancelButtonIndex: options.length,
      },
      (index) => {
        const option = options[index];
        if (option) latest.current?.(option.value);
      },
    );
  return (
    <Press
      role="combobox"
      aria-label={[name, label].filter(Boolean).join(', ')}
      aria-expanded={false}
      reach={6}
      onPress={choose}
      style={[styles.pill, style]}
    >
      <Text numberOfLines={1} style={[styles.label, labelStyle]}>
        {label}
      </Text>
      <Iconfont name="xia" size={18} color={Colors.text3} />
    </Press>
  );
}

export const Select = Object.assign(Picker, { Option });

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    minHeight: 32,
    paddingLeft: space.m,
    paddingRight: space.s,
    borderRadius: radius.full,
    backgroundColor: Colors.bg1,
  },
  label: { ...type.text, flexShrink: 1 },
});
