import { tell } from './tell';

/** Tells the user why something isn't possible, and returns false. */
export const refuse = (message: string): false => {
  tell('common.notice', message);
  return false;
};
