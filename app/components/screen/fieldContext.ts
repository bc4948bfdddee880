import { createContext } from 'react';

/** What the control in a field needs to know of its label and its message. */
export const FieldContext = createContext<{ label?: string; error?: string }>({});
