import type { TestRecord } from './siteTestRun';

const lows = [1, 6, 11];
const highs = [36, 52, 60, 149, 157, 165];

/** The channels that the test measures. */
export const testChannels = [...lows, ...highs];

/** In percent; undefined as long as the channel was not measured. */
export const rateAt = ({ channelMap }: TestRecord, channel: number): number | undefined =>
  Number(channelMap?.[channel]) || undefined;

/** A crowded room has up to four access points, and each needs a channel for itself. */
export const CHANNELS_NEEDED = 4;

/** How many channels of the 5 GHz band were measured. */
export const measuredHighs = (record: TestRecord): number => highs.filter((channel) => rateAt(record, channel)).length;
