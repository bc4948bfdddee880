import { tell } from './tell';

/** Says why something is not possible, and answers no. */
export const refuse = (message: string): false => {
  tell('common.notice', message);
  return false;
};
