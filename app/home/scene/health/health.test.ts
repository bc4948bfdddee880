import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { isThere } from '../../../../simulator/hours';
import { describeSchedule } from './describeSchedule';
import { getPowerIsOpen, getWitiTimeIsOpen } from './healthModeApi';
import { clearAllHealth, setHealthTimes } from './healthTimes';
import { type HealthTimeRule, isEmpty, mergeTime, mergeTimeData, type Period, replaceTime } from './schedule';

jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 60)),
}));

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);
let home: NetworkRecord;
const evening = { mon: [['06:00', '22:00']], sun: [['08:00', '21:30']] } satisfies HealthTimeRule['time'];

beforeAll(async () => {
  for (const method of ['log', 'debug', 'warn'] as const) jest.spyOn(console, method).mockImplementation(() => {});
  await signIn('owner@example.com');
  home = networkOf(sim, 'birchroad00007');
});
afterEach(() => line.mend());

const storedSsids = () => sim.world.lans.find(({ id }) => id === 'home')?.documents.wireless.ssidList ?? [];
const count = (part: string, method = 'GET') =>
  line.requests.filter(({ route, ...request }) => request.method === method && route.includes(part)).length;

test('a home gets one template, however many requests need it', async () => {
  expect(await Promise.all([getPowerIsOpen(home), getPowerIsOpen(home)])).toEqual([{}, {}]);
  expect(count('/quickstart/', 'POST')).toBe(1);
});

test('a home that the user may only look at is shown without quiet hours', async () => {
  const parents = networkOf(sim, 'milllane000012');
  expect(await getPowerIsOpen(parents)).toEqual({});
  expect(count('/healthy')).toBe(0);
});

test('the times of the Wi-Fi apply to every SSID and leave its other settings alone', async () => {
  const before = structuredClone(storedSsids());
  await setHealthTimes(home, 0, evening);
  expect(await getWitiTimeIsOpen(home)).toEqual({ time: evening });
  const tmngt = { tmngtName: 'SELF_DEFINED', tmmode: 'def', ssidTmngInfo: evening };
  expect(storedSsids()).toMatchObject(before.map((ssid: object) => ({ ...ssid, tmngt })));
  const isAnybodyThere = (time: string) => {
    sim.world.clock.moveTo(Date.parse(time));
    return sim.world.clients.some((client) => client.lanId === 'home' && client.ssid && isThere(sim.world, client));
  };
  expect(['2027-01-04T21:55', '2027-01-04T22:05', '2027-01-05T12:00'].map(isAnybodyThere)).toEqual([
    true,
    false,
    false,
  ]);
  await setHealthTimes(home, 0);
  expect(await getWitiTimeIsOpen(home)).toEqual({});
});

test('hours that another phone overwrites with a change of the Wi-Fi are set again', async () => {
  const before = storedSsids().map((ssid: object) => ({ ...ssid, password: 'another-2026' }));
  let writes = 0;
  line.fault = ({ route }) =>
    route.includes('/config/full/') && !writes++
      ? async () => {
          storedSsids().splice(0, before.length, ...before);
        }
      : undefined;
  await setHealthTimes(home, 0, evening);
  expect(storedSsids()[0]).toMatchObject({ password: 'another-2026', tmngt: { ssidTmngInfo: evening } });
  await setHealthTimes(home, 0);
});

test('hours that another user has changed are not replaced', async () => {
  await setHealthTimes(home, 1, evening);
  const later = { mon: [['07:00', '22:00']] } satisfies HealthTimeRule['time'];
  await expect(setHealthTimes(home, 1, later, {})).rejects.toThrow('Somebody else has changed these hours');
  await setHealthTimes(home, 1, later, { time: evening });
  expect(await getPowerIsOpen(home)).toEqual({ time: later });
  await setHealthTimes(home, 1);
});

test('both schedules end together', async () => {
  await setHealthTimes(home, 0, evening);
  await setHealthTimes(home, 1, evening);
  expect(await getPowerIsOpen(home)).toEqual({ time: evening });
  await clearAllHealth(home);
  expect([await getWitiTimeIsOpen(home), await getPowerIsOpen(home)]).toEqual([{}, {}]);
  line.mend();
  await clearAllHealth(home);
  expect(count('/healthy', 'PUT')).toBe(0);
  // An ended login is given as the reason.
  line.fault = () => ({ code: 5, msg: 'Sign in again' });
  await expect(clearAllHealth(home)).rejects.toThrow('Sign in again');
});

test('radios with a named schedule are quiet at its times', async () => {
  const named = { enable: true, tmngtName: '所有时段', tmngInfo: {} };
  line.fault = ({ route, method }) =>
    route.includes('/healthy') && method === 'GET' ? { code: 0, data: named } : undefined;
  const { time } = await getPowerIsOpen(home);
  expect(time).toMatchObject({ mon: [['00:00', '23:59']], sun: [['00:00', '23:59']] });
});

test('a lost answer is no failure, and a request that never arrived no success', async () => {
  await setHealthTimes(home, 1, evening);
  const isWrite = (method: string, route: string) => method === 'PUT' || route.includes('/config/full/');
  for (const setType of [0, 1] as const) {
    line.fault = ({ route, method }) => (isWrite(method, route) ? 'lost' : undefined);
    await setHealthTimes(home, setType, evening);
    line.fault = ({ route, method }) => (isWrite(method, route) ? 'cut' : undefined);
    await expect(setHealthTimes(home, setType, { mon: evening.mon })).rejects.toThrow();
  }
  line.fault = () => ({ code: 0 });
  await expect(getWitiTimeIsOpen(home)).rejects.toThrow();
  await expect(getPowerIsOpen(home)).rejects.toThrow();
  expect(count('/quickstart/', 'POST')).toBe(0);
});

test.each<[string, Period[] | undefined, Period[] | undefined, Period[] | undefined]>([
  [
    'stay apart',
    [['08:00', '10:00']],
    [['10:01', '11:00']],
    [
      ['08:00', '10:00'],
      ['10:01', '11:00'],
    ],
  ],
  ['that touch become one', [['10:00', '11:00']], [['08:00', '10:00']], [['08:00', '11:00']]],
  ['that overlap become one', [['08:00', '10:00']], [['09:30', '12:00']], [['08:00', '12:00']]],
  [
    'within others are gone',
    [
      ['08:00', '10:00'],
      ['14:00', '15:00'],
    ],
    [['00:00', '23:59']],
    [['00:00', '23:59']],
  ],
  ['of one side stay', undefined, [['08:00', '10:00']], [['08:00', '10:00']]],
  ['are none where there are none', undefined, undefined, undefined],
])('periods %s', (_, had, added, merged) => expect(mergeTime(had, added)).toEqual(merged));

test('a changed period merges with its neighbour, and a day without periods is removed', () => {
  const morning: HealthTimeRule = {
    type: 'cycle',
    time: {
      mon: [
        ['07:00', '09:00'],
        ['12:00', '13:00'],
      ],
    },
  };
  const week = mergeTimeData(morning, { type: 'cycle', time: { tue: [['07:00', '09:00']] } });
  expect(replaceTime(week, 'mon', 0, ['07:00', '12:00']).time).toEqual({
    mon: [['07:00', '13:00']],
    tue: [['07:00', '09:00']],
  });
  const less = replaceTime(week, 'tue', 0);
  expect(less).toEqual(morning);
  expect(isEmpty(replaceTime(replaceTime(less, 'mon', 1), 'mon', 0))).toBe(true);
});

test('a schedule is told in a few words', () => {
  const night: Period[] = [['06:00', '22:00']];
  const time = {
    mon: night,
    tue: night,
    wed: night,
    fri: [
      ['12:00', '13:00'],
      ['20:00', '21:00'],
    ] as Period[],
    sat: night,
  };
  const textsOf = (...args: Parameters<typeof describeSchedule>) =>
    describeSchedule(...args).map((line) => line.replaceAll('\u00a0', ' '));
  expect(textsOf(time, 0)).toEqual([
    'Mon – Wed, Sat: 06:00 – 22:00',
    'Fri: 12:00 – 13:00, 20:00 – 21:00',
    'Thu, Sun: off',
  ]);
  expect(textsOf({ sun: night }, 1)).toEqual(['Sun: 06:00 – 22:00']);
});
