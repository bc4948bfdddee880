import { createContext, useContext } from 'react';

/** What the control in a field or a row needs to know of its label and its message. */
export const FieldContext = createContext<{ label?: string; error?: string }>({});

/** What a screen reader calls a control: its own name, else the label beside it. */
export const useControlName = (own?: string) => {
  const { label } = useContext(FieldContext);
  return own ?? label;
};
