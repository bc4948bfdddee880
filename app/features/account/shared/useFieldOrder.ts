import { useRef } from 'react';
import type { TextInput } from 'react-native';
import type { InputProps } from '#/components/screen/Input';

export type FieldPlace = Pick<InputProps, 'ref' | 'returnKeyType' | 'submitBehavior' | 'onSubmitEditing'>;

/** What the return key does in each field of a form: it leads to the next one, and from the last to `onDone`. */
export const useFieldOrder = (count: number, onDone?: () => void) => {
  const fields = useRef<(TextInput | null)[]>([]);
  const focus = (at: number) => fields.current[at]?.focus();
  const place = (at: number): FieldPlace => ({
    ref: (field) => {
      fields.current[at] = field;
    },
    ...(at < count - 1
      ? {
          returnKeyType: 'next',
          submitBehavior: 'submit',
          onSubmitEditing: () => focus(at + 1),
        }
      : { returnKeyType: 'done', onSubmitEditing: onDone }),
  });
  return Object.assign(place, { focus });
};
