/*
 * Checks how a walk's samples are cut into a window around each change of access point, how ping
 * delays become chart values, and how tags are switched. Series are built from a start time and
 * plain values, so that indexes can be worked out by hand. In a ping series, 0 is a lost ping.
 */
import type { Series } from '#/components/chart/LiveChart';
import type { RoamingEvent } from './RoamingEvent';
import { pingValue, windowAround, withTip } from './series';

/**
 * Samples are two seconds apart and keep only the clock time, so a series can run past midnight.
 */
const seriesFrom = (firstTime: string, ...values: number[]): Series => {
  const start = Date.parse(`2026-01-01T${firstTime}Z`);
  return { values, times: values.map((_, index) => new Date(start + index * 2000).toISOString().slice(11, 19)) };
};

test('a change has the samples around it, if there are enough', () => {
  const signal = seriesFrom('09:59:56', -80, -78, -76, -50, -48, -46);
  const pings = seriesFrom('09:59:56', 3, 0, 0, 4, 3, 3);
  expect(windowAround(signal, pings, '10:00:01')).toMatchObject({ rssi_xDataIndex: 3, packetLoss: 2 });
  // A moment after the last sample gives the length of the window, one past its last index.
  expect(windowAround(signal, pings, '11:00:00')).toMatchObject({ rssi_xDataIndex: 6 });
  expect(windowAround(seriesFrom('10:00:00', -1, -2, -3, -4, -5), pings, '10:00:01')).toBeUndefined();

  // Of 20 samples the window keeps 16, from index 4 (23:59:38). 00:00:02 is sample 16, so 12 in
  // the window; compared as plain text, it would sort before the evening times and give 0.
  const longSeries = seriesFrom('23:59:30', ...Array.from({ length: 20 }, (_, index) => -index));
  expect(windowAround(longSeries, longSeries, '00:00:02')).toMatchObject({
    roamingDataItem: { rssi_yData: longSeries.values.slice(4) },
    roamingPingItem: { ping_yData: longSeries.values.slice(4) },
    rssi_xDataIndex: 12,
  });
});

test('a lost ping belongs to one change, and so does the time since the change before', () => {
  const pings = seriesFrom('10:00:00', 3, 0, 0, 0, 3, 0, 3, 3, 3, 3, 3, 3, 3, 3);
  const firstPings = (count: number) => ({ times: pings.times.slice(0, count), values: pings.values.slice(0, count) });
  const first = windowAround(firstPings(9), firstPings(9), '10:00:08');
  expect(first).toMatchObject({ packetLoss: 4 });
  // The second window starts at the previous change, 10:00:08, and so contains the lost ping of
  // 10:00:10. The first window already counted the pings up to 10:00:16, which leaves 0.
  expect(windowAround(pings, pings, '10:00:18', first)).toMatchObject({
    packetLoss: 0,
    rssi_xDataIndex: 5,
    roamingDataItem: { rssi_xData: pings.times.slice(4) },
  });
});

test('changes are recorded even if the phone reports no signal', () => {
  const pings = seriesFrom('10:00:00', 3, 3, 3, 0, 3, 3, 3, 3);
  expect(windowAround(seriesFrom('10:00:00'), pings, '10:00:08')).toMatchObject({
    packetLoss: 1,
    rssi_xDataIndex: 4,
    roamingDataItem: { rssi_yData: [] },
    roamingPingItem: { ping_yData: pings.values },
  });
});

test('pings without an answer count as 0', () => {
  expect([-1, 1000, 999, 0, -2].map(pingValue)).toEqual([0, 0, 999, 0, undefined]);
});

test('at most one of two tags is on', () => {
  const roamingTips = ['a', 'b'].map((value) => ({ value, isChecked: false }));
  const event = { prevMoment: 1, roamingTips } as RoamingEvent;
  // Gives one digit per tag for both changes; the second has another `prevMoment`, so taps must
  // leave it alone.
  const ticked = (...taps: number[]) => {
    const history = taps.reduce((current, tap) => withTip(current, event, tap), [event, { ...event, prevMoment: 2 }]);
    return history.map((change) => change.roamingTips?.map(({ isChecked }) => +isChecked).join(''));
  };
  expect([ticked(0), ticked(0, 1), ticked(1, 1)]).toEqual([
    ['10', '00'],
    ['01', '00'],
    ['00', '00'],
  ]);
});
