import { useEffect, useState } from 'react';
import { Keyboard, KeyboardAvoidingView, type KeyboardAvoidingViewProps, Platform } from 'react-native';

/** Whether the phone's keyboard stands in the window. */
export const useIsTyping = () => {
  const [isTyping, setTyping] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', () => setTyping(true));
    const hidden = Keyboard.addListener('keyboardDidHide', () => setTyping(false));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  return isTyping;
};

/** Leaves room for the phone's keyboard. Android's own bars count for one, too, when it has gone: there is none then. */
export function AboveKeyboard(props: KeyboardAvoidingViewProps) {
  const isTyping = useIsTyping();
  return <KeyboardAvoidingView behavior="padding" {...props} enabled={Platform.OS !== 'android' || isTyping} />;
}
