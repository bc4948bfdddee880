import type { WeekSchedule } from '#/core/helpers/weekday';
import type { SceneBusinessItem, SsidSchedule } from '#/model/scene/config/SceneWorkConfig';
import { alwaysOn } from '#/model/scene/config/sceneDefaults';
import { hoursOf, isAlways, scheduleOf, type WeekHours, wholeWeek } from './weekGrid';

const OWN_SCHEDULE = 'SELF_DEFINED';

const hasTimes = (tmngt?: SsidSchedule): tmngt is SsidSchedule => !!tmngt && tmngt.tmmode !== 'all';

const scheduleIn = (tmngt?: SsidSchedule): WeekSchedule => (hasTimes(tmngt) ? { ...tmngt.ssidTmngInfo } : {});

/** Returns the hours in which the Wi-Fi is on. */
export const hoursOn = (tmngt?: SsidSchedule): WeekHours =>
  hasTimes(tmngt) ? hoursOf(scheduleIn(tmngt)) : wholeWeek();

export const withHours = (tmngt: SsidSchedule | undefined, hours: WeekHours): SsidSchedule =>
  isAlways(hours)
    ? alwaysOn()
    : { tmngtName: OWN_SCHEDULE, tmmode: 'def', ssidTmngInfo: scheduleOf(hours, scheduleIn(tmngt)) };

export const isTimed = ({ tmngt }: Pick<SceneBusinessItem, 'tmngt'>): boolean => hasTimes(tmngt);
