import { useRef } from 'react';
import type { TextInput } from 'react-native';
import type { InputProps } from '#/components/screen/Input';

/** What the return key does in each field of a form: it leads to the next one, and from the last to `onDone`. */
export const useFieldOrder = (count: number, onDone?: () => void) => {
  const fields = useRef<(TextInput | null)[]>([]);
  return (at: number): InputProps => ({
    ref: (field) => {
      fields.current[at] = field;
    },
    ...(at < count - 1
      ? {
          returnKeyType: 'next',
          submitBehavior: 'submit',
          onSubmitEditing: () => fields.current[at + 1]?.focus(),
        }
      : { returnKeyType: 'done', onSubmitEditing: onDone }),
  });
};
