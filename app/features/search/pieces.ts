import { searchTextOf } from '#/core/text/searchTextOf';

type Piece = { text: string; start: number; isFound: boolean };

/** Splits a text into pieces, so that the words that were searched for can be marked. Ignores case and accents. */
export const piecesOf = (text: string, words: string[]): Piece[] => {
  const foundWords = words.map((word) => searchTextOf(word.trim())).filter(Boolean);
  // Its letters have the same positions as those of `text`.
  const searchText = searchTextOf(text);
  const result: Piece[] = [];
  const add = (start: number, end: number, isFound: boolean) => {
    if (end > start) result.push({ text: text.slice(start, end), start, isFound });
  };
  let end = 0;
  while (end < text.length) {
    const match = foundWords
      .map((word) => ({ index: searchText.indexOf(word, end), length: word.length }))
      .filter(({ index }) => index >= 0)
      .sort((a, b) => a.index - b.index || b.length - a.length)[0];
    if (!match) break;
    add(end, match.index, false);
    add(match.index, match.index + match.length, true);
    end = match.index + match.length;
  }
  add(end, text.length, false);
  return result;
};
