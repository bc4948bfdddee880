import { formatDateTime } from '#/core/helpers/format';
import { type Weekday, type WeekSchedule, weekdayEn } from '#/core/helpers/weekday';

export type Period = [start: string, end: string];

/** A weekly schedule as the pages pass it on. */
export type HealthTimeRule = { type: 'cycle'; time: WeekSchedule };

const [sunday, ...workdaysAndSaturday] = weekdayEn;
/** The days of a week, from Monday on. */
export const week: Weekday[] = [...workdaysAndSaturday, sunday];

/** Adds periods to those of a day and sorts them. Periods that overlap or touch are merged. */
export const mergeTime = (periods?: Period[], addedPeriods?: Period[]): Period[] | undefined => {
  if (!periods?.length) return addedPeriods;
  if (!addedPeriods?.length) return periods;
  const sortedPeriods = [...periods, ...addedPeriods].sort((a, b) => (`${a}` < `${b}` ? -1 : 1));
  const mergedPeriods: Period[] = [];
  for (const [start, end] of sortedPeriods) {
    const lastPeriod = mergedPeriods.at(-1);
    if (!lastPeriod || start > lastPeriod[1]) mergedPeriods.push([start, end]);
    else if (end > lastPeriod[1]) lastPeriod[1] = end;
  }
  return mergedPeriods;
};

/** Returns a schedule with the periods that `periodsOf` names for each day. */
const scheduleWith = (periodsOf: (day: Weekday) => Period[] | undefined): HealthTimeRule => {
  const days = week.map((day) => [day, periodsOf(day)] as const).filter(([, periods]) => periods?.length);
  return { type: 'cycle', time: Object.fromEntries(days) };
};

/** Returns a schedule with the periods of both. */
export const mergeTimeData = ({ time }: HealthTimeRule, rule: HealthTimeRule): HealthTimeRule =>
  scheduleWith((day) => mergeTime(time[day], rule.time[day]));

/** Replaces the day's period at `index`, or deletes it. */
export const replaceTime = ({ time }: HealthTimeRule, day: Weekday, index: number, period?: Period): HealthTimeRule => {
  const otherPeriods = time[day]?.filter((_, otherIndex) => otherIndex !== index);
  return scheduleWith((weekday) => (weekday === day ? mergeTime(otherPeriods, period && [period]) : time[weekday]));
};

export const isEmpty = ({ time }: HealthTimeRule): boolean => !week.some((day) => time[day]?.length);

/** Groups days with the same periods. Days without any come last. */
export const dayGroups = (time: WeekSchedule): { days: Weekday[]; periods: Period[] }[] => {
  const groups = new Map<string, { days: Weekday[]; periods: Period[] }>();
  for (const day of week) {
    const periods = time[day] ?? [];
    const group = groups.get(`${periods}`) ?? { days: [], periods };
    groups.set(`${periods}`, { periods, days: [...group.days, day] });
  }
  return [...groups.values()].sort((a, b) => Number(!a.periods.length) - Number(!b.periods.length));
};

/** Whether `now`, the time by the home's clock, is in one of the periods. */
export const isNowWithin = (time: WeekSchedule, now: Date): boolean => {
  const clock = formatDateTime(now, 'hh:mm');
  const periods = time[weekdayEn[now.getDay()] ?? 'sun'] ?? [];
  return periods.some(([start, end]) => start <= clock && clock <= end);
};
