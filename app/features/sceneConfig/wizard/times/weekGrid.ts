import { type Weekday, type WeekSchedule, weekdayEn } from '#/core/helpers/weekday';

/** The chosen hours of each day, from 0 to 23. */
export type WeekHours = Record<Weekday, number[]>;

const [sunday, ...otherDays] = weekdayEn;
export const week: Weekday[] = [...otherDays, sunday];

/** The borders of the hours. A day ends a minute before midnight. */
export const timeMarks = [...Array.from({ length: 24 }, (_, hour) => `${`${hour}`.padStart(2, '0')}:00`), '23:59'];
export const allHours = timeMarks.slice(0, -1).map((_, hour) => hour);

const forEachDay = <T>(valueFor: (day: Weekday) => T) =>
  Object.fromEntries(week.map((day) => [day, valueFor(day)])) as Record<Weekday, T>;

export const wholeWeek = (): WeekHours => forEachDay(() => allHours);
export const noTimes = (): WeekHours => forEachDay(() => []);

const minutesOf = (time: string) => {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
};

/** Returns the hours that a schedule covers, even if only partly. */
export const hoursOf = (schedule: WeekSchedule): WeekHours =>
  forEachDay((day) =>
    allHours.filter((hour) =>
      schedule[day]?.some(([start, end]) => minutesOf(start) < (hour + 1) * 60 && minutesOf(end) > hour * 60),
    ),
  );

/** Returns the periods that these hours of a day form, such as 08:00 to 10:00. */
const periodsOf = (hours: number[]): [string, string][] =>
  hours
    .filter((hour) => !hours.includes(hour - 1))
    .map((first) => {
      let end = first + 1;
      while (hours.includes(end)) end++;
      return [timeMarks[first] as string, timeMarks[end] as string];
    });

/** Returns the schedule for these hours. Unchanged days keep their periods, which may begin at any minute. */
export const scheduleOf = (hours: WeekHours, before: WeekSchedule = {}): WeekSchedule => {
  const hoursBefore = hoursOf(before);
  const schedule: WeekSchedule = {};
  for (const day of week) {
    const isUnchanged = `${hoursBefore[day]}` === `${hours[day]}`;
    const periods = isUnchanged ? (before[day] ?? []) : periodsOf(hours[day]);
    if (periods.length) schedule[day] = periods;
  }
  return schedule;
};

export const isAlways = (hours: WeekHours): boolean => week.every((day) => hours[day].length === allHours.length);
export const isNever = (hours: WeekHours): boolean => week.every((day) => !hours[day].length);
