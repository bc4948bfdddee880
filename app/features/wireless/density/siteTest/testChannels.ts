import { busyTone } from '../busy';
import type { TestRecord } from './followTest';

const lows = [1, 6, 11];
const highs = [36, 52, 60, 149, 157, 165];

/** The channels that the test measures. */
export const testChannels = [...lows, ...highs];

/** How busy it is, in percent; undefined as long as it was not measured. */
export const busyAt = ({ channelMap }: TestRecord, channel: number): number | undefined =>
  Number(channelMap?.[channel]) || undefined;

/** A crowded room has up to four access points, and each needs a channel for itself. */
export const NEEDED = 4;

/** The channels of the 5 GHz band with room for many clients; undefined when none of the band was measured. */
export const freeChannels = (record: TestRecord): number[] | undefined => {
  const measured = highs.filter((channel) => busyAt(record, channel) !== undefined);
  if (!measured.length) return undefined;
  return measured.filter((channel) => busyTone(busyAt(record, channel) ?? 0) === 'success');
};
