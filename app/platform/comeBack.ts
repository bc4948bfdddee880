import { AppState } from 'react-native';

/** Resolves when the user has left the application and returned. */
export const comeBack = () =>
  new Promise<void>((resolve) => {
    let hasLeft = AppState.currentState !== 'active';
    const listener = AppState.addEventListener('change', (state) => {
      if (state !== 'active') hasLeft = true;
      else if (hasLeft) {
        listener.remove();
        resolve();
      }
    });
  });
