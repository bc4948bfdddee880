import dayjs from 'dayjs';
import { getDayBerfore } from './spare';
import { formatTimezoneTime, getSpecificTZDateTime, getUserExpectTimeModify } from './timezone';

const at = Date.parse;

test.each([
  [at('2024-03-31T00:59:00Z'), 'Europe/Paris', '2024-03-31 01:59'],
  [at('2024-03-31T01:00:00Z'), 'Europe/Paris', '2024-03-31 03:00'],
  [at('2024-10-27T00:30:00Z'), 'Europe/Paris', '2024-10-27 02:30'],
  [at('2024-10-27T01:30:00Z'), 'Europe/Paris', '2024-10-27 02:30'],
  [at('2024-01-01T13:00:00Z'), 'AET', '2024-01-02 00:00'],
  [at('2024-06-30T18:30:00Z'), 'Asia/Kolkata', '2024-07-01 00:00'],
  [at('2024-06-30T18:30:00Z'), 'GMT+08:00', '2024-07-01 02:30'],
  [at('2024-06-30T18:30:00Z'), 'GMT-03:30', '2024-06-30 15:00'],
  [0, 'America/New_York', '1969-12-31 19:00'],
  [0, '', '0000-00-00 00:00'],
  [undefined, '', '0000-00-00 00:00'],
])('%p in %p reads %p', (time, zone, text) => {
  expect(formatTimezoneTime(time, zone, 'String')).toBe(text);
  const [date, clock] = text.split(' ');
  expect(formatTimezoneTime(time, zone)).toEqual({ date, time: clock });
});

test('without a zone, or with an unknown one, the phone’s clock counts', () => {
  const time = at('2024-06-30T18:30:00Z');
  const phoneTimeText = dayjs(time).format('YYYY-MM-DD HH:mm');
  expect(formatTimezoneTime(time, '', 'String')).toBe(phoneTimeText);
  expect(formatTimezoneTime(time, 'Nowhere/Else', 'String')).toBe(phoneTimeText);
  expect(formatTimezoneTime('2024-06-30 18:30', '', 'String')).toBe('2024-06-30 18:30');
});

test('a time picked on the phone means the same clock time in the zone, whenever the clocks change', () => {
  for (const zone of ['Europe/Paris', 'America/New_York', 'Australia/Sydney', 'GMT+08:00']) {
    for (const pickedTime of [
      '2024-01-15 12:00',
      '2024-03-30 23:00',
      '2024-03-31 12:00',
      '2024-07-15 12:00',
      '2024-11-03 12:00',
    ]) {
      const moment = getUserExpectTimeModify(dayjs(pickedTime).valueOf(), zone);
      expect([zone, formatTimezoneTime(moment, zone, 'String')]).toEqual([zone, pickedTime]);
    }
  }
  expect(getUserExpectTimeModify(0, 'Europe/Paris')).toBe(0);
  expect(getUserExpectTimeModify(5, '')).toBe(5);
});

test('today and yesterday are the zone’s', () => {
  jest.useFakeTimers({ now: at('2024-03-01T11:30:00Z') });
  expect(getDayBerfore('Pacific/Auckland')).toBe('20240301');
  expect(getDayBerfore('Pacific/Honolulu')).toBe('20240229');
  expect(getSpecificTZDateTime('Pacific/Auckland')).toBe('2024-03-02T00:30:00+13:00');
  expect(getSpecificTZDateTime()).toBe(at('2024-03-01T11:30:00Z'));
  jest.useRealTimers();
});
