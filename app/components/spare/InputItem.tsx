import { type ReactNode, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Press } from '../kit/Press';
import { Field } from '../screen/Field';
import { Input, type InputProps } from '../screen/Input';
import { useText } from '../screen/useText';

type CheckResult = { valid: boolean; msg?: string };

type Props = Pick<
  InputProps,
  'value' | 'defaultValue' | 'placeholder' | 'maxLength' | 'clear' | 'editable' | 'secureTextEntry'
> & {
  onChange?: (text: string) => void;
  onBlur?: () => void;
  type?: 'text' | 'password' | 'number' | 'digit' | 'phone';
  /** At the field's end, such as "Mbps". */
  extra?: ReactNode;
  onExtraClick?: () => void;
  /** Has no effect: fields need no line between them. */
  last?: boolean;
  error?: boolean | string;
  isRequired?: boolean;
  /** Runs when the field is left, and from then on with every change. */
  validate?: (text: string) => CheckResult;
  style?: StyleProp<ViewStyle>;
  /** The label. */
  children?: ReactNode;
};

const keyboards = {
  text: 'default',
  password: 'default',
  number: 'numeric',
  digit: 'number-pad',
  phone: 'phone-pad',
} as const;

/** A labelled field for one line of text. `validate` checks it once the user has left it. */
export function InputItem({
  value,
  defaultValue,
  onChange,
  onBlur,
  type = 'text',
  extra,
  onExtraClick,
  last: _last,
  error,
  isRequired,
  validate,
  secureTextEntry,
  style,
  children,
  ...input
}: Props) {
  const [text, setText] = useText(value, defaultValue, onChange);
  const [wasLeft, setWasLeft] = useState(false);
  const result = wasLeft ? validate?.(text) : undefined;
  const isInvalid = result?.valid === false;
  const checkMessage = isInvalid ? result.msg : undefined;
  const unit =
    extra && onExtraClick ? (
      <Press reach={12} onPress={onExtraClick}>
        {extra}
      </Press>
    ) : (
      extra
    );
  return (
    <Field
      label={typeof children === 'string' ? children : undefined}
      required={isRequired}
      error={typeof error === 'string' ? error : checkMessage}
      style={style}
    >
      {typeof children === 'string' ? null : children}
      <Input
        {...input}
        value={text}
        unit={unit}
        error={!!error || isInvalid}
        keyboardType={keyboards[type]}
        secureTextEntry={secureTextEntry ?? (type === 'password' || undefined)}
        onChangeText={setText}
        onBlur={() => {
          setWasLeft(true);
          onBlur?.();
        }}
      />
    </Field>
  );
}
