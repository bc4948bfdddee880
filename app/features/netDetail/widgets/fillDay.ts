const STEP = 5 * 60000;
const HOUR = 12 * STEP;

/** The cloud adds a point every five minutes. */
export const TREND_INTERVAL_MS = STEP;

export type Span = { start: number; end: number };
export type Reading = { time: number; values: number[] };

/** The last 24 hours, in milliseconds. */
export const lastDay = (end = Date.now()): Span => ({ start: end - 24 * HOUR, end });

/** Adds points of 0 where readings are missing, so that there is one every five minutes. */
export const fillDay = (readings: Reading[], { start, end }: Span): Reading[] => {
  // One wrong clock would stretch the day to years.
  const known = readings.filter(({ time }) => time > start - HOUR && time < end + HOUR);
  const [first] = known;
  const last = known.at(-1);
  if (!first || !last) return [];
  const nothing = (time: number) => ({ time, values: first.values.map(() => 0) });
  const before: Reading[] = [];
  for (let time = first.time - STEP; time >= start; time -= STEP) before.push(nothing(time));
  const after: Reading[] = [];
  for (let time = last.time + STEP; time <= end; time += STEP) after.push(nothing(time));
  const between = known.flatMap((reading, index) => {
    const next = known[index + 1]?.time ?? reading.time;
    const gap: Reading[] = [];
    // Readings come a little early or late.
    for (let time = reading.time + STEP; time < next - STEP / 2; time += STEP) gap.push(nothing(time));
    return [reading, ...gap];
  });
  return [...before.reverse(), ...between, ...after];
};
