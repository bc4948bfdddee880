import { type Weekday, weekdayEn } from '#/core/helpers/weekday';

export type RestartPlan = {
  isOn: boolean;
  /** As the device writes it; empty when it has none. */
  schedule: string;
};

type Moments = {
  /** "HH:mm" */
  time: string;
  days: Weekday[];
};

/** Before the day begins, and after tuning and upgrades at night. */
export const usualMoments: Moments = { time: '05:00', days: [...weekdayEn] };

const twoDigits = (number: number) => `${number}`.padStart(2, '0');

/** Returns the days of a field such as "1-3,5" or "*". Sunday is 0 and also 7. */
const daysOf = (field: string): Weekday[] | undefined => {
  if (field === '*') return usualMoments.days;
  const dayNumbers = new Set<number>();
  for (const part of field.split(',')) {
    const [, from, to = from] = /^([0-7])(?:-([0-7]))?$/.exec(part) ?? [];
    if (from === undefined) return undefined;
    for (let day = Number(from); day <= Number(to); day++) dayNumbers.add(day % 7);
  }
  return weekdayEn.filter((_, day) => dayNumbers.has(day));
};

/**
 * Returns when a schedule of the form "minute hour * * days" restarts, or undefined for any other, which these pages
 * can't show.
 */
export const momentsOf = (schedule: string): Moments | undefined => {
  const [, minute, hour, field = ''] = /^(\d{1,2}) (\d{1,2}) \* \* (\S+)$/.exec(schedule.trim()) ?? [];
  const days = daysOf(field);
  if (!days?.length || Number(hour) > 23 || Number(minute) > 59) return undefined;
  return { time: `${twoDigits(Number(hour))}:${twoDigits(Number(minute))}`, days };
};

export const scheduleOf = ({ time, days }: Moments): string => {
  const [hour, minute] = time.split(':').map(Number);
  const isDaily = days.length === weekdayEn.length;
  const numbers = weekdayEn.flatMap((day, index) => (days.includes(day) ? index : []));
  return `${minute} ${hour} * * ${isDaily ? '*' : numbers.join()}`;
};

/** Writes a schedule in the same way as these pages do, if they can show it. */
const normalised = (schedule: string) => {
  const moments = momentsOf(schedule);
  return moments ? scheduleOf(moments) : schedule;
};

const isSameSchedule = (schedule: string, otherSchedule: string) => normalised(schedule) === normalised(otherSchedule);

export const isSamePlan = (plan: RestartPlan, otherPlan: RestartPlan): boolean =>
  plan.isOn === otherPlan.isOn && (!plan.isOn || isSameSchedule(plan.schedule, otherPlan.schedule));

/** Returns what the user has changed, or the whole plan if the devices differ. */
export const planChanges = (plan: RestartPlan, before: RestartPlan, isMixed: boolean): Partial<RestartPlan> => {
  const { isOn, schedule } = plan;
  return {
    ...((isMixed || isOn !== before.isOn) && { isOn }),
    ...(isOn && (isMixed || !isSameSchedule(schedule, before.schedule)) && { schedule }),
  };
};
