import { currentNav, innermostRoute } from '#/core/navigation';

const here = () => innermostRoute(currentNav())?.key;

/** Call it when the user presses something. Returns a function that tells whether he is still on that screen. */
export const rememberScreen = () => {
  const place = here();
  return () => here() === place;
};
