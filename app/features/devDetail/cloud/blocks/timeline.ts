import dayjs from 'dayjs';
import { dayPattern } from '#/core/helpers/format';
import type { OnOff } from './deviceFigures';

type Segment = { isOn: boolean; share: number };

export const HOUR = 3600000;

/** By its `onlineStatus`. In any other state, such as "Unauthorized", the cloud can't tell. */
export const isThere: Record<string, boolean | undefined> = { ON: true, OFF: false, NEVER_ONLINE: false };

/**
 * How long the device was there and away between `begin` and `end`, as shares of that time. Nothing when nobody can tell:
 * without events it was as it is now, if that is known.
 */
export const segmentsOf = (
  historys: OnOff[] | null | undefined,
  begin: number,
  end: number,
  isOnNow: boolean | undefined,
): Segment[] => {
  if (!historys) return [{ isOn: false, share: 1 }];
  const [first] = historys;
  let isOn = first ? first.type !== 'ON' : isOnNow;
  if (isOn === undefined) return [];
  let from = begin;
  const segments: Segment[] = [];
  const add = (until: number) => {
    // What was before, or has no time, takes no room.
    const to = Math.min(Math.max(from, until || 0), end);
    if (to > from) segments.push({ isOn: !!isOn, share: (to - from) / (end - begin) });
    from = to;
  };
  for (const { type, updateTime } of historys) {
    add(updateTime);
    isOn = type === 'ON';
  }
  add(end);
  return segments;
};

const LABEL_COUNT = 7;

/** The times under the bar, on the phone's clock. */
export const labelsOf = (begin: number, end: number): string[] =>
  Array.from({ length: LABEL_COUNT }, (_, at) =>
    dayjs(begin + ((end - begin) / LABEL_COUNT) * at).format(end - begin > 24 * HOUR ? dayPattern('M-DD') : 'HH:00'),
  );
