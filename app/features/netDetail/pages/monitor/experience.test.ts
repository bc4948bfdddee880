/*
 * Tests how a day becomes a request, how points become a chart, and how both work together against
 * the simulated cloud. The first two need no session; the last one signs in and reads a real reply
 * of the simulator.
 */
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { chartOf, readChart, requestOf } from './experience';

const sim = useSimulator();

const at = (text: string) => Date.parse(text);

test.each([
  ['GMT+08:00', '2026-03-01', '2026-02-28T16:00:00Z', '2026-03-01T15:59:59.999Z'],
  // The night on which the clocks are put forward.
  ['Europe/Paris', '2026-03-29', '2026-03-28T23:00:00Z', '2026-03-29T21:59:59.999Z'],
])('a day in %s is that of the network', (timezone, day, start, end) => {
  // `requestOf` reads only these two fields, so the cast stands in for a whole record.
  const network = { nimboGroupId: 7, timezone } as NetworkRecord;
  // In Paris this span has 23 hours, from 23:00 to 22:00 in UTC, so an end reckoned as start plus
  // 24 hours would fail here.
  const span = { groupId: 7, collectTimeStart: at(start), collectTimeEnd: at(end) };
  expect(requestOf(network, day, 'all')).toEqual(span);
  expect(requestOf(network, day, '2.4G')).toEqual({ ...span, radioType: 0 });
});

test('numbers that the cloud leaves out count as 0', () => {
  const idle = { storageTimestamp: 1, videoCount: 0, fineCount: 0, badCount: 0, notActiveCount: 0 };
  // All sums are 0, yet `maxCount` is 1, its lower limit.
  expect(chartOf([idle])).toMatchObject({ maxCount: 1, barData: [[0, 0, 0, 0]] });
  expect(chartOf([idle, { ...idle, badCount: 3, notActiveCount: undefined as never }]).maxCount).toBe(3);
});

test('a day is read from the cloud, and a refusal leaves the chart empty', async () => {
  for (const level of ['log', 'debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
  const network = networkOf(sim, 'maplestreet001');
  const request = requestOf(network, new Date(sim.world.clock.now()).toISOString().slice(0, 10), 'all');
  expect((await readChart(network, request))?.rawData[0]).toMatchObject({ storageTimestamp: request.collectTimeStart });
  // The simulator refuses this group, so the result is `undefined` and not a chart without points.
  expect(await readChart(network, { ...request, groupId: 1 })).toBeUndefined();
});
