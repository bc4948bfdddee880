import { useState } from 'react';

/** The text of a field, whether its owner keeps it or only wants to hear of it. */
export const useText = (value?: string, first = '', onChange?: (text: string) => void) => {
  const [typed, setTyped] = useState(first);
  const change = (next: string) => {
    setTyped(next);
    onChange?.(next);
  };
  return [value ?? typed, change] as const;
};
