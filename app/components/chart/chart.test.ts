import { linePoints, stackSegments, thinLabels, touchedIndex } from './plot';
import { sharesOf, sliceAnchor, sliceAt, slicePath } from './slices';

test('a touch focuses the nearest item and never leaves the data', () => {
  const indexes = [0, 50, 51, 300, 336].map((x) => touchedIndex(x, 336, 24));
  expect(indexes).toEqual([0, 0, 1, 23, 23]);
  expect(touchedIndex(200, 336, 1)).toBe(0);
});

test('labels are thinned by number and by distance, and formatted by their place among the drawn ones', () => {
  const percent = Array.from({ length: 101 }, (_, value) => value);
  expect(thinLabels({ data: percent, minStep: 25 }, 1).map(({ text }) => text)).toEqual(['0', '25', '50', '75', '100']);
  const hours = thinLabels(
    {
      data: Array.from({ length: 9 }, (_, hour) => hour),
      minDistance: 40,
      formatLabel: (hour, index) => `${index}:${hour}`,
    },
    10.875,
  );
  expect(hours).toEqual([
    { index: 0, text: '0:0' },
    { index: 4, text: '1:4' },
    { index: 8, text: '2:8' },
  ]);
});

test('stacked bars and lines follow the running sum and the slots', () => {
  const share = (value: number) => value / 10;
  expect(stackSegments([2, 0, 3], share, 100)).toEqual([
    { y: -20, height: 20 },
    { y: -20, height: 0 },
    { y: -50, height: 30 },
  ]);
  expect(linePoints([5, 10], share, { width: 100, height: 100, xOffset: 0.5 })).toEqual([
    { x: 25, y: -50 },
    { x: 75, y: -100 },
  ]);
});

test('slices run counter-clockwise from the top', () => {
  const ring = { inner: 35, outer: 50 };
  const [firstSlice, secondSlice] = sharesOf([1, 3]);
  expect(firstSlice).toEqual({ start: -0.25, share: 0.25 });
  const { x, y } = sliceAnchor(firstSlice as never, ring, 50);
  expect([x.toFixed(2), y.toFixed(2)]).toEqual(['19.95', '19.95']);
  expect(slicePath(firstSlice as never, ring)).toMatch(/ 0 0 0 .* 0 0 1 /);
  expect(slicePath(secondSlice as never, ring)).toMatch(/ 0 1 0 .* 0 1 1 /);
  const sliceIndexAt = (dx: number, dy: number) => sliceAt(sharesOf([1, 3]), ring, dx, dy);
  expect([
    sliceIndexAt(-30, -30),
    sliceIndexAt(30, -30),
    sliceIndexAt(-42, 3),
    sliceIndexAt(0, 0),
    sliceIndexAt(60, 60),
  ]).toEqual([0, 1, 1, -1, -1]);
  expect(sharesOf([0, 0]).map(({ share }) => share)).toEqual([0.5, 0.5]);
});
