import { useEffect, useState } from 'react';
import { Keyboard, KeyboardAvoidingView, type KeyboardAvoidingViewProps, Platform } from 'react-native';

/** Returns whether the phone's keyboard is shown. */
export const useIsTyping = () => {
  const [isTyping, setTyping] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    const showListener = Keyboard.addListener('keyboardDidShow', () => setTyping(true));
    const hideListener = Keyboard.addListener('keyboardDidHide', () => setTyping(false));
    return () => {
      showListener.remove();
      hideListener.remove();
    };
  }, []);
  return isTyping;
};

/** Leaves room for the phone's keyboard. Without one, Android's own bars would be taken for a keyboard. */
export function AboveKeyboard(props: KeyboardAvoidingViewProps) {
  const isTyping = useIsTyping();
  return <KeyboardAvoidingView behavior="padding" {...props} enabled={Platform.OS !== 'android' || isTyping} />;
}
