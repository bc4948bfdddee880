import dayjs from 'dayjs';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { Constant } from '#/core/constants/Constant';
import * as screens from '#/core/helpers/refreshScreens';
import { overlays } from '#/core/overlays';
import * as devicesList from '#/model/devices/getDevicesList';
import { explainOffline } from '#/model/devices/sentAway';
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { hasVersion } from '../versionLabel';
import { beginUpgrade, callOff } from './beginUpgrade';
import {
  abortUpgradeDevices,
  checkUpdate,
  createUpgradeSchedule,
  getLatestLogDetails,
  getNewestJobId,
  jobStartTime,
  updateAllIn,
} from './cloudUpgradeApi';
import * as intl from './cloudUpgradeApiIntl';
import { deviceUpgradeProcess } from './deviceUpgradeProcess';
import { readJob, readLastFailures } from './readJob';
import { isJobOverdue, upgradeStatusText } from './startText';
import { upgradeRisk } from './upgradeRisk';

const opened: unknown[][] = [];
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (...route: unknown[]) => opened.push(route),
}));
/** What the phone repeats until it is done. */
const mockLooks: (() => Promise<unknown>)[] = [];
jest.mock('#/core/storage/untilDone', () => ({
  untilDone: (look: () => Promise<unknown>) => () => mockLooks.push(look),
}));

const sim = useSimulator({ speed: 300 });
const line = useFaultyLine(sim);
let hotel: NetworkRecord;
const [LOBBY, ROOM_101, ROOM_102] = ['QKKIV00001018', 'QKKIV00001019', 'QKKIV00001020'];
const deviceCalled = (sn = '') => sim.world.devices.find(({ serialNumber }) => serialNumber === sn);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  hotel = networkOf(sim, 'harborview0001');
});

const here = <T>(ask: (groupId: number) => Promise<T>) => withTenant(hotel, () => ask(hotel.nimboGroupId as number));
const openedNext = async () => {
  opened.length = 0;
  await deviceUpgradeProcess(undefined, hotel, true);
  return opened[0];
};

test('a planned upgrade waits, can be cancelled, and then all is as before', async () => {
  expect(await openedNext()).toMatchObject(['UpgradeDevice', { isScheduleJob: false, deviceList: { length: 3 } }]);
  expect(await here((id) => updateAllIn(id, true, 5, true, [`${LOBBY}`]))).toMatchObject({ success: true });
  expect(await openedNext()).toMatchObject(['UpgradeDevice', { isScheduleJob: true }]);
  const job = await checkUpdate(hotel);
  const index = dayjs().add(1, 'day').startOf('day').hour(5).valueOf();
  expect(job).toMatchObject({ status: 'EXECUTING', startTime: index, isScheduleUpgrade: true });
  expect(await upgradeRisk(hotel)).toBe('');
  const { jobUniqueId = '' } = job as { jobUniqueId?: string };
  expect(await here((id) => abortUpgradeDevices(id, jobUniqueId))).toMatchObject({ success: true });
  expect(await checkUpdate(hotel)).toMatchObject({ status: 'NEEDUPDATE', totalCount: 3 });
});

const plan = (hour = 5) => beginUpgrade(hotel, () => updateAllIn(hotel.nimboGroupId, true, hour, true), true);
const readId = async () => `${await getNewestJobId(hotel)}`;

test('the network’s page is refreshed after an upgrade is planned or cancelled', async () => {
  const refresh = jest.spyOn(screens, 'refreshNetInfoDetail');
  await plan();
  expect(refresh).toHaveBeenCalledTimes(1);
  expect(await callOff(hotel, await readId())).toBe(true);
  expect(refresh).toHaveBeenCalledTimes(2);
});

test('the user is warned against cutting the power as soon as he has begun an upgrade', async () => {
  let newestId = 'former';
  const job = { beginDate: 1, startInterval: '2026-01-01T03:00:00' };
  line.fault = ({ route }) => {
    if (route.includes('condition')) return { code: 0 };
    if (route.includes('/jobs')) return { code: 0, jobList: [{ ...job, jobUniqueId: newestId }] };
    return route.includes('recommendUpgrade/logs') ? { code: 0, status: 'FINISHED', logList: [] } : undefined;
  };
  await beginUpgrade(hotel, () => updateAllIn(hotel.nimboGroupId));
  const { fault } = line;
  const isAtRisk = async () => (await upgradeRisk(hotel, { serialNumber: LOBBY })).includes('damaged');
  expect(await isAtRisk()).toBe(true);
  // The phone also knows that without the cloud.
  line.fault = () => 'cut';
  expect(await isAtRisk()).toBe(true);
  line.fault = fault;
  newestId = 'new';
  expect(await isAtRisk()).toBe(false);
  line.mend();
});

test('a change succeeds even if its answer is lost or another user has made it', async () => {
  const lose = (part: string) => {
    line.fault = ({ route }) => (route.includes(part) ? 'lost' : undefined);
  };
  lose('condition');
  expect(await plan()).toEqual({ isWaiting: true });
  line.mend();
  const id = await readId();
  // The user tries again, or another one wants to begin at once.
  for (const order of [plan, () => beginUpgrade(hotel, () => updateAllIn(hotel.nimboGroupId))]) {
    expect(await order()).toEqual({ isWaiting: true, isOther: true });
  }
  expect(await readId()).toBe(id);

  line.fault = ({ route }) => (route.includes('/logs') ? { code: 0 } : undefined);
  await expect(callOff(hotel, id)).rejects.toThrow('could not be read');
  lose('abort');
  expect(await callOff(hotel, id)).toBe(true);
  line.mend();
  expect(await callOff(hotel, id)).toBe(true);
  expect(line.requests.some(({ route }) => route.includes('abort'))).toBe(false);
  expect(await readJob(hotel)).toMatchObject({ isRunning: false, isCalledOff: true });
  line.fault = ({ route }) => (route.includes('condition') ? { code: 7, msg: 'No' } : undefined);
  await expect(plan()).rejects.toThrow('The upgrade did not start: No');
  line.fault = ({ route }) => (route.includes('/jobs') ? { code: 7, msg: 'busy' } : undefined);
  await expect(plan()).rejects.toThrow('The upgrade did not start: busy');
  line.mend();
});

/** The hotel with devices that can be counted. */
const countedHotel = () => {
  const counts = { onlineCount: 3, offlineCount: 0, totalCount: 3 };
  return { ...hotel, layers: [], productTypeCountList: [{ productType: 'KIV', iconName: '', ...counts }] };
};

/** What the phone says about one of three devices that is offline. */
const taskOfMissing = () => explainOffline(hotel, { onlineCount: 2, offlineCount: 1, totalCount: 3 }).task;

test('devices that go offline after the cloud has refused an upgrade are not called updating', async () => {
  line.fault = ({ route }) => (route.includes('condition') ? { code: 7, msg: 'No' } : undefined);
  await expect(beginUpgrade(countedHotel(), () => updateAllIn(hotel.nimboGroupId))).rejects.toThrow('No');
  line.mend();
  expect(taskOfMissing()).toBeUndefined();
});

test('what the cloud may still do after the phone has given up is not called failed', async () => {
  const order = () => updateAllIn(hotel.nimboGroupId, true, 5, true);
  const begin = () => withShortTimeouts(() => beginUpgrade(hotel, order, true));
  line.fault = ({ route }) => (route.includes('condition') ? 'silent' : undefined);
  await expect(begin()).rejects.toThrow(Unanswered);

  // The first look comes before the order.
  let looks = -1;
  line.fault = async ({ route }) => {
    if (route.includes('condition')) return looks ? undefined : 'silent';
    if (route.includes('/jobs') && ++looks === 4) await order();
    return undefined;
  };
  expect(await begin()).toEqual({ isWaiting: true });
  const id = await readId();

  line.fault = ({ route }) => (route.includes('abort') ? 'silent' : undefined);
  await expect(withShortTimeouts(() => callOff(hotel, id))).rejects.toThrow(Unanswered);
  line.mend();
  expect(await callOff(hotel, id)).toBe(true);
});

test('work in another tenant may come between the requests of a check', async () => {
  const shared = networkOf(sim, 'oldtowncafe001');
  let isChecked = false;
  let other: Promise<boolean> | undefined;
  line.fault = () => {
    other ??= withTenant(shared, async () => isChecked);
    return undefined;
  };
  const { status } = await checkUpdate(hotel);
  isChecked = true;
  line.mend();
  expect([status, await other]).toEqual(['NEEDUPDATE', false]);
});

test('an upgrade is over when the cloud says so, and a success when the device says so', async () => {
  const room101 = deviceCalled(ROOM_101);
  // Patches are counted anew in each generation.
  Object.assign(room101 ?? {}, { recommended: 'X63P1, Release(06186301)' });
  Object.assign(room101?.documents ?? {}, { firmware: 'kept' });
  Object.assign(deviceCalled(ROOM_102)?.documents ?? {}, { firmware: 'lost' });
  expect(await here((id) => updateAllIn(id))).toMatchObject({ success: true });
  expect(await here((id) => updateAllIn(id))).toMatchObject({
    success: false,
    msg: expect.stringContaining('under way'),
  });
  expect(await openedNext()).toMatchObject(['Upgrading', { jobUniqueId: expect.any(String) }]);
  const { jobUniqueId = '' } = (await checkUpdate(hotel)) as { jobUniqueId?: string };
  expect(await callOff(hotel, jobUniqueId)).toBe(false);
  expect(await readJob(hotel)).toMatchObject({ isRunning: true, devices: { length: 3 } });
  // Cutting power now is a risk.
  expect(await upgradeRisk(hotel)).toContain('damaged');

  const risks = new Map<Fault, string>([
    [{ code: 9, msg: 'busy' }, 'could not be read'],
    ['half', 'could not be read'],
    // Without Internet only what this phone has brought counts.
    ['cut', ''],
  ]);
  for (const [fault, risk] of risks) {
    line.fault = ({ route }) => (route.includes('/logs') ? fault : undefined);
    expect(await upgradeRisk(hotel)).toEqual(risk && expect.stringContaining(risk));
  }
  line.mend();

  await sim.world.clock.wait(140 * 1000);
  const { isRunning, isCalledOff, devices } = await readJob(hotel);
  expect([isRunning, isCalledOff]).toEqual([false, false]);
  expect(devices.map(({ serialNumber, state }) => [serialNumber, state])).toEqual([
    [LOBBY, 'done'],
    [ROOM_101, 'old'],
    [ROOM_102, 'away'],
  ]);

  // A device that has left the network since has not failed.
  const lost = deviceCalled(ROOM_102) as { networkId: string };
  lost.networkId = '';
  expect(await readJob(hotel)).toMatchObject({ devices: { length: 2 }, gone: [{ serialNumber: ROOM_102 }] });
  lost.networkId = hotel.lnid;

  expect(await readLastFailures(hotel)).toMatchObject([{ serialNumber: ROOM_101 }, { serialNumber: ROOM_102 }]);

  // If nothing can be upgraded now, the failures are shown first.
  Object.assign(deviceCalled(ROOM_101) ?? {}, { status: 'OFF' });
  expect(await openedNext()).toMatchObject(['UpgradeLog', { network: hotel }]);
  const [job] = sim.world.networks.find(({ lnid }) => lnid === hotel.lnid)?.documents.upgradeJobs ?? [];
  job.finishedTime -= 25 * 3600 * 1000;
  expect(await openedNext()).toMatchObject(['NoUpgrade', { network: hotel }]);

  // Only for a recent upgrade are the devices read.
  const read = jest.spyOn(devicesList, 'getDevicesList').mockClear();
  expect(await readLastFailures(hotel)).toEqual([]);
  expect(read).not.toHaveBeenCalled();
});

test.each([
  ['3.0(1)B62P5, Release(2)', '3.0(1)B62P5, Release(1)', true],
  ['3.0(1)B62P5, Release(1)', '3.0(1)B62P5, Release(2)', false],
  ['3.0(1)B62P5', '3.0(1)B62P5, Release(2)', true],
  ['3.0(1)B63P1, Release(1)', '3.0(1)B62P5, Release(2)', true],
  ['3.0(1)B62P5, Release(2)', '3.0(1)B63P1, Release(1)', false],
  ['1.41', '1.40', false],
])('a device with %s has %s: %s', (version, wanted, expected) => {
  expect(hasVersion(version, wanted)).toBe(expected);
});

test('no device of a large site is left out', async () => {
  const rows = Array.from({ length: 1200 }, (_, index) => ({ serialNumber: `AP${index}`, deviceSn: `AP${index}` }));
  line.fault = ({ route }) => {
    const page = Number(/[?&]page=(\d+)&per_page=1000/.exec(route)?.[1]);
    if (!page) return undefined;
    const list = rows.slice((page - 1) * 1000, page * 1000);
    return { code: 0, totalCount: rows.length, deviceList: list, logList: list };
  };
  expect(await checkUpdate(hotel)).toMatchObject({ deviceList: { length: 1200 } });
  expect(await getLatestLogDetails(hotel)).toMatchObject({ logList: { length: 1200 } });
  line.mend();
});

test('for a network that can’t be read, nothing opens, and the user reads why', async () => {
  expect(await checkUpdate({})).toMatchObject({ status: 'ERROR', msg: expect.stringContaining('Synchronise') });
  expect(await getLatestLogDetails(hotel, 'nobody')).toMatchObject({ success: false });
  opened.length = 0;
  await deviceUpgradeProcess(undefined, { ...hotel, nimboGroupId: 4711 }, true);
  expect(opened).toEqual([]);
  expect(overlays.list().at(-1)?.entry).toMatchObject({ kind: 'toast', icon: 'cuowu' });
});

describe('hours', () => {
  const at = (time: string) => jest.useFakeTimers({ now: dayjs(time).toDate(), doNotFake: ['setImmediate'] });
  afterEach(() => jest.useRealTimers());
  const hoursOf = (slots: { hour: number }[]) => [slots.length, slots[0]?.hour];

  test.each([
    ['2026-12-01 23:30', [0, undefined], [24, 0], 3, 9],
    ['2026-12-12 00:15', [23, 1], [1, 0], 2, 8],
  ])('at %s the next 24 are offered', (time, today, tomorrow, best, worst) => {
    at(time);
    const choice = createUpgradeSchedule();
    expect([hoursOf(choice.today), hoursOf(choice.tomorrow)]).toEqual([today, tomorrow]);
    expect(choice).toMatchObject({ bestHour: best, worstHour: worst });
  });

  test('the international edition offers what is left of a day, or another one', () => {
    at('2026-12-01 10:00');
    expect(hoursOf(intl.createUpgradeSchedule('2026-12-01 21:40').today)).toEqual([2, 22]);
    expect(intl.createUpgradeSchedule('2026-12-01 23:10').today).toEqual([]);
    const recommended = (...given: [string, string?]) =>
      intl.createUpgradeSchedule(...given).today.find(({ luck }) => luck === 'good')?.hour;
    expect(recommended('2026-12-01 00:40')).toBe(1);
    expect(recommended('2026-12-01 13:10')).toBeUndefined();
    expect(recommended('2026-12-01 13:10', '2026-12-02')).toBe(3);
    expect(intl.createUpgradeSchedule('2026-12-01 23:10', '2026-12-02')).toMatchObject({
      today: { length: 24 },
      bestHour: 3,
    });
  });

  test('a job begins on its day at its hour, in whichever time zone these were set', () => {
    const beginDate = dayjs('2026-12-02').valueOf();
    const clock = (startInterval: string) => jobStartTime({ jobUniqueId: 'a', beginDate, startInterval });
    expect(clock('1970-01-01T03:20:00')).toBe(dayjs('2026-12-02 03:20').valueOf());
    // Ten o'clock in a zone where the day begins at our 16:00.
    const [midnight, start] = [dayjs('2026-12-01 16:00'), dayjs('2026-12-02 02:00')];
    const elsewhere = { jobUniqueId: 'a', beginDate: midnight.valueOf(), startInterval: start.toISOString() };
    expect(jobStartTime(elsewhere)).toBe(start.valueOf());
    expect(jobStartTime({ jobUniqueId: 'a', beginDate })).toBeUndefined();
  });

  test('in the international edition a job without an hour began when it was created', () => {
    jest.spyOn(Constant, 'isIntlVersion').mockReturnValueOnce(true).mockReturnValueOnce(true).mockReturnValueOnce(true);
    const beginDate = dayjs('2026-12-02').valueOf();
    const createTime = dayjs('2026-12-02 14:07:30').valueOf();
    const start = (startInterval?: string) => jobStartTime({ jobUniqueId: 'a', beginDate, startInterval, createTime });
    expect([undefined, '2026-12-02T00:00:00', '2026-12-02T22:00:00'].map(start)).toEqual([
      createTime,
      createTime,
      dayjs('2026-12-02 22:00').valueOf(),
    ]);
  });

  test('its start in words', () => {
    at('2026-12-01 00:05');
    const words = (time: string) => upgradeStatusText(dayjs(time).valueOf());
    expect(['2026-12-02 00:30', '2026-12-01 13:00', '2026-12-01 23:00', '2026-12-01 00:01'].map(words)).toEqual([
      '2026-12-02 around 12 at night',
      'today around 1 pm',
      'today around 11 at night',
      'Installing the new firmware',
    ]);
    expect([71, 73].map((hours) => isJobOverdue(Date.now() - hours * 3600 * 1000))).toEqual([false, true]);
  });
});

test('an upgrade whose page the user has left is over once the cloud says so', async () => {
  Object.assign(deviceCalled(LOBBY) ?? {}, { recommended: 'X62P9, Release(06186209)' });
  await beginUpgrade(countedHotel(), () => updateAllIn(hotel.nimboGroupId, true, -1, false, [`${LOBBY}`]));
  const look = mockLooks.at(-1);
  await look?.();
  expect(taskOfMissing()).toBe('updating');
  await sim.world.clock.wait(140 * 1000);
  await look?.();
  expect(taskOfMissing()).toBeUndefined();
});
