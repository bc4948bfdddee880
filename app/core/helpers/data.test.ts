import { bytesText, CompareTwoObj, compareVersion, createUuid, formatUnit, parseQueryStrings, randomNum } from './data';

test.each([
  [{ a: [1, { b: null }] }, { a: [1, { b: null }] }, true],
  [{ a: 1, b: undefined }, { a: 1 }, true],
  [{ a: 1 }, { a: '1' }, false],
  [{ a: [1, 2] }, { a: [2, 1] }, false],
  [{ a: [] }, { a: {} }, false],
  [{ a: [1] }, { a: [1, undefined] }, false],
  [{ a: null }, { a: {} }, false],
])('%j equals %j: %p', (a, b, equal) => {
  expect(CompareTwoObj(a, b)).toBe(equal);
  expect(CompareTwoObj(b, a)).toBe(equal);
});

test.each([
  [0, '0', '0\u00a0B'],
  [1023, '1023', '1023\u00a0B'],
  [1536, '1.5K', '1.5\u00a0KB'],
  [1024 * 1024 - 1, '1M', '1\u00a0MB'],
  [5.26 * 1024 ** 3, '5.3G', '5.3\u00a0GB'],
])('%p bytes are %s', (bytes, short, text) => {
  expect([formatUnit(bytes), bytesText(bytes)]).toEqual([short, text]);
});

test('query fields keep what stands behind a second "="', () => {
  expect(parseQueryStrings('https://a.b/c?sn=1&k=x==&empty=')).toEqual({ sn: '1', k: 'x==', empty: '' });
  expect(parseQueryStrings('sn=1&d=2')).toEqual({ sn: '1', d: '2' });
});

test.each([
  ['1.10.0', '1.9.9', 1],
  ['1.2', '1.2.0', 0],
  ['1.2', '1.2.1', -1],
])('version %s against %s', (a, b, sign) => {
  expect(Math.sign(compareVersion(a, b))).toBe(sign);
});

test('random ids and numbers stay in their range', () => {
  expect(createUuid(20, 16)).toMatch(/^[0-9a-f]{20}$/);
  expect(new Set(Array.from({ length: 200 }, () => randomNum(1, 2)))).toEqual(new Set([1, 2]));
});
