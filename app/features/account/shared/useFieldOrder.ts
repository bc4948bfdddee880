import { useRef } from 'react';
import type { TextInput } from 'react-native';
import type { InputProps } from '#/components/screen/Input';

export type FieldPlace = Pick<InputProps, 'ref' | 'returnKeyType' | 'submitBehavior' | 'onSubmitEditing'>;

/**
 * Makes the return key move to the next field of a form, and call `onDone` in the last. Returns a function that gives
 * the props for the field at an index; its `focus` moves to that field.
 */
export const useFieldOrder = (count: number, onDone?: () => void) => {
  const fields = useRef<(TextInput | null)[]>([]);
  const focus = (index: number) => fields.current[index]?.focus();
  const fieldPropsFor = (index: number): FieldPlace => ({
    ref: (field) => {
      fields.current[index] = field;
    },
    ...(index < count - 1
      ? {
          returnKeyType: 'next',
          submitBehavior: 'submit',
          onSubmitEditing: () => focus(index + 1),
        }
      : { returnKeyType: 'done', onSubmitEditing: onDone }),
  });
  return Object.assign(fieldPropsFor, { focus });
};
