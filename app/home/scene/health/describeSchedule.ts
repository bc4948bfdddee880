import { type Weekday, type WeekSchedule, weekdayNameMap } from '#/core/helpers/weekday';
import { I18n } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import { QUIET_HOURS, type SetType } from './kinds';
import { dayGroups, type Period, week } from './schedule';

/** Names days that follow one another: three or more by the first and the last, such as "Mon – Fri". */
const nameRun = (days: Weekday[]): string[] => {
  const names = days.map((day) => weekdayNameMap[day]);
  return names.length > 2 ? [`${names[0]} – ${names.at(-1)}`] : names;
};

/** Names days in a list such as "Mon – Fri, Sun". */
export const nameDays = (days: readonly Weekday[]): string => {
  const runs: Weekday[][] = [[]];
  for (const day of week) {
    if (days.includes(day)) runs.at(-1)?.push(day);
    else runs.push([]);
  }
  return listed(runs.flatMap(nameRun));
};

/** Keeps each period on one line. */
const hoursOf = (periods: Period[]) => listed(periods.map((period) => period.join('\u00a0–\u00a0')));

/**
 * Returns a schedule as lines such as "Mon – Fri: 06:00 – 22:00", one for all days with the same hours. Days without
 * Wi-Fi are listed, too, days without quiet hours aren't.
 */
export const describeSchedule = (time: WeekSchedule, setType: SetType): string[] =>
  dayGroups(time).flatMap(({ days, periods }) => {
    if (!periods.length && setType === QUIET_HOURS) return [];
    const names = days.length === week.length ? I18n.t('guardKid.everyDay') : nameDays(days);
    return [labelled(names, periods.length ? hoursOf(periods) : I18n.t('healtMode.wifiOff'))];
  });
