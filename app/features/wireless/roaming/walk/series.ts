import type { Series } from '#/components/chart/LiveChart';
import type { RoamingEvent } from './RoamingEvent';

export const noPoints: Series = { times: [], values: [] };

/** Five minutes. */
export const ROAM_CHART_MAX_POINTS = 150;
/** Half a minute around a change of access point. */
export const ROAM_WINDOW_SAMPLES = 16;
const MIN_SAMPLES = 5;
/** Slower pings count as lost. */
export const ROAM_PING_CAP_MS = 1000;

export const withSample = ({ times, values }: Series, time: string, value: number): Series => ({
  times: [...times, time].slice(-ROAM_CHART_MAX_POINTS),
  values: [...values, value].slice(-ROAM_CHART_MAX_POINTS),
});

/** Returns 0 for a lost ping, and undefined if nothing was measured. */
export const pingValue = (delay: number) => {
  if (delay === -1 || delay >= ROAM_PING_CAP_MS) return 0;
  return delay < 0 ? undefined : delay;
};

/** What was measured before and after a change of access point. */
export type ChangeSamples = Pick<
  RoamingEvent,
  'roamingDataItem' | 'roamingPingItem' | 'rssi_xDataIndex' | 'timeStampCurrent' | 'packetLoss'
>;

const seriesFrom = ({ times, values }: Series, index: number): Series => ({
  times: times.slice(index),
  values: values.slice(index),
});

/** Returns the index of the first sample at that time or later. A window may go past midnight. */
const indexOf = (times: string[], time: string) => {
  const [firstTime = ''] = times;
  const isNextDay = (clockTime: string) => clockTime < firstTime && firstTime > '23:';
  const comparable = (clockTime: string) => (isNextDay(clockTime) ? `1${clockTime}` : `0${clockTime}`);
  const index = times.findIndex((sampleTime) => comparable(sampleTime) >= comparable(time));
  return index < 0 ? times.length : index;
};

/**
 * Returns the signal and pings of the last half minute, in which the phone changed its access point at `moment`, or
 * undefined if there are too few samples. Leaves out samples from before `previousChange`. The samples of that go on
 * after the change itself, so `packetLoss` leaves out the pings that it has counted.
 */
export const windowAround = (
  signal: Series,
  pings: Series,
  moment: string,
  previousChange?: ChangeSamples,
): ChangeSamples | undefined => {
  // iPhones don't report the signal.
  const hasSignal = signal.times.length > 0;
  const samples = hasSignal ? signal : pings;
  if (samples.times.length <= MIN_SAMPLES) return undefined;
  const previousIndex = samples.times.indexOf(previousChange?.timeStampCurrent ?? '');
  const startIndex = Math.max(samples.times.length - ROAM_WINDOW_SAMPLES, previousIndex, 0);
  const windowSamples = seriesFrom(samples, startIndex);
  const windowSignal = hasSignal ? windowSamples : noPoints;
  // The indexes differ from those of the signal: without Wi-Fi, there are lost pings but no signal samples.
  const windowPings = seriesFrom(pings, indexOf(pings.times, windowSamples.times[0] ?? ''));
  const lastCountedPing = previousChange?.roamingPingItem.ping_xData.at(-1) ?? '';
  const uncountedPings = windowPings.values.slice(windowPings.times.lastIndexOf(lastCountedPing) + 1);
  return {
    roamingDataItem: { rssi_xData: windowSignal.times, rssi_yData: windowSignal.values },
    roamingPingItem: { ping_xData: windowPings.times, ping_yData: windowPings.values },
    rssi_xDataIndex: indexOf(windowSamples.times, moment),
    timeStampCurrent: moment,
    packetLoss: uncountedPings.filter((delay) => delay <= 0).length,
  };
};

/** Switches one of a change's tags on or off, and the other one off. */
export const withTip = (history: RoamingEvent[], { prevMoment }: RoamingEvent, tipIndex: number): RoamingEvent[] =>
  history.map((event) => {
    if (event.prevMoment !== prevMoment) return event;
    const roamingTips = event.roamingTips?.map((tip, index) => ({
      ...tip,
      isChecked: index === tipIndex && !tip.isChecked,
    }));
    return { ...event, roamingTips };
  });
