import dayjs from 'dayjs';
import { dayPattern } from '#/core/helpers/format';
import type { OnOff } from './deviceFigures';

type Segment = { isOn: boolean; share: number };

export const HOUR_MS = 3600000;

/** Whether a device is online, by its `onlineStatus`. In other states, such as "Unauthorized", that isn't known. */
export const onlineByState: Record<string, boolean | undefined> = { ON: true, OFF: false, NEVER_ONLINE: false };

/**
 * Returns when the device was online and offline between `begin` and `end`, as shares of that time, one after the
 * other. `historys`: the times at which it went online or offline. If the list is empty, the device has always been as
 * it is now (`isOnNow`); returns [] if that isn't known. Without a list, it counts as offline all the time.
 */
export const segmentsOf = (
  historys: OnOff[] | null | undefined,
  begin: number,
  end: number,
  isOnNow: boolean | undefined,
): Segment[] => {
  if (!historys) return [{ isOn: false, share: 1 }];
  const [firstEvent] = historys;
  // The first event changed the state that the device had before.
  let isOn = firstEvent ? firstEvent.type !== 'ON' : isOnNow;
  if (isOn === undefined) return [];
  let segmentBegin = begin;
  const segments: Segment[] = [];
  const addSegment = (until: number) => {
    // Events before `begin` or without a time take no room.
    const segmentEnd = Math.min(Math.max(segmentBegin, until || 0), end);
    if (segmentEnd > segmentBegin) segments.push({ isOn: !!isOn, share: (segmentEnd - segmentBegin) / (end - begin) });
    segmentBegin = segmentEnd;
  };
  for (const { type, updateTime } of historys) {
    addSegment(updateTime);
    isOn = type === 'ON';
  }
  addSegment(end);
  return segments;
};

const LABEL_COUNT = 7;

/** Returns the times under the bar, on the phone's clock. */
export const labelsOf = (begin: number, end: number): string[] =>
  Array.from({ length: LABEL_COUNT }, (_, index) =>
    dayjs(begin + ((end - begin) / LABEL_COUNT) * index).format(
      end - begin > 24 * HOUR_MS ? dayPattern('M-DD') : 'HH:00',
    ),
  );
