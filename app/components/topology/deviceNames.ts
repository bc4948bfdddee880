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

/** A name on two lines, parted between words where that is possible. */
export const onTwoLines = (name: string, room: number): string[] => {
  if (lettersOf(name) <= room) return [name];
  const signs = [...name];
  let end = signs.length;
  while (lettersOf(signs.slice(0, end).join('')) > room) end--;
  const blank = signs.slice(0, end + 1).lastIndexOf(' ');
  const first = signs.slice(0, blank > 0 ? blank : end).join('');
  return [first, shorten(name.slice(first.length).trim(), room)];
};
