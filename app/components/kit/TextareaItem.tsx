import { type ReactNode, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Field } from '../screen/Field';
import { Input, type InputProps } from '../screen/Input';

type Props = Pick<InputProps, 'value' | 'defaultValue' | 'placeholder' | 'editable'> & {
  onChange?: (text: string) => void;
  rows?: number;
  /** The most characters; they are counted under the field. */
  count?: number;
  autoHeight?: boolean;
  last?: boolean;
  isRequired?: boolean;
  error?: string;
  style?: StyleProp<ViewStyle>;
  /** The label. */
  children?: ReactNode;
};

const LINE = 22;

/** A labelled field for several lines. */
export function TextareaItem({
  value,
  defaultValue = '',
  onChange,
  rows = 3,
  count,
  autoHeight,
  isRequired,
  error,
  style,
  children,
  ...input
}: Props) {
  const [typed, setTyped] = useState(defaultValue);
  const [grown, setGrown] = useState(0);
  const text = value ?? typed;
  const height = Math.max(rows * LINE, autoHeight ? grown : 0);
  return (
    <Field
      label={typeof children === 'string' ? children : undefined}
      required={isRequired}
      error={error}
      help={count === undefined ? undefined : `${text.length}/${count}`}
      style={style}
    >
      <Input
        {...input}
        multiline
        value={text}
        maxLength={count}
        textStyle={{ height, minHeight: height }}
        onContentSizeChange={({ nativeEvent }) => setGrown(nativeEvent.contentSize.height)}
        onChangeText={(next) => {
          setTyped(next);
          onChange?.(next);
        }}
      />
    </Field>
  );
}
