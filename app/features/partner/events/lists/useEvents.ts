import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import { demandList } from '#/services/cloud/cloudCall';
import { type EventFamily, getScheduleList } from '../eventCalls';
import { type ShownSchedule, withTimes } from '../eventTimes';

export const EVENTS_KEY = 'partner events';

type Events = {
  list: ShownSchedule[];
  /** The number of visitors of all events. */
  visitorCount: number;
  /** The number of events that had visitors. */
  visitedCount: number;
};

/** An organiser's events of one family, in the cloud's order. */
export const useEvents = (userId: string, family: EventFamily) =>
  useRead<Events>([EVENTS_KEY, userId, family], async () => {
    const { data, punchUserCount = 0, valuableMeetingCount = 0 } = await ensureSuccess(getScheduleList(userId, family));
    return { list: demandList(data).map(withTimes), visitorCount: punchUserCount, visitedCount: valuableMeetingCount };
  });
