import { devicesAt, isUp } from './air';
import type { Device, Doc, Lan, World } from './world';

// The access points at a place look for better settings together, in one run at a time. `device/tuning.ts` and
// `cloud/tuning.ts` show the same run.

const START_MS = 2000;
const SCAN_MS = 20000;
const CALCULATION_MS = 20000;

/** How far the devices' clocks are ahead of universal time. */
const TIME_ZONE_MS = 8 * 3600 * 1000;

const MAX_ACCESS_POINTS = 50;

type TuningRun = { began: number; isOver?: boolean };
type TuningResult = { endedAt: string; percent: number; points: { device: Device; radios: Doc[] }[] };

const accessPointsAt = (world: World, lan: Lan) =>
  devicesAt(world, lan.id).filter((device) => device.radios.length && isUp(world, device));

/** Returns why a run would be useless: too many access points, or fewer than two. */
export const obstacleAt = (world: World, lan: Lan): 'many' | 'few' | undefined => {
  const { length } = accessPointsAt(world, lan);
  return length > MAX_ACCESS_POINTS ? 'many' : length < 2 ? 'few' : undefined;
};

const LOW_CHANNELS = [1, 6, 11];
const HIGH_CHANNELS = [36, 149, 44, 157];

/**
 * Ends a run, in which the access points at a place look for better settings: they get new channels and power, and the
 * changes are kept as its result. With the place's document `noisy`, the channels are busier than before.
 */
const finishTuning = (world: World, lan: Lan) => {
  const isWorse = !!lan.documents.noisy;
  const accessPoints = accessPointsAt(world, lan).map((device, index) => ({
    device,
    radios: device.radios.map((radio, band) => {
      const [channel = radio.channel] = band ? HIGH_CHANNELS.slice(index % 4) : LOW_CHANNELS.slice(index % 3);
      const power = index % 2 ? radio.power : 80;
      const row = { radioId: radio.radioId, co: radio.channel, cc: channel, po: radio.power, pc: power };
      Object.assign(radio, { channel, power, chutil: Math.max(4, radio.chutil + (isWorse ? 6 : -12)) });
      return { ...row, bo: radio.bandwidth, bc: radio.bandwidth };
    }),
  }));
  const endedAt = new Date(world.clock.now() + TIME_ZONE_MS).toISOString().slice(0, 19).replace('T', ' ');
  lan.documents.tuning.isOver = true;
  lan.documents.tuned = { endedAt, percent: isWorse ? -4 : 23, points: accessPoints } satisfies TuningResult;
};

/** Starts a run in which the access points at a place look for better channels together. */
export const beginTuning = (world: World, lan: Lan) => {
  lan.documents.tuning = { began: world.clock.now() } satisfies TuningRun;
  world.clock.after(START_MS + SCAN_MS + CALCULATION_MS, () => finishTuning(world, lan));
};

export const lastTuningOf = (lan: Lan): TuningResult | undefined => lan.documents.tuned;

/** Returns what the access points are doing `passed` ms after the run began. */
const tuningStatusOf = (run: TuningRun | undefined, passed: number) => {
  if (!run) return 'INIT';
  if (run.isOver) return 'FINISH';
  if (passed < START_MS) return 'CMD_START';
  return passed < START_MS + SCAN_MS ? 'SCAN' : 'CALCU_CHANNEL';
};

/** Returns how far the run is, in percent of its two stages. It stays at "FINISH" until the next one. */
export const tuningStateOf = (world: World, lan: Lan) => {
  const run: TuningRun | undefined = lan.documents.tuning;
  const passed = run ? world.clock.now() - run.began : Number.POSITIVE_INFINITY;
  const percentOf = (from: number, length: number) =>
    Math.round(100 * Math.min(Math.max((passed - from) / length, 0), 1));
  return {
    status: tuningStatusOf(run, passed),
    scanDegree: percentOf(START_MS, SCAN_MS),
    calcuDegree: percentOf(START_MS + SCAN_MS, CALCULATION_MS),
  };
};
