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

export const withPoint = ({ times, values }: Series, time: string, value: number): Series => ({
  times: [...times, time].slice(-ROAM_CHART_MAX_POINTS),
  values: [...values, value].slice(-ROAM_CHART_MAX_POINTS),
});

/** Returns 0 for a lost ping, and undefined if nothing was measured. */
export const pingValue = (delay: number) => {
  if (delay === -1 || delay >= ROAM_PING_CAP_MS) return 0;
  return delay < 0 ? undefined : delay;
};

type Around = Pick<
  RoamingEvent,
  'roamingDataItem' | 'roamingPingItem' | 'rssi_xDataIndex' | 'timeStampCurrent' | 'packetLoss'
>;

const from = ({ times, values }: Series, index: number): Series => ({
  times: times.slice(index),
  values: values.slice(index),
});

/** The index of the first point at that time or later. A window may go past midnight. */
const indexOf = (times: string[], time: string) => {
  const [first = ''] = times;
  const day = (one: string) => (one < first && first > '23:' ? `1${one}` : `0${one}`);
  const index = times.findIndex((otherTime) => day(otherTime) >= day(time));
  return index < 0 ? times.length : index;
};

/**
 * Returns the samples around a change, since the change `before`, or undefined if there are too few. A lost ping counts for
 * one change only.
 */
export const windowAround = (signal: Series, pings: Series, moment: string, before?: Around): Around | undefined => {
  // iPhones tell no signal.
  const measured = signal.times.length ? signal : pings;
  if (measured.times.length <= MIN_SAMPLES) return undefined;
  const changed = measured.times.indexOf(before?.timeStampCurrent ?? '');
  const around = from(measured, Math.max(measured.times.length - ROAM_WINDOW_SAMPLES, changed, 0));
  const heard = measured === signal ? around : noPoints;
  // Without Wi-Fi, there are lost pings but no signal samples.
  const pinged = from(pings, indexOf(pings.times, around.times[0] ?? ''));
  const counted = pinged.times.lastIndexOf(before?.roamingPingItem.ping_xData.at(-1) ?? '') + 1;
  return {
    roamingDataItem: { rssi_xData: heard.times, rssi_yData: heard.values },
    roamingPingItem: { ping_xData: pinged.times, ping_yData: pinged.values },
    rssi_xDataIndex: indexOf(around.times, moment),
    timeStampCurrent: moment,
    packetLoss: pinged.values.slice(counted).filter((delay) => delay <= 0).length,
  };
};

/** Switches the tapped tag on or off, and the other one off. */
export const withTip = (history: RoamingEvent[], { prevMoment }: RoamingEvent, tapped: number): RoamingEvent[] =>
  history.map((event) =>
    event.prevMoment === prevMoment
      ? {
          ...event,
          roamingTips: event.roamingTips?.map((tip, index) => ({
            ...tip,
            isChecked: index === tapped && !tip.isChecked,
          })),
        }
      : event,
  );
