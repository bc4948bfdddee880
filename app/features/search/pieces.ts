import { searchTextOf } from '#/core/text/searchTextOf';

type Piece = { text: string; start: number; found: boolean };

/** Splits a text into the words that were found and the rest, ignoring case and accents. */
export const pieces = (text: string, words: string[]): Piece[] => {
  const wanted = words.map((word) => searchTextOf(word.trim())).filter(Boolean);
  const lower = searchTextOf(text);
  const result: Piece[] = [];
  const add = (start: number, end: number, found: boolean) => {
    if (end > start) result.push({ text: text.slice(start, end), start, found });
  };
  let done = 0;
  while (done < text.length) {
    const next = wanted
      .map((word) => ({ at: lower.indexOf(word, done), length: word.length }))
      .filter(({ at }) => at >= 0)
      .sort((a, b) => a.at - b.at || b.length - a.length)[0];
    if (!next) break;
    add(done, next.at, false);
    add(next.at, next.at + next.length, true);
    done = next.at + next.length;
  }
  add(done, text.length, false);
  return result;
};
