import type { GroupId } from '#/services/cloud/cloudCall';

const STEP = 5 * 60000;
const HOUR = 12 * STEP;

/** The cloud adds a point every five minutes. */
export const TREND_INTERVAL_MS = STEP;

/** A span of a network's day, as the cloud's statistics want it. */
export type DayQuery = { buildingId: GroupId; startDate: number; endDate: number; type?: 'day' };

export type Span = { start: number; end: number };
export type Reading = { time: number; values: number[] };

/** Returns the last 24 hours, in milliseconds. */
export const lastDay = (end = Date.now()): Span => ({ start: end - 24 * HOUR, end });

/**
 * Fills gaps in a day of readings with zeros, so that there is one reading every five minutes. Drops readings of other
 * days.
 */
export const fillDay = (readings: Reading[], { start, end }: Span): Reading[] => {
  // One wrong clock would stretch the day to years.
  const validReadings = readings.filter(({ time }) => time > start - HOUR && time < end + HOUR);
  const [firstReading] = validReadings;
  const lastReading = validReadings.at(-1);
  if (!firstReading || !lastReading) return [];
  const emptyReading = (time: number) => ({ time, values: firstReading.values.map(() => 0) });

  const day: Reading[] = [];
  for (let time = firstReading.time - STEP; time >= start; time -= STEP) day.unshift(emptyReading(time));
  for (const [index, reading] of validReadings.entries()) {
    day.push(reading);
    const nextTime = validReadings[index + 1]?.time ?? reading.time;
    // Readings come a little early or late.
    for (let time = reading.time + STEP; time < nextTime - STEP / 2; time += STEP) day.push(emptyReading(time));
  }
  for (let time = lastReading.time + STEP; time <= end; time += STEP) day.push(emptyReading(time));
  return day;
};
