import { I18n } from '#/core/text/I18n';

/** The keys of the days, indexed as `Date.getDay()` counts them. */
export const weekdayEn = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'] as const;

export type Weekday = (typeof weekdayEn)[number];

/** The periods of each day, from "HH:mm" to "HH:mm". Days without any are absent. */
export type WeekSchedule = Partial<Record<Weekday, [start: string, end: string][]>>;

export const nameOf = (day: Weekday) => I18n.t(`common.${day}`);

/** Names of the days in the current language, looked up at each read. */
export const weekdayNameMap = Object.defineProperties(
  {},
  Object.fromEntries(weekdayEn.map((day) => [day, { get: () => nameOf(day), enumerable: true }])),
) as Readonly<Record<Weekday, string>>;
