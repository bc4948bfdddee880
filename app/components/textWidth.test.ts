/*
 * Checks the width estimate against measured widths, then roomFor and fits, which build on it.
 */
import { fits, roomFor, textWidth } from './textWidth';

// As a browser measures them, in the style of a note.
test.each([
  ['Acceptance', 62.7],
  ['Restablecer', 64],
  ['Перезагрузка', 75],
  ['güncelleme', 61],
  ['อัปเกรดเฟิร์มแวร์', 81],
  ['网络诊断', 48],
])('%s is about %d wide', (text, width) => {
  // The error is relative, so long and short words are held to the same 8 percent.
  expect(Math.abs(textWidth(text) / width - 1)).toBeLessThan(0.08);
});

test('a text needs room for its longest word, or for half of what may break anywhere', () => {
  expect(roomFor('Плановая перезагрузка', { fontSize: 12 })).toBe(textWidth('перезагрузка'));
  expect(roomFor('网络诊断', { fontSize: 12 })).toBe(24);
});

// Six Chinese letters of 12 are 72 wide: 40 gives floor(72 / 40) + 1 = 2 lines, 30 gives 3.
test.each<[string, number, number, boolean]>([
  ['Traffic, last 24 hours', 130, 1, true],
  ['Traffic, last 24 hours', 100, 1, false],
  ['Traffic, last 24 hours', 70, 2, true],
  ['Перезагрузка', 60, 2, false],
  ['网络诊断网络', 40, 2, true],
  ['网络诊断网络', 30, 2, false],
])('%s within %d on %d lines: %s', (text, width, lines, expected) => {
  expect(fits(text, width, lines)).toBe(expected);
});
