import { demandFreeNumber } from './ssidNumbers';

const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1);

test.each([
  ['the lowest one', [3, 8], 8, true, 1],
  ['not the guests’', upTo(7), 16, true, 9],
  ['the guests’, if that is like any other', upTo(7), 8, false, 8],
])('a new Wi-Fi gets a free number: %s', (_, takenNumbers, most, hasGuestNumber, number) => {
  expect(demandFreeNumber(takenNumbers, most, hasGuestNumber)).toBe(number);
});

test.each([
  ['only for guests', upTo(7)],
  ['at most 8', upTo(8)],
])('a new Wi-Fi never gets a number above the limit: %s', (reason, takenNumbers) => {
  expect(() => demandFreeNumber(takenNumbers, 8)).toThrow(reason);
});
