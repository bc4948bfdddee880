import { AppState } from 'react-native';

/** Settles when the application has been left and is in front again. */
export const comeBack = () =>
  new Promise<void>((resolve) => {
    let left = AppState.currentState !== 'active';
    const listener = AppState.addEventListener('change', (state) => {
      if (state !== 'active') left = true;
      else if (left) {
        listener.remove();
        resolve();
      }
    });
  });
