import { type Weekday, weekdayEn } from '#/core/helpers/weekday';

export type RestartPlan = {
  isOn: boolean;
  /** "HH:mm" */
  time: string;
  days: Weekday[];
};

/** At night, when nobody minds. */
const usual: Omit<RestartPlan, 'isOn'> = { time: '03:00', days: [...weekdayEn] };

const twoDigits = (number: number) => `${number}`.padStart(2, '0');

/** "1-3,5" or "*"; Sunday is 0 and also 7. */
const daysOf = (field: string): Weekday[] | undefined => {
  if (field === '*') return usual.days;
  const found = new Set<number>();
  for (const part of field.split(',')) {
    const [, from, to = from] = /^([0-7])(?:-([0-7]))?$/.exec(part) ?? [];
    if (from === undefined) return undefined;
    for (let day = Number(from); day <= Number(to); day++) found.add(day % 7);
  }
  return weekdayEn.filter((_, day) => found.has(day));
};

/** The device's "minute hour * * days"; the usual time when it has none, or one that these pages can't show. */
export const planOf = (isOn: boolean, schedule = ''): RestartPlan => {
  const [, minute, hour, field = ''] = /^(\d{1,2}) (\d{1,2}) \* \* (\S+)$/.exec(schedule.trim()) ?? [];
  const days = daysOf(field);
  if (!days?.length || Number(hour) > 23 || Number(minute) > 59) return { isOn, ...usual };
  return { isOn, time: `${twoDigits(Number(hour))}:${twoDigits(Number(minute))}`, days };
};

export const scheduleOf = ({ time, days }: RestartPlan): string => {
  const [hour, minute] = time.split(':').map(Number);
  const isDaily = days.length === weekdayEn.length;
  const numbers = weekdayEn.flatMap((day, at) => (days.includes(day) ? at : []));
  return `${minute} ${hour} * * ${isDaily ? '*' : numbers.join()}`;
};

export const isSamePlan = (one: RestartPlan, other: RestartPlan): boolean =>
  one.isOn === other.isOn && (!one.isOn || scheduleOf(one) === scheduleOf(other));
