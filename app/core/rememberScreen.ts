import { currentNav, innermostRoute } from '#/core/navigation';

const frontScreenKey = () => innermostRoute(currentNav())?.key;

/** Call it when the user presses something. Returns a function that tells whether he is still on that screen. */
export const rememberScreen = () => {
  const screenKey = frontScreenKey();
  return () => frontScreenKey() === screenKey;
};
