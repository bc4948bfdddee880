import { hoursOn, withHours } from './ssidTimes';
import { hoursOf, noTimes, scheduleOf, wholeWeek } from './weekGrid';

test('hours become periods, and a day ends a minute before midnight', () => {
  const hours = { ...noTimes(), mon: [0, 8, 9, 22, 23] };
  const schedule = scheduleOf(hours);
  expect(schedule).toEqual({
    mon: [
      ['00:00', '01:00'],
      ['08:00', '10:00'],
      ['22:00', '23:59'],
    ],
  });
  expect(hoursOf(schedule)).toEqual(hours);
});

test('an unchanged day keeps its minutes', () => {
  const ssidTmngInfo = { mon: [['08:30', '18:15']], tue: [['08:30', '18:15']] };
  const before = { tmngtName: 'Opening hours', tmmode: 'def', ssidTmngInfo };
  const hours = hoursOn(before);
  expect(hours.mon).toEqual([8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18]);
  expect(withHours(before, { ...hours, tue: [8] }).ssidTmngInfo).toEqual({
    mon: [['08:30', '18:15']],
    tue: [['08:00', '09:00']],
  });
  expect(withHours(before, wholeWeek())).toMatchObject({ tmmode: 'all' });
  expect(hoursOn(undefined)).toEqual(wholeWeek());
});
