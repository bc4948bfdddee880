import { createInternetJudge } from './internetCheck';

test('three addresses without an answer mean no Internet, two with one mean it is there', () => {
  const judge = createInternetJudge();
  const hear = (address: string, lossRate: number, pingOk = true) => judge({ address, lossRate, pingOk });
  expect([hear('a', 100), hear('a', 100), hear('b', 100), hear('c', -1, false)]).toEqual(Array(4).fill(undefined));
  expect(hear('c', 100, false)).toBe(false);
  expect([hear('a', 50), hear('a', 0), hear('b', 100)]).toEqual(Array(3).fill(undefined));
  expect(hear('b', 0)).toBe(true);
});
