import { figureOf } from './figureOf';

test('numbers and their digits are figures, anything else isn’t', () => {
  expect([42.5, 0, '42', ' 7 '].map(figureOf)).toEqual([42.5, 0, 42, 7]);
  for (const none of [undefined, null, '', ' ', '-', 'NaN', Number.NaN, {}, []]) expect(figureOf(none)).toBeUndefined();
});
