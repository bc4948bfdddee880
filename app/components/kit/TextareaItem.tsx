import type { ReactNode } from 'react';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { Field } from '../screen/Field';
import { Input, type InputProps } from '../screen/Input';
import { useText } from '../screen/useText';

type Props = Pick<InputProps, 'value' | 'defaultValue' | 'placeholder' | 'editable'> & {
  onChange?: (text: string) => void;
  rows?: number;
  /** The most characters; they are counted under the field. */
  count?: number;
  autoHeight?: boolean;
  /** Has no effect: fields need no line between them. */
  last?: boolean;
  isRequired?: boolean;
  error?: string;
  style?: StyleProp<ViewStyle>;
  /** The label. */
  children?: ReactNode;
};

const LINE_HEIGHT = 22;
/** On phones a field grows by itself, in browsers it needs this style. */
const growing = { fieldSizing: 'content' } as TextStyle;

/** A labelled field for several lines of text. With `count` it says how many characters are used of that many. */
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
  const height = rows * LINE_HEIGHT;
  return (
    <Field
      label={typeof children === 'string' ? children : undefined}
      required={isRequired}
      error={error}
      help={count === undefined ? undefined : `${text.length}/${count}`}
      style={style}
    >
      {typeof children === 'string' ? null : children}
      <Input
        {...input}
        multiline
        value={text}
        maxLength={count}
        textStyle={[{ minHeight: height }, autoHeight ? growing : { height }]}
        onChangeText={change}
      />
    </Field>
  );
}
