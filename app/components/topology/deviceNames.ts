import { lettersOf } from '../theme';

/** Cuts a name in its middle: devices of one kind are called alike, and differ at their end. */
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
