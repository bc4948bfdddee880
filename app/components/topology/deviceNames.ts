import { lettersOf } from '../theme';

/** Shortens a name in its middle, because similar names differ at their end. */
export const shorten = (name: string, room: number): string => {
  const signs = [...name];
  let short = name;
  while (lettersOf(short) > room) {
    const middle = (signs.length - 1) >> 1;
    signs.splice(middle, 1);
    short = `${signs.slice(0, middle).join('')}…${signs.slice(middle).join('')}`;
  }
  return short;
};
