import { markCount, moveThumb, share, snap, thumbAt } from './sliderMath';
import { pressableButtons, stepped, typedNumber } from './stepperMath';

test('a slider moves in whole steps from its least value, and reaches its greatest', () => {
  const tens = { min: 0, max: 10, step: 3 };
  expect([-4, 1, 2, 9.2, 9.8, 44].map((v) => snap(v, tens))).toEqual([0, 0, 3, 9, 10, 10]);
  expect(snap(0.71, { min: 0.1, max: 1, step: 0.2 })).toBe(0.7);
  expect([1, 3.5, 9].map((v) => share(v, { min: 1, max: 6, step: 1 }))).toEqual([0, 0.5, 1]);
  expect([markCount({ min: 1, max: 6, step: 1 }), markCount(tens)]).toEqual([6, 5]);
});

test('a touch moves the thumb under it, else the nearer one, and no thumb passes the other', () => {
  const touches = [
    { at: 55, thumbs: [50, 90], thumb: 0 },
    { at: 84, thumbs: [50, 90], thumb: 1 },
    { at: 10, thumbs: [50, 90], thumb: 0 },
    { at: 72, thumbs: [50, 90], thumb: 1 },
    // Both thumbs are in one place: only the direction of the drag can tell.
    { at: 52, thumbs: [50, 50], thumb: undefined },
    { at: 95, thumbs: [50, 50], thumb: 1 },
  ] as const;
  for (const { at, thumbs, thumb } of touches) expect(thumbAt(at, thumbs, 24)).toBe(thumb);
  expect(moveThumb([2, 6], 0, 9)).toEqual([6, 6]);
  expect(moveThumb([2, 6], 1, 1)).toEqual([2, 2]);
});

test.each([
  { value: '', change: 'decrease', step: 1, gives: 1 },
  { value: '', change: 'increase', step: 1, gives: 1 },
  { value: '', change: 'increase', step: 5, gives: 5 },
  { value: 9, change: 'increase', step: 5, gives: 10 },
  { value: 3, change: 'input', typed: '0', step: 1, gives: 1 },
  { value: 3, change: 'input', typed: '99', step: 1, gives: 10 },
  { value: 3, change: 'input', typed: 'x', step: 1, gives: '' },
] as const)('a stepper from 1 to 10 makes $gives of $value by $change', ({ value, change, step, gives, ...more }) => {
  expect(stepped(value, change, { min: 1, max: 10, step }, 'typed' in more ? more.typed : '')).toBe(gives);
});

test.each([
  ['12', '12'],
  ['2.', '2'],
  ['2.5', '2'],
  ['.5', ''],
  ['-5', '-5'],
  ['1.200', '1200'],
  ['1 200', '1200'],
  ['1e3', undefined],
  ['3 rooms', undefined],
])('%s is typed into a stepper', (text, number) => expect(typedNumber(text)).toBe(number));

test('what the buttons can’t reach can be typed if the form wants to refuse it', () => {
  const limits = { min: 1, max: 10, step: 1, minTyped: 0, maxTyped: 99 };
  expect(['0', '-5', '12', '120'].map((typed) => stepped(3, 'input', limits, typed))).toEqual([0, 0, 12, 99]);
  expect([stepped(0, 'increase', limits), stepped(12, 'decrease', limits)]).toEqual([1, 10]);
  expect([0, 1].map((v) => pressableButtons(v, limits).decrease)).toEqual([false, false]);
  expect([10, 12].map((v) => pressableButtons(v, limits).increase)).toEqual([false, false]);
});

test('a stepper stops at its limits', () => {
  const limits = { min: 1, max: 10, step: 1 };
  expect([1, 5, 10, ''].map((v) => pressableButtons(v, limits))).toEqual([
    { decrease: false, increase: true },
    { decrease: true, increase: true },
    { decrease: true, increase: false },
    { decrease: true, increase: true },
  ]);
});
