import dayjs from 'dayjs';
import { useRef, useState } from 'react';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import { demandList } from '#/services/cloud/cloudCall';
import { getScheduleStatistics, getTavrinPeriodCount } from '../eventCalls';
import { EVENTS_KEY } from '../lists/useEvents';

const PAGE_SIZE = 10;
const POLL_INTERVAL_MS = 5000;

/**
 * Reads an event's visitors as far as the user has scrolled, and keeps them up to date. `readOn` reads the next ones.
 */
export const useAttendance = (userId: string, workshopCode: string) => {
  const pages = useRef(1);
  const [isLoadingMore, setLoadingMore] = useState(false);
  const query = useRead(
    [EVENTS_KEY, 'attendance', userId, workshopCode],
    async () => {
      // Read all pages at once: new visitors appear at the top and would move others to the next page.
      const { data, count = 0 } = await ensureSuccess(
        getScheduleStatistics(userId, workshopCode, pages.current * PAGE_SIZE, 1),
      );
      return { list: demandList(data), count };
    },
    POLL_INTERVAL_MS,
  );
  const readOn = async () => {
    const { list = [], count = 0 } = query.data ?? {};
    const areAllRead = list.length >= count;
    // The last page was asked for, but could not be read. The next poll tries it again.
    const isPageMissing = list.length < pages.current * PAGE_SIZE;
    if (isLoadingMore || areAllRead || isPageMissing) return;
    pages.current++;
    setLoadingMore(true);
    await query.refetch();
    setLoadingMore(false);
  };
  return { ...query, readOn: () => void readOn(), isLoadingMore };
};

/** Counts today's visitors of an organiser's events where branded kits are handed out. */
export const useKitVisitorsToday = (userId: string) =>
  useRead([EVENTS_KEY, 'today', userId], () =>
    getTavrinPeriodCount(userId, dayjs().startOf('day').valueOf(), Date.now()),
  );
