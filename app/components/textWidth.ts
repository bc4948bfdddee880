import { useWindowDimensions } from 'react-native';
import { usePageWidth } from './pageWidth';
import { type } from './theme';

type Letters = { fontSize: number; fontWeight?: unknown };

/** Widths of unusually narrow or wide letters, as shares of the font size. */
const widths = new Map(
  Object.entries({
    "ijlı'": 0.22,
    ' ftIìí-.,:()!/': 0.3,
    r: 0.33,
    гтуэь: 0.46,
    cksvxyzçşJзксхч: 0.5,
    мцыюMwЮ: 0.74,
    'mжфWшщЖФШЩ@%': 0.83,
  }).flatMap(([letters, width]) => [...letters].map((letter) => [letter, width] as const)),
);

/** Thai and Burmese signs above or below a letter. */
const COMBINING_MARK = /[\u0E31\u0E34-\u0E3A\u0E47-\u0E4E\u102D-\u1030\u1032-\u103A\u103D\u103E]/;

/** Scripts in which a line may break between any two syllables. */
const UNSPACED = /[\u0E00-\u0E7F\u1000-\u109F\u2E80-\uFFFF]/;

const widthOf = (letter: string): number => {
  if (COMBINING_MARK.test(letter)) return 0;
  if (letter > '\u2E80') return 1;
  if (letter >= '\u1000' && letter < '\u10A0') return 0.8;
  return widths.get(letter) ?? (letter === letter.toLowerCase() ? 0.556 : 0.68);
};

/** Estimates a text's width on one line, within a few percent: phones can't measure it before they have drawn it. */
export const textWidth = (text: string, { fontSize, fontWeight }: Letters = type.note): number =>
  [...text].reduce((sum, letter) => sum + widthOf(letter), 0) *
  fontSize *
  (fontWeight && fontWeight !== '400' ? 1.07 : 1);

/** Returns the width that a text needs to break only between words. */
export const roomFor = (text: string, letters: Letters) =>
  Math.max(...text.split(/[\s-]+/).map((word) => textWidth(word, letters) / (UNSPACED.test(word) ? 2 : 1)));

type Grid = {
  /** The part of the page's width beside the grid. */
  around: number;
  /** The part of each place's width beside its text. */
  inside: number;
  letters?: Letters;
};

/**
 * Returns whether a text fits on `lines` lines of this width without breaking a word. Scripts without spaces, such as
 * Chinese, may break anywhere.
 */
export const fits = (text: string, width: number, lines: number, letters?: Letters): boolean => {
  let lineCount = 1;
  /** Where the last word ends on its line. */
  let wordEnd = 0;
  for (const word of text.split(' ')) {
    const wordWidth = textWidth(word, letters);
    if (UNSPACED.test(word)) {
      lineCount += Math.floor((wordEnd + wordWidth) / width);
      wordEnd = (wordEnd + wordWidth) % width;
    } else {
      if (wordWidth > width) return false;
      const isOnNextLine = wordEnd + wordWidth > width;
      if (isOnNextLine) lineCount++;
      wordEnd = isOnNextLine ? wordWidth : wordEnd + wordWidth;
    }
    wordEnd += textWidth(' ', letters);
  }
  return lineCount <= lines;
};

/** The width of one of so many places in a row. */
export const partOf = (columns: number) => `${Math.floor(1000 / columns) / 10}%` as const;

/** Returns how many places with these texts fit side by side: `most`, or fewer if a word would break. */
export const useColumns = (texts: string[], most: number, { around, inside, letters = type.note }: Grid): number => {
  const width = usePageWidth();
  const { fontScale } = useWindowDimensions();
  const room = Math.max(0, ...texts.map((text) => roomFor(text, letters))) * fontScale + inside;
  return Math.max(2, Math.min(most, Math.floor((width - around) / (room + 0.5))));
};

/** Returns the width that each place in a row needs so that no word breaks, or undefined if they don't all fit. */
export const useLeastWidths = (
  places: { text: string; letters: Letters }[],
  { around, inside }: Pick<Grid, 'around' | 'inside'>,
): number[] | undefined => {
  const width = usePageWidth();
  const { fontScale } = useWindowDimensions();
  const needed = places.map(({ text, letters }) => Math.ceil(roomFor(text, letters) * fontScale + inside));
  const total = needed.reduce((sum, leastWidth) => sum + leastWidth, around);
  return total > width ? undefined : needed;
};
