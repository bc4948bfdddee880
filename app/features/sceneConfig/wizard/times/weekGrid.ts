import { type Weekday, type WeekSchedule, weekdayEn } from '#/core/helpers/weekday';

/** The chosen hours of each day, from 0 to 23. */
export type WeekHours = Record<Weekday, number[]>;

const [sunday, ...others] = weekdayEn;
export const week: Weekday[] = [...others, sunday];

/** The borders of the hours. A day ends a minute before midnight. */
export const timeMarks = [...Array.from({ length: 24 }, (_, hour) => `${`${hour}`.padStart(2, '0')}:00`), '23:59'];
export const allHours = timeMarks.slice(0, -1).map((_, hour) => hour);

const byDay = <T>(of: (day: Weekday) => T) =>
  Object.fromEntries(week.map((day) => [day, of(day)])) as Record<Weekday, T>;

export const wholeWeek = (): WeekHours => byDay(() => allHours);
export const noTimes = (): WeekHours => byDay(() => []);

const minutesOf = (time: string) => {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
};

/** Returns the hours that a schedule covers, even if only partly. */
export const hoursOf = (schedule: WeekSchedule): WeekHours =>
  byDay((day) =>
    allHours.filter((hour) =>
      schedule[day]?.some(([start, end]) => minutesOf(start) < (hour + 1) * 60 && minutesOf(end) > hour * 60),
    ),
  );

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
  const known = hoursOf(before);
  const days = week.flatMap((day) => {
    const isSame = `${known[day]}` === `${hours[day]}`;
    const periods = isSame ? (before[day] ?? []) : periodsOf(hours[day]);
    return periods.length ? [[day, periods] as const] : [];
  });
  return Object.fromEntries(days);
};

export const isAlways = (hours: WeekHours): boolean => week.every((day) => hours[day].length === allHours.length);
export const isNever = (hours: WeekHours): boolean => week.every((day) => !hours[day].length);
