import { formatDateTime } from '#/core/helpers/format';
import { type Weekday, type WeekSchedule, weekdayEn } from '#/core/helpers/weekday';

export type Period = [start: string, end: string];

/** A weekly schedule as the pages pass it on. */
export type HealthTimeRule = { type: 'cycle'; time: WeekSchedule };

const [sunday, ...others] = weekdayEn;
export const week: Weekday[] = [...others, sunday];

/** Adds periods to those of a day and sorts them. Periods that overlap or touch are merged. */
export const mergeTime = (had?: Period[], added?: Period[]): Period[] | undefined => {
  if (!had?.length || !added?.length) return had?.length ? had : added;
  const merged: Period[] = [];
  for (const [start, end] of [...had, ...added].sort((a, b) => (`${a}` < `${b}` ? -1 : 1))) {
    const last = merged.at(-1);
    if (!last || start > last[1]) merged.push([start, end]);
    else if (end > last[1]) last[1] = end;
  }
  return merged;
};

const withDays = (periodsOf: (day: Weekday) => Period[] | undefined): HealthTimeRule => {
  const days = week.map((day) => [day, periodsOf(day)] as const).filter(([, periods]) => periods?.length);
  return { type: 'cycle', time: Object.fromEntries(days) };
};

export const mergeTimeData = ({ time }: HealthTimeRule, rule: HealthTimeRule): HealthTimeRule =>
  withDays((day) => mergeTime(time[day], rule.time[day]));

/** Replaces the day's period at `index`, or deletes it. */
export const replaceTime = ({ time }: HealthTimeRule, day: Weekday, index: number, period?: Period): HealthTimeRule => {
  const rest = time[day]?.filter((_, position) => position !== index);
  return withDays((one) => (one === day ? mergeTime(rest, period && [period]) : time[one]));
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

/** `now`: the time by the home's clock. */
export const isNowWithin = (time: WeekSchedule, now: Date): boolean => {
  const clock = formatDateTime(now, 'hh:mm');
  const periods = time[weekdayEn[now.getDay()] ?? 'sun'] ?? [];
  return periods.some(([start, end]) => start <= clock && clock <= end);
};
