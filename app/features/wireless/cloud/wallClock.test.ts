/*
 * Checks the default time of a scan and the text for a zone, with the clock set to fixed moments.
 */
import { formatTimezoneTime, getUserExpectTimeModify } from '#/core/helpers/timezone';
import { nextNight, wallClock, zoneText } from './wallClock';

afterEach(() => void jest.useRealTimers());

// In New York 12:00Z is 08:00, past three, so the night is tomorrow's; 06:30Z is 02:30, so it is
// today's. In Tokyo 23:30Z is already 08:30 on the 16th, which gives the 17th.
test.each([
  ['2026-07-15T12:00:00Z', 'America/New_York', '2026-07-16 03:00'],
  ['2026-07-15T23:30:00Z', 'Asia/Tokyo', '2026-07-17 03:00'],
  ['2026-07-15T06:30:00Z', 'America/New_York', '2026-07-15 03:00'],
  ['2026-12-31T20:00:00Z', 'GMT+08:00', '2027-01-02 03:00'],
])('at %s the next night in %s begins its scan at %s there', (current, zone, night) => {
  jest.useFakeTimers({ now: Date.parse(current) });
  const moment = getUserExpectTimeModify(nextNight(zone).getTime(), zone);
  expect(moment).toBeGreaterThan(Date.now());
  expect(formatTimezoneTime(moment, zone, 'String')).toBe(night);
  // The picker shows this time when it is opened again.
  expect(wallClock(moment, zone)).toEqual(nextNight(zone));
});

test('a zone is shown with its present offset', () => {
  // In July Paris has summer time, hence +02:00.
  jest.useFakeTimers({ now: Date.parse('2026-07-15T12:00:00Z') });
  expect(zoneText('Europe/Paris')).toBe('Europe/Paris(GMT+02:00)');
  expect(zoneText('GMT+08:00')).toBe('GMT+08:00');
});
