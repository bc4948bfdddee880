import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Row } from '../screen/Row';
import { size as sizes, space, type, unusable } from '../theme';
import { Press } from './Press';
import type { CheckEvent } from './Radio';

type CheckStyles = { wrapper?: StyleProp<ViewStyle>; text?: StyleProp<TextStyle> };

type Props = {
  checked?: boolean;
  defaultChecked?: boolean;
  disabled?: boolean;
  onChange?: (event: CheckEvent) => void;
  /** Colour and size of the box. */
  style?: { color?: string; fontSize?: number };
  styles?: CheckStyles;
  accessibilityLabel?: string;
  children?: ReactNode;
};

/** Keeps the state if the parent doesn't. */
const useChecked = ({ checked, defaultChecked = false, onChange }: Props) => {
  const [innerValue, setInnerValue] = useState(defaultChecked);
  const isOn = checked ?? innerValue;
  const toggle = () => {
    setInnerValue(!isOn);
    onChange?.({ target: { checked: !isOn } });
  };
  return { isOn, toggle };
};

/** A checkbox with its text beside it. */
function Box(props: Props) {
  const { disabled, style, styles: customStyles, accessibilityLabel, children } = props;
  const { isOn, toggle } = useChecked(props);
  const boxSize = style?.fontSize ?? 22;
  return (
    <Press
      role="checkbox"
      aria-checked={isOn}
      aria-label={accessibilityLabel}
      disabled={disabled}
      reach={Math.max((sizes.touch - boxSize) / 2, 0)}
      onPress={toggle}
      style={[looks.row, disabled && unusable, customStyles?.wrapper]}
    >
      <Iconfont
        name={isOn ? 'checkbox-marked' : 'checkbox-blank-outline'}
        size={boxSize}
        color={style?.color ?? (isOn ? Colors.primary5 : Colors.text3)}
      />
      {typeof children === 'string' ? <Text style={[looks.text, customStyles?.text]}>{children}</Text> : children}
    </Press>
  );
}

/** A row of a list with a box. */
function CheckboxItem(props: Props) {
  const { isOn, toggle } = useChecked(props);
  const { children, disabled, styles: customStyles } = props;
  return (
    <Row title={children} chosen={isOn} several disabled={disabled} onPress={toggle} style={customStyles?.wrapper} />
  );
}

/** A line of an agreement: the box stands at its first line. */
const AgreeItem = (props: Props) => (
  <Box
    {...props}
    styles={{ ...props.styles, wrapper: [looks.agree, props.styles ? props.styles.wrapper : looks.inset] }}
  />
);

export const Checkbox = Object.assign(Box, { CheckboxItem, AgreeItem });

const looks = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  agree: { alignItems: 'flex-start' },
  inset: { marginLeft: 11 },
  text: { ...type.text, flexShrink: 1 },
});
