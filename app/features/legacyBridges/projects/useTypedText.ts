import { useState } from 'react';

/** A typed text with its error, which disappears when the user goes on typing. */
export const useTypedText = () => {
  const [typedText, storeText] = useState('');
  const [fault, setFault] = useState('');
  const setTypedText = (text: string) => {
    storeText(text);
    setFault('');
  };
  return { typedText, setTypedText, fault, setFault };
};
