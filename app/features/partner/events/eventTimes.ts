import { formatTimezoneTime, getUserExpectTimeModify, zoneOffset } from '#/core/helpers/timezone';
import { store } from '#/core/store/store';
import type { WorkshopSchedule } from './eventCalls';

/** An event with its times in the user's time zone. */
export type ShownSchedule = WorkshopSchedule & {
  /** "YYYY-MM-DD" */
  date: string;
  /** "HH:mm" */
  from: string;
  to: string;
  /** "YYYY-MM-DD HH:mm" */
  createTime: string;
  expiredTime: string;
};

/** The user's time zone. If it is empty, the phone's zone applies. */
export const userZone = (): string => store.getState().app.nimboAuth?.timeZone ?? '';

export const timeText = (time: number): string => formatTimezoneTime(time, userZone(), 'String');

/** Adds an event's date and times as texts, in the user's time zone. */
export const withTimes = (event: WorkshopSchedule): ShownSchedule => {
  const start = formatTimezoneTime(event.releaseTime, userZone());
  const end = formatTimezoneTime(event.finnishTime, userZone());
  return {
    ...event,
    date: start.date,
    from: start.time,
    to: end.time,
    createTime: `${start.date} ${start.time}`,
    expiredTime: `${end.date} ${end.time}`,
  };
};

export const isFinished = ({ finnishTime }: WorkshopSchedule): boolean => Date.now() > finnishTime;

/** Returns the moment of a date and time in the user's time zone. */
export const momentOf = (date: string, time: string): number => {
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number);
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return getUserExpectTimeModify(new Date(year, month - 1, day, hours, minutes).getTime(), userZone());
};

/** "Europe/Paris (GMT+01:00)"; empty without a zone. */
export const zoneCaption = (): string => {
  const zone = userZone();
  if (!zone) return '';
  const offset = zoneOffset(Date.now(), zone);
  const part = (number: number) => `${Math.floor(Math.abs(number))}`.padStart(2, '0');
  return `${zone} (GMT${offset < 0 ? '-' : '+'}${part(offset / 60)}:${part(offset % 60)})`;
};
