import { useState } from 'react';

/** A text that is being typed, and what is wrong with it. The complaint goes as soon as he types on. */
export const useTyped = () => {
  const [typed, setTyped] = useState('');
  const [fault, setFault] = useState('');
  const change = (text: string) => {
    setTyped(text);
    setFault('');
  };
  return { typed, change, fault, setFault };
};
