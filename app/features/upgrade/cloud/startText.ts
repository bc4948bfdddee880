import dayjs from 'dayjs';
import { formatTimezoneTime, zoneOffset } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';

/** The parts of the day: the hour at which each begins, and what to subtract from its hours. */
const parts = [
  { from: 23, key: 'deviceUpdate.aboutLateNight', less: 12 },
  { from: 19, key: 'deviceUpdate.aboutNight', less: 12 },
  { from: 13, key: 'deviceUpdate.aboutAfternoon', less: 12 },
  { from: 11, key: 'deviceUpdate.aboutNoon', less: 0 },
  { from: 6, key: 'deviceUpdate.aboutMorning', less: 0 },
  { from: 1, key: 'deviceUpdate.aboutEarlyMorning', less: 0 },
  { from: 0, key: 'deviceUpdate.aboutLateNight', less: -12 },
];

/** "around 7 pm". Other languages than English and Chinese count the hours of the whole day: "около 19:00". */
const aboutText = (hour: number): string => {
  if (!/^(en|zh)/.test(I18n.locale)) return I18n.t('deviceUpdate.about', { time: `${hour}:00` });
  const part = parts.find(({ from }) => hour >= from) as (typeof parts)[number];
  return I18n.t(part.key, { hour: hour - part.less });
};

/**
 * Returns a sentence on when an upgrade begins, by the phone's clock, for the international edition; or that it is
 * running.
 */
export const upgradeStatusText = (startTime?: number): string => {
  if (!startTime || startTime <= Date.now()) return I18n.t('deviceUpdate.upgrading');
  const start = dayjs(startTime);
  return I18n.t('deviceUpdate.upgradeTime', {
    day: start.isSame(dayjs(), 'day') ? I18n.t('upgradeNet.today') : start.format('YYYY-MM-DD'),
    hour: aboutText(start.hour()),
  });
};

/**
 * Returns "Project's time: 2026-12-02 02:00" if clocks in the project's time zone show another time than the phone's.
 * The user has chosen the hour by them.
 */
export const projectTimeText = (startTime?: number, zone?: string): string | undefined =>
  startTime && zoneOffset(startTime, zone) !== zoneOffset(startTime)
    ? labelled(I18n.t('devDetail.projectTime'), formatTimezoneTime(startTime, zone ?? null, 'text'))
    : undefined;

const MAX_JOB_AGE_MS = 3 * 24 * 3600 * 1000;

export const isJobOverdue = (startTime?: number): boolean => !!startTime && Date.now() - startTime > MAX_JOB_AGE_MS;

/** Returns "today 3:00", for the domestic edition, where an upgrade begins within a day. */
export const hourText = (startTime: number): string => {
  const start = dayjs(startTime);
  return I18n.t('deviceUpdate.upgradeTime', {
    day: I18n.t(start.isSame(dayjs(), 'day') ? 'upgradeNet.today' : 'upgradeNet.tomorrow'),
    hour: `${start.hour()}:00`,
  });
};
