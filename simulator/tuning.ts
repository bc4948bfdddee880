import { devicesAt, isUp } from './air';
import type { Device, Doc, Lan, World } from './world';

// The access points at a place look for better settings together, in one run at a time. `device/tuning.ts` and
// `cloud/tuning.ts` show the same run.

const START_MS = 2000;
const SCAN_MS = 20000;
const CALCULATION_MS = 20000;

const MAX_ACCESS_POINTS = 50;

type Run = { began: number; isOver?: boolean };
type Result = { endedAt: string; percent: number; points: { device: Device; radios: Doc[] }[] };

const pointsAt = (world: World, lan: Lan) =>
  devicesAt(world, lan.id).filter((device) => device.radios.length && isUp(world, device));

/** Returns why a run would be useless: too many access points, or fewer than two. */
export const obstacleAt = (world: World, lan: Lan): 'many' | 'few' | undefined => {
  const { length } = pointsAt(world, lan);
  return length > MAX_ACCESS_POINTS ? 'many' : length < 2 ? 'few' : undefined;
};

const lows = [1, 6, 11];
const highs = [36, 149, 44, 157];

/** Ends the run with new settings. With the place's document `noisy` the channels are busier than before. */
const finish = (world: World, lan: Lan) => {
  const isWorse = !!lan.documents.noisy;
  const points = pointsAt(world, lan).map((device, index) => ({
    device,
    radios: device.radios.map((radio, band) => {
      const [channel = radio.channel] = band ? highs.slice(index % 4) : lows.slice(index % 3);
      const power = index % 2 ? radio.power : 80;
      const row = { radioId: radio.radioId, co: radio.channel, cc: channel, po: radio.power, pc: power };
      Object.assign(radio, { channel, power, chutil: Math.max(4, radio.chutil + (isWorse ? 6 : -12)) });
      return { ...row, bo: radio.bandwidth, bc: radio.bandwidth };
    }),
  }));
  const endedAt = new Date(world.clock.now() + 8 * 3600 * 1000).toISOString().slice(0, 19).replace('T', ' ');
  lan.documents.tuning.isOver = true;
  lan.documents.tuned = { endedAt, percent: isWorse ? -4 : 23, points } satisfies Result;
};

export const beginTuning = (world: World, lan: Lan) => {
  lan.documents.tuning = { began: world.clock.now() } satisfies Run;
  world.clock.after(START_MS + SCAN_MS + CALCULATION_MS, () => finish(world, lan));
};

export const lastTuning = (lan: Lan): Result | undefined => lan.documents.tuned;

/** Returns the progress of the run. It stays at "FINISH" until the next one. */
export const tuningState = (world: World, lan: Lan) => {
  const run: Run | undefined = lan.documents.tuning;
  const passed = run ? world.clock.now() - run.began : Number.POSITIVE_INFINITY;
  const percent = (from: number, length: number) =>
    Math.round(100 * Math.min(Math.max((passed - from) / length, 0), 1));
  const status = !run
    ? 'INIT'
    : run.isOver
      ? 'FINISH'
      : passed < START_MS
        ? 'CMD_START'
        : passed < START_MS + SCAN_MS
          ? 'SCAN'
          : 'CALCU_CHANNEL';
  return { status, scanDegree: percent(START_MS, SCAN_MS), calcuDegree: percent(START_MS + SCAN_MS, CALCULATION_MS) };
};
