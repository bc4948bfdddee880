import dayjs from 'dayjs';
import { getUserExpectTimeModify } from '#/core/helpers/timezone';
import type { GroupId } from '#/services/cloud/cloudCall';
import { intervalOf, slotsOf, startJob, type UpgradeHourSlot, worstHourOf } from './cloudUpgradeApi';

// The international cloud upgrades all recommended devices together, and takes the hour by the clock of a time zone.

/**
 * Has the cloud upgrade all devices for which it recommends new firmware. `hour`: from 0 to 23 on the day `beginDate`
 * ("YYYY-MM-DD"); -1: at once.
 */
export const updateAllIn = (groupId: GroupId, onlineOnly = true, hour = -1, beginDate = '', timeZoneId = '') => {
  const day = dayjs(beginDate || undefined).startOf('day');
  const schedule = { ...intervalOf(hour), beginDate: getUserExpectTimeModify(day.valueOf(), timeZoneId), timeZoneId };
  return startJob({
    groupId,
    status: onlineOnly ? 'ON' : undefined,
    schedule: hour >= 0 && hour < 24 ? schedule : undefined,
  });
};

/**
 * Returns the hours of a day that can be chosen for an upgrade; of today only those that are left. `current` as
 * "YYYY-MM-DD HH:mm"; from 23:00 on there are none. Only an hour of the night is recommended.
 */
export const createUpgradeSchedule = (current: string, chosenDay?: string) => {
  const hour = Number(current.slice(11, 13));
  const dayOfMonth = dayjs().date();
  const quietHour = (dayOfMonth % 3) + 2;
  const bestHour = chosenDay ? quietHour : hour + 1;
  const worstHour = worstHourOf(dayOfMonth);
  const today: UpgradeHourSlot[] = slotsOf(
    (chosenDay ?? current).slice(0, 10),
    chosenDay ? 0 : hour + 1,
    23,
    Math.min(bestHour, quietHour),
    worstHour,
  );
  return { today, bestHour, worstHour };
};
