import { BackHandler } from 'react-native';

/** Calls the handler when the phone's back button is pressed. It returns true if it has handled that. */
export const onBackKey = (handler: () => boolean) => {
  const listener = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => listener.remove();
};
