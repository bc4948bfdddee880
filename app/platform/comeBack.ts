import { AppState } from 'react-native';

/** Resolves when the user has left the application and returned. */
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
