import { figureOf } from './figureOf';

test('what is no number is no figure', () => {
  expect([42.5, 0, '42', ' 7 '].map(figureOf)).toEqual([42.5, 0, 42, 7]);
  for (const none of [undefined, null, '', ' ', '-', 'NaN', Number.NaN, {}, []]) expect(figureOf(none)).toBeUndefined();
});
