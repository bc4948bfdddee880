import { BackHandler } from 'react-native';

/** Calls the handler when the user asks to go back; true: that was all. */
export const onBackKey = (handler: () => boolean) => {
  const listener = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => listener.remove();
};
