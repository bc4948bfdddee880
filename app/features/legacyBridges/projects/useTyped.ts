import { useState } from 'react';

/** A typed text with its error, which disappears when the user goes on typing. */
export const useTypedText = () => {
  const [typed, setTyped] = useState('');
  const [fault, setFault] = useState('');
  const change = (text: string) => {
    setTyped(text);
    setFault('');
  };
  return { typed, change, fault, setFault };
};
