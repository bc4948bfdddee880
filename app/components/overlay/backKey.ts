import { BackHandler } from 'react-native';

/** Calls the handler on the phone's back button. It returns true when it has dealt with it. */
export const onBackKey = (handler: () => boolean) => {
  const listener = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => listener.remove();
};
