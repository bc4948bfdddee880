import { useState } from 'react';

/** Keeps a field's text, unless its owner does and passes it as `value`. */
export const useText = (value?: string, first = '', onChange?: (text: string) => void) => {
  const [typed, setTyped] = useState(first);
  const change = (next: string) => {
    setTyped(next);
    onChange?.(next);
  };
  return [value ?? typed, change] as const;
};
