import { useState } from 'react';

/** Keeps a field's text, unless its owner does and passes it as `value`. */
export const useText = (value?: string, firstText = '', onChange?: (text: string) => void) => {
  const [typedText, setTypedText] = useState(firstText);
  const change = (text: string) => {
    setTypedText(text);
    onChange?.(text);
  };
  return [value ?? typedText, change] as const;
};
