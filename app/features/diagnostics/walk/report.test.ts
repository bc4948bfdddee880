/*
 * Checks the scores, sentences and timeline of a walk on plain data, with no device or network.
 * Small builders make records that hold just the fields under test and cast them to the full
 * types, so a function that starts to read another field meets undefined here. Most cases sit
 * right at a limit in `scores.ts`, so moving a limit by one step fails a row. Expected texts
 * mostly come from the same `I18n` keys as the real ones, while the place names within them are
 * written out in English.
 */
import { I18n } from '#/core/text/I18n';
import type { ApEntry } from '#/services/device/deviceLists';
import {
  calcRoamMapSpeedTestDots,
  dotRoamOverview,
  dotSpeedTestOverview,
  failedSpotOverview,
  outageOverview,
} from './overviews';
import {
  channelState,
  dotSpeedTestScore,
  isShort,
  qualifyOf,
  roamingScore,
  rssiScore,
  sortRoamAndSpeedTest,
  verdictOf,
} from './scores';
import type { NetCheckRoamEvent, NetCheckSpotResult, NetCheckTest } from './walkTypes';

const t = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);
const many = (count: number, one: number) => Array<number>(count).fill(one);
const roam = (packetLoss: number, prevMoment = 0) => ({ type: 'roaming', packetLoss, prevMoment }) as NetCheckRoamEvent;
/**
 * The speed becomes a text with two decimals, as `measureSpot` returns it, so the scores have to
 * convert it back: 1.99 stays "1.99" and ranks as ordinary.
 */
const spot = (speed: number, endTime = 0, remark = '') =>
  ({ type: 'speedTest', downloadSpeed: speed.toFixed(2), endTime, remark }) as NetCheckSpotResult;

// With 100 samples, "4" needs 90 above -64 dBm. A value of -72 isn't weak yet, so 89 strong ones
// and 11 of these give "3". One -73 is weak and gives "2", while a single -78, or 31 weak ones
// where 30 are tolerated, gives "1". No samples give "3".
test.each([
  ['4', [...many(90, -63), ...many(10, -64)]],
  ['3', [...many(89, -63), ...many(11, -72)]],
  ['2', [...many(99, -63), -73]],
  ['1', [...many(99, -63), -78]],
  ['1', [...many(69, -63), ...many(31, -73)]],
  ['3', []],
])('a signal worth "%s"', (score, samples) => expect(rssiScore(samples)).toBe(score));

// Losses of 2 and 3 are ordinary and 4 is bad. Of ten changes, floor(0.2 * 10) = 2 may be ordinary
// for a "3"; the third brings it down to "2". One bad change is enough for "1".
test.each([
  ['4', []],
  ['4', many(10, 1)],
  ['3', [...many(8, 1), 2, 3]],
  ['2', [...many(7, 1), 2, 2, 3]],
  ['1', [...many(9, 1), 4]],
])('changes of access point worth "%s"', (score, losses) =>
  expect(roamingScore(losses.map((loss) => roam(loss)))).toBe(score),
);

// Of eight spots, floor(0.25 * 8) = 2 may be ordinary, which means from 1 to below 2 Mbps. A speed
// of exactly 2 is already good, and 0.99 alone makes the whole "1".
test.each([
  ['4', []],
  ['4', [2, 8]],
  ['3', [...many(6, 8), 1, 1.99]],
  ['2', [...many(5, 8), 1, 1, 1]],
  ['1', [...many(7, 8), 0.99]],
])('spots worth "%s"', (score, speeds) => expect(dotSpeedTestScore(speeds.map((speed) => spot(speed)))).toBe(score));

test('the share without a problem is rounded down, and tests that failed count', () => {
  // Two of three scores aren't "1": 66.67 becomes 66. Below, one failed test joins one good score,
  // so 1 of 2 gives 50.
  expect(qualifyOf(['1', '2', '4'])).toBe(66);
  expect(qualifyOf(['4'], 1)).toBe(50);
});

/**
 * Shared by the tests below. The end times 10, 20 and 30 divide the walk, and Bar with 1 Mbps is
 * the only ordinary spot.
 */
const spots = [spot(9, 10, 'Hall'), spot(1, 20, 'Bar'), spot(9, 30, 'Roof')];

// A moment equal to a spot's end counts as before that spot, as 20 does for Bar. The first and
// last spots differ: 10 already lies after Hall, and 30 after Roof.
test.each([
  [9, t('start'), 'Hall'],
  [10, 'Hall', 'Bar'],
  [20, 'Hall', 'Bar'],
  [21, 'Bar', 'Roof'],
  [30, 'Roof', t('end')],
])('what happened at %d lies between %s and %s', (moment, ...names) =>
  expect(calcRoamMapSpeedTestDots(spots, moment)).toEqual(names),
);

test('overviews name the places with problems, and what was not measured', () => {
  expect(dotSpeedTestOverview(spots)).toBe(t('testReportNeedImprove', { str: 'Bar' }));
  expect(dotSpeedTestOverview([...spots, spot(0)])).toBe(t('testReportNeedCare'));
  expect(dotSpeedTestOverview([])).toBe(t('noSpotTested'));
  const str = 'Start to Hall, Roof to End';
  // Only the losses of 4 and 9 are bad, so the change at 15 adds no place. Without spots, as in
  // the next line, the whole walk lies between start and end.
  expect(dotRoamOverview([roam(4, 1), roam(1, 15), roam(9, 40)], spots)).toBe(t('roamImproveTip', { str }));
  expect(dotRoamOverview([roam(4, 1)], [])).toContain('Start to End');
});

test('outages and failed tests are named with their places', () => {
  // The first outage lasts 1000 ms and is dropped, as only more than 3000 ms counts. The others
  // add up to 8000 + 7000 ms, hence 15 seconds, and are placed by their beginning.
  const outages = [
    { from: 12, to: 1012 },
    { from: 15, to: 8015 },
    { from: 40, to: 7040 },
  ];
  const str = 'Hall to Bar, Roof to End';
  expect(outageOverview(outages, spots)).toBe(t('outages', { seconds: 15, str }));
  expect(outageOverview(outages.slice(0, 1), spots)).toBe('');
  expect(failedSpotOverview([15, 40], spots)).toBe(t('failedSpots', { count: 2, str }));
});

// Five signals are too few with two scores, but all three scores skip that check. Gaps replace
// only a verdict of "3" or "4", so a "1" stays visible despite a failed test.
test.each([
  ['verdict3', 60, ['4', '3'], {}],
  ['verdict4', 5, ['4', '4', '4'], {}],
  ['tooLittleMeasured', 5, ['4', '4'], {}],
  ['nothingMeasured', 0, [], { failedSpots: [1] }],
  ['goodWithGaps', 60, ['4'], { failedSpots: [1] }],
  ['goodWithGaps', 60, ['4'], { outages: [{ from: 0, to: 15000 }] }],
  ['verdict1', 60, ['4', '1'], { failedSpots: [1] }],
] as const)('the report says "%s" after %d signals and scores of %j', (text, signals, scores, more) =>
  expect(verdictOf({ rssiAllyData: many(signals, -50), ...more } as unknown as NetCheckTest, [...scores]).text).toBe(
    text,
  ),
);

test('a sure verdict needs half a minute, also if the phone tells no signal', () => {
  // Once there is a signal, only the number of signals counts: 29 are too few even in 40 seconds.
  // The seconds decide just when there are none.
  const walk = (signals: number, seconds: number) =>
    isShort({
      ...{ rssiAllyData: many(signals, -50), checkStart: { time: 0 }, checkEnd: { time: seconds * 1000 } },
    } as NetCheckTest);
  expect([walk(29, 40), walk(30, 40), walk(0, 29), walk(0, 30)]).toEqual([true, false, true, false]);
});

test('the timeline begins and ends with a mark unless there is a spot', () => {
  const test = {
    checkStart: { type: 'checkStart', time: 0 },
    checkEnd: { type: 'checkEnd', time: 50 },
    speedTestResult: spots,
    historyRoaming: [roam(1, 5), roam(1, 20)],
  } as NetCheckTest;
  const order = (one: NetCheckTest) => sortRoamAndSpeedTest(one).map(({ type }) => type);
  // The change at 20 ties with Bar. Speed tests are put in first and the sort is stable, so Bar
  // precedes it. Roof comes last, hence no end mark.
  expect(order(test)).toEqual(['checkStart', 'roaming', 'speedTest', 'speedTest', 'roaming', 'speedTest']);
  expect(order({ ...test, speedTestResult: [] })).toEqual(['checkStart', 'roaming', 'roaming', 'checkEnd']);
  expect(order({ ...test, speedTestResult: [], historyRoaming: [] })).toEqual([]);
});

test('an access point on a busy channel counts once; gateways and access points without data do not count', () => {
  const point = (chutil?: string, product = 'KIV') => ({ serialNumber: '', product, chutil }) as ApEntry;
  // The shares 82 and 85 reach the limit of 80, 79 doesn't. The second point has two busy shares
  // but adds one to the count.
  expect(channelState([point('45,82'), point('85,90'), point('12,79'), point('99', 'VUX')])).toEqual({
    show: true,
    count: 2,
  });
  expect(channelState([point(), point('')])).toMatchObject({ show: false });
});
