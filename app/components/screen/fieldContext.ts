import { createContext, useContext } from 'react';
import type { View } from 'react-native';
import { I18n } from '#/core/text/I18n';

type Named = {
  label?: string;
  required?: boolean;
  error?: string;
  /** Where the help or the error stands. */
  noteId?: string;
};

/** What the control in a field or a row needs to know of its label and its message. */
export const FieldContext = createContext<Named>({});

/** Whether the page is being saved: its controls take nothing meanwhile. */
export const LockContext = createContext(false);

export type FaultyFields = {
  /** Returns what takes the field out again. */
  add: (field: View) => () => void;
  /** Scrolls to the first of them if it is out of sight. */
  show: () => void;
};

/** The fields of the page that have an error now. Undefined outside of a `Screen`. */
export const FaultyFieldsContext = createContext<FaultyFields | undefined>(undefined);

/** What a screen reader calls a control: its own name, else the label beside it. */
export const useControlName = (own?: string) => {
  const { label } = useContext(FieldContext);
  return own ?? label;
};

/** What a screen reader says of a control beside its name. A browser's reads the first three, a phone's the hint. */
export const useControlState = (wrong = false): object => {
  const { required, error, noteId } = useContext(FieldContext);
  return {
    'aria-required': required,
    'aria-invalid': wrong || !!error || undefined,
    'aria-describedby': noteId,
    accessibilityHint: error ?? (required ? I18n.t('components.required') : undefined),
  };
};
