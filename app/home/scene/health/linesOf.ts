import { type Weekday, type WeekSchedule, weekdayNameMap } from '#/core/helpers/weekday';
import { I18n } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import type { SetType } from './healthTimes';
import { dayGroups, type Period, week } from './schedule';

/** "Mon – Fri, Sun" */
export const nameDays = (days: readonly Weekday[]): string => {
  const runs: Weekday[][] = [];
  for (const day of week) {
    if (!days.includes(day)) runs.push([]);
    else if (runs.at(-1)?.push(day) === undefined) runs.push([day]);
  }
  return listed(
    runs
      .flatMap((run) => (run.length > 2 ? [[run[0], run.at(-1)]] : run.map((day) => [day])))
      .map((ends) => ends.map((day) => day && weekdayNameMap[day]).join(' – ')),
  );
};

/** Keeps each period on one line. */
const hoursOf = (periods: Period[]) => listed(periods.map((period) => period.join('\u00a0–\u00a0')));

/**
 * Returns the schedule in words, with one line for days that are alike. Days without Wi-Fi are listed, days without quiet hours
 * aren't.
 */
export const linesOf = (time: WeekSchedule, setType: SetType): string[] =>
  dayGroups(time).flatMap(({ days, periods }) => {
    if (!periods.length && setType) return [];
    const names = days.length === week.length ? I18n.t('guardKid.everyDay') : nameDays(days);
    return [labelled(names, periods.length ? hoursOf(periods) : I18n.t('healtMode.wifiOff'))];
  });
