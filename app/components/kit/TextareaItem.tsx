import { type ReactNode, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Field } from '../screen/Field';
import { Input, type InputProps } from '../screen/Input';
import { useText } from '../screen/useText';

type Props = Pick<InputProps, 'value' | 'defaultValue' | 'placeholder' | 'editable'> & {
  onChange?: (text: string) => void;
  rows?: number;
  /** The most characters; they are counted under the field. */
  count?: number;
  autoHeight?: boolean;
  /** The last of a group; fields need no line between them. */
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
  defaultValue,
  onChange,
  rows = 3,
  count,
  autoHeight,
  last: _last,
  isRequired,
  error,
  style,
  children,
  ...input
}: Props) {
  const [text, change] = useText(value, defaultValue, onChange);
  const [grown, setGrown] = useState(0);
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
        onChangeText={change}
      />
    </Field>
  );
}
