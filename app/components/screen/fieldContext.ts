import { createContext, useContext } from 'react';
import type { View } from 'react-native';
import { I18n } from '#/core/text/I18n';

type Named = {
  label?: string;
  required?: boolean;
  error?: string;
  /** The id of the help or error text. */
  noteId?: string;
};

/** The label and message of a field or row, for the control in it. */
export const FieldContext = createContext<Named>({});

/** Whether the controls are locked: while the page is saving, or because the user may only look. */
export const LockContext = createContext(false);

/** Whether the user may only look at the page, so that its controls look fixed. */
export const ReadOnlyContext = createContext(false);

/** Returns whether a control looks fixed, because it is disabled or because the user may only look. */
export const useIsFixed = (disabled = false): boolean => useContext(ReadOnlyContext) || disabled;

export type FaultyFields = {
  /** Returns a function that removes the field. */
  add: (field: View) => () => void;
  /** Scrolls to the first of them if it is out of sight. */
  show: () => void;
};

/** The fields that have an error now. Undefined outside of a `Screen` or `FormScroll`. */
export const FaultyFieldsContext = createContext<FaultyFields | undefined>(undefined);

/** What a screen reader calls a control: its own name, else the label beside it. */
export const useControlName = (controlName?: string) => {
  const { label } = useContext(FieldContext);
  return controlName ?? label;
};

/** What a screen reader says of a control beside its name. In browsers it reads the first three, on phones the hint. */
export const useControlState = (wrong = false): object => {
  const { required, error, noteId } = useContext(FieldContext);
  return {
    'aria-required': required,
    'aria-invalid': wrong || !!error || undefined,
    'aria-describedby': noteId,
    accessibilityHint: error ?? (required ? I18n.t('components.required') : undefined),
  };
};
