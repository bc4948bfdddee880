/*
 * Checks the figures for crowded rooms and the run of a site test. The rate functions are tested
 * on plain objects; the rest reads a simulated hotel over a line that can be cut. The last test
 * needs the steps in their order, since each one builds on the test Wi-Fi or the run before it.
 */
import { commonDelay } from '#/core/helpers/time';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { agreedRate, isSlow, radioOf, rateOf } from './room/rates';
import { getHdApStaList, getHighDensityDetail, getHighDensityOverview, readRadios } from './room/service';
import { followTest } from './siteTest/siteTestRun';
import { findTestSsid, getTestPoints, makeTestSsid } from './siteTest/testPoints';

/**
 * Waits are divided by this too, to keep pace with the simulator.
 */
const SPEED = 50;

const sim = useSimulator({ speed: SPEED });
const line = useFaultyLine(sim);
let hotel: NetworkRecord;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  hotel = networkOf(sim, 'harborview0001');
});
beforeEach(() => line.mend());

// The rate is divided by 8: 600 gives 75.0, below the limit of 80 and so slow. 640 gives exactly
// 80.0, which is not slow.
test.each([
  [{ avgDownRate: 600 }, '75.0', true],
  [{ avgDownRate: 640 }, '80.0', false],
  [{ avgDownRate: 0 }, '0.0', true],
  // Unmeasured clients are not slow.
  [{}, undefined, false],
  [{ avgDownRate: -1 }, undefined, false],
])('the rate of %j is %s KB/s', (rates, rate, slow) => {
  const client = { mac: 'aa', ...rates };
  expect(rateOf(client)).toBe(rate);
  expect(isSlow(client, 80)).toBe(slow);
});

test('a client belongs to the radio of its band, and its agreed rate is the mean of both directions', () => {
  const radio = { channel: 1, pwr: 100, bandwith: 20, ssid: 'Hall' };
  const radios = [
    { ...radio, radioId: 1 },
    { ...radio, radioId: 2 },
    { ...radio, radioId: 3, ssid: 'Bar' },
  ];
  const client = { mac: 'aa', ssid: 'Hall', downlinkRate: 866000, uplinkRate: 433000 };
  expect(radioOf({ ...client, band: '5G' }, radios)?.radioId).toBe(2);
  // A client without a band falls to radio 1.
  expect(radioOf(client, radios)?.radioId).toBe(1);
  expect(radioOf({ ...client, ssid: 'Attic' }, radios)).toBeUndefined();
  // (866000 + 433000) / 2 = 649500, which is shown in thousands and rounded to 650.
  expect(agreedRate(client)).toBe(650);
  expect(agreedRate({ mac: 'aa' })).toBe(0);
});

test('the card and the page count the same clients', async () => {
  const { places, isSquare, slowLimit } = await getHighDensityOverview(hotel);
  expect(isSquare).toBe(true);
  expect(places.map(({ locationId }) => locationId)).toEqual([1, 2, 3, 4]);
  // The default of -1 makes a missing count fail, since no list has that length.
  for (const { sn, normalRateCnt = -1, lowRateCnt = -1 } of places) {
    const clients = await getHdApStaList(hotel, sn);
    expect(clients.filter((client) => isSlow(client, slowLimit))).toHaveLength(lowRateCnt);
    expect(clients).toHaveLength(normalRateCnt + lowRateCnt);
  }
});

test('what could not be read is neither zero nor empty', async () => {
  // Cuts only the counts and the channel load, so the places themselves can still be read.
  line.fault = ({ route }) => (route.includes('ratecount') || route.includes('chnluti') ? 'cut' : undefined);
  const [place] = (await getHighDensityOverview(hotel)).places;
  expect(place).toMatchObject({ normalRateCnt: undefined, lowRateCnt: undefined });
  if (!place) throw new Error('no place');
  expect((await readRadios(hotel, place)).map(({ chnlutiList }) => chnlutiList)).toEqual([undefined, undefined]);
  // Now every request fails, and the functions must throw instead of returning something empty.
  line.fault = () => 'cut';
  await expect(getHighDensityDetail(hotel)).rejects.toThrow();
  await expect(getHdApStaList(hotel, place.sn)).rejects.toThrow();
  await expect(getTestPoints(hotel)).rejects.toThrow('could not be read');
  // Not "no test Wi-Fi yet": that would offer to make another one.
  await expect(findTestSsid(hotel, place.sn)).rejects.toThrow();
});

/**
 * Asks again every 5 seconds of simulated time and returns the last record. It has no limit of its
 * own, so a test that never ends runs into Jest's timeout.
 */
const runToEnd = async (follow: ReturnType<typeof followTest>) => {
  for (;;) {
    const { isRunning, record } = await follow();
    if (!isRunning) return record;
    await commonDelay(5000 / SPEED);
  }
};

test('a test is followed to its end, and never mistaken for the previous one', async () => {
  const points = await getTestPoints(hotel);
  expect(points.map(({ productClass }) => productClass)).toEqual(['KIV60', 'KIV60', 'KIV60']);
  const sn = points[0]?.serialNumber ?? '';
  // Without a test Wi-Fi there is nothing to follow.
  await expect(followTest(hotel, sn)()).rejects.toThrow('SSID');
  // An empty string means that the reading worked and found none, unlike the rejection when the
  // line is cut.
  expect(await findTestSsid(hotel, sn)).toBe('');
  expect(await makeTestSsid(hotel, sn)).toBe(await findTestSsid(hotel, sn));
  expect(await runToEnd(followTest(hotel, sn))).toMatchObject({ completePercent: 100, channelMap: { 36: 34, 165: 6 } });

  const lan = sim.world.lans.find(({ id }) => id === 'hotel');
  // Gives the second run other figures, 89 instead of 34 on channel 36, so that the two can be
  // told apart.
  if (lan) lan.documents.noisy = true;
  // Stops the clock at its present time. The new run cannot advance, so its first answer must be
  // an empty record and not the finished one of the previous run.
  const clock = jest.spyOn(sim.world.clock, 'now').mockReturnValue(sim.world.clock.now());
  expect(await followTest(hotel, sn)()).toEqual({ isRunning: true, record: {} });
  clock.mockRestore();
  // A page that is opened again follows the same test, even if an answer is missing.
  await commonDelay(10000 / SPEED);
  // A new follower has no memory of the run and must still join it, not start another.
  const followAgain = followTest(hotel, sn);
  expect((await followAgain()).record.completePercent).toBeLessThan(100);
  line.fault = ({ count }) => (count === 1 ? 'cut' : undefined);
  expect(await runToEnd(followAgain)).toMatchObject({ completePercent: 100, channelMap: { 36: 89, 165: 61 } });
});
