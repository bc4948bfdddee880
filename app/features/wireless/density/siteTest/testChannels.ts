import type { TestRecord } from './siteTestRun';

const channels24G = [1, 6, 11];
const channels5G = [36, 52, 60, 149, 157, 165];

/** The channels that the test measures. */
export const testChannels = [...channels24G, ...channels5G];

/** In percent; undefined as long as the channel was not measured. */
export const rateAt = ({ channelMap }: TestRecord, channel: number): number | undefined =>
  Number(channelMap?.[channel]) || undefined;

/** A crowded room has up to four access points, and each needs a channel for itself. */
export const CHANNELS_NEEDED = 4;

/** How many channels of the 5 GHz band were measured. */
export const countMeasured5GChannels = (record: TestRecord): number =>
  channels5G.filter((channel) => rateAt(record, channel)).length;
