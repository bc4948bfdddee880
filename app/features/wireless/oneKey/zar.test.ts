import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { beginTuning } from '../../../../simulator/tuning';
import { beginZar, followZar } from './followZar';
import { zarGetResultDetail } from './zarGetResultDetail';
import { changeSchedule, zarSetTimeConfig } from './zarSetTimeConfig';
import { zarLoopGetStatus, zarMainPageInfo } from './zarStatus';
import { zarSupportInfo } from './zarSupportInfo';

const SPEED = 50;

jest.mock('#/core/helpers/time', () => {
  const time = jest.requireActual('#/core/helpers/time');
  return { ...time, commonDelay: (ms: number) => time.commonDelay(ms / 50) };
});

const sim = useSimulator({ speed: SPEED });
const line = useFaultyLine(sim, '/');
let hotel: NetworkRecord;

const lanOf = (id: string) => {
  const lan = sim.world.lans.find((otherLan) => otherLan.id === id);
  if (!lan) throw new Error(id);
  return lan;
};

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  hotel = { ...(await onSite(sim, 'harborview0001')), mainDeviceSn: lanOf('hotel').mainSn };
});
beforeEach(() => line.mend());

const runToEnd = async (fromNimbo: boolean) => {
  const follow = followZar(hotel, fromNimbo);
  for (;;) {
    const state = await follow();
    if (!state.isRunning) return state;
    await commonDelay(1000);
  }
};

test.each([true, false])(
  'a run is followed to its end, and every radio’s change shows (cloud: %p)',
  async (fromNimbo) => {
    expect((await beginZar(hotel, fromNimbo)).status).toMatch(/SCAN|CALCU_/);
    // A colleague who presses the button meanwhile follows the same run.
    expect((await beginZar(hotel, !fromNimbo)).status).toMatch(/SCAN|CALCU_/);
    expect(await runToEnd(fromNimbo)).toMatchObject({ status: 'FINISH', lastOptPercent: '23', lastOptApNum: 22 });
    const { data } = await zarGetResultDetail(hotel, fromNimbo);
    expect(data?.apList).toHaveLength(22);
    expect(data?.apList[0]).toMatchObject({ aliasName: 'Floor 1 lobby', productClass: 'KIV60' });
    expect(data?.apList[0]?.rlst.map(({ radioId }) => radioId)).toEqual(['1', '2']);
    expect(data?.apList[0]?.rlst[0]?.changeList[0]).toMatchObject({ name: 'Channel', new: fromNimbo ? 1 : '1' });
  },
);

test('the previous run is never mistaken for the new one', async () => {
  const data = {
    isRunning: false,
    status: 'FINISH',
    optimizeApnum: 22,
    percent: 23,
    runEndTime: '2026-12-01 03:02:00',
  };
  line.fault = ({ route }) => (route.includes('zar/state') ? { code: 0, data } : undefined);
  await expect(beginZar(hotel, true)).rejects.toThrow('not begun yet');
  line.mend();
  await runToEnd(true);
  // Nor at the end, while its result is still to come.
  await beginZar(hotel, true);
  const follow = followZar(hotel, true);
  const { lastOptTime } = await follow();
  const oldResult = { ...data, runEndTime: lastOptTime };
  line.fault = ({ route, count }) =>
    route.includes('zar/state') && count < 3 ? { code: 0, data: oldResult } : undefined;
  let state = await follow();
  while (state.isRunning) {
    await commonDelay(1000);
    state = await follow();
  }
  expect(state.status).toBe('FINISH');
  expect(state.lastOptTime > lastOptTime).toBe(true);
});

test('a run that has ended is followed until its result can be read', async () => {
  await beginZar(hotel, false);
  const follow = followZar(hotel, false);
  const { lastOptTime } = await follow();
  let missingResults = 3;
  line.fault = ({ data }) => {
    const isEnd = lanOf('hotel').documents.tuning.isOver && JSON.stringify(data).includes('aplist');
    return isEnd && missingResults-- > 0 ? 'cut' : undefined;
  };
  let state = await follow();
  while (state.isRunning) {
    await commonDelay(1000);
    state = await follow();
  }
  expect(missingResults).toBeLessThan(3);
  expect(state).toMatchObject({ status: 'FINISH', lastOptPercent: '23', lastOptApNum: 22 });
  expect(state.lastOptTime > lastOptTime).toBe(true);
});

test('a run is followed on after a lost answer, but not after a refusal', async () => {
  await beginZar(hotel, true);
  const follow = followZar(hotel, true);
  await follow();
  follow.keep({ hasOpenTimeZar: true, weekZar: 2, timeZar: '04:00' });
  expect(await follow()).toMatchObject({ isRunning: true, weekZar: 2 });
  line.fault = () => 'cut';
  expect(await follow()).toMatchObject({ isRunning: true });
  line.fault = ({ route }) => (route.includes('zar/state') ? { code: 4003 } : undefined);
  expect(await follow()).toMatchObject({ isRunning: false });
  line.mend();
  await runToEnd(true);
});

test('one start makes one run, also when its answer is lost or another user starts one, too', async () => {
  line.fault = ({ route }) => (route.includes('zar/start') ? 'lost' : undefined);
  expect((await beginZar(hotel, true)).status).toMatch(/SCAN|CALCU_/);
  await runToEnd(true);
  line.mend();
  beginTuning(sim.world, lanOf('hotel'));
  await commonDelay(3000);
  expect((await beginZar(hotel, true)).status).toMatch(/SCAN|CALCU_/);
  expect(line.requests.filter(({ route }) => route.includes('zar/start'))).toHaveLength(0);
  await runToEnd(true);

  let isLost = false;
  line.fault = ({ route }) => {
    if (isLost) return { code: 4003 };
    isLost = route.includes('zar/start');
    return isLost ? 'lost' : undefined;
  };
  await expect(beginZar(hotel, true)).rejects.toThrow(I18n.t('common.notSeenYet'));
  line.mend();
  await runToEnd(true);
});

test('a run that was broken off doesn’t prevent the next one', async () => {
  let isStarted = false;
  line.fault = ({ route }) => {
    isStarted ||= route.includes('zar/start');
    const isOld = !isStarted && route.includes('zar/state');
    return isOld ? { code: 0, data: { isRunning: false, status: 'SCAN' } } : undefined;
  };
  await beginZar(hotel, true);
  expect(isStarted).toBe(true);
  await runToEnd(true);
});

test('the result is read on site after the session has ended, too', async () => {
  hotel.kestroUserToken = 'ended';
  expect(await zarGetResultDetail(hotel, false)).toMatchObject({ code: 0 });
});

test('a worse result is negative, in the cloud and on site', async () => {
  lanOf('hotel').documents.noisy = true;
  await beginZar(hotel, true);
  expect(await runToEnd(true)).toMatchObject({ lastOptPercent: '-4' });
  const { historyData } = await zarMainPageInfo(hotel, false);
  expect(historyData).toMatchObject({ lastOptPercent: '-4', lastOptApNum: 22 });
});

test('a network with one access point can’t be optimised', async () => {
  const { devices } = sim.world;
  const [, ...otherDevices] = devices.filter(
    (device) => device.lanId === 'hotel' && device.radios.length && device.status === 'ON',
  );
  for (const device of otherDevices) device.status = 'OFF';
  await expect(beginZar(hotel, false)).rejects.toThrow('With one access point or none');
  await expect(beginZar(hotel, true)).rejects.toThrow('只有一台AP');
  for (const device of otherDevices) device.status = 'ON';
  delete lanOf('hotel').documents.tuningUnneeded;
});

test('the weekly hour is the same on site and in the cloud', async () => {
  const timeOf = async (fromNimbo: boolean) => (await zarMainPageInfo(hotel, fromNimbo)).timeData;
  expect(await timeOf(true)).toEqual({ hasOpenTimeZar: false, weekZar: 7, timeZar: '03:00' });
  expect(await zarSetTimeConfig(hotel, false, { enable: true, week: 3, time: '21:05' })).toEqual({ code: 0, msg: '' });
  expect(await timeOf(true)).toEqual({ hasOpenTimeZar: true, weekZar: 3, timeZar: '21:05' });
  expect(await zarSetTimeConfig(hotel, true, { enable: false, week: 3, time: '21:05' })).toEqual({ code: 0, msg: '' });
  expect(await timeOf(false)).toEqual({ hasOpenTimeZar: false, weekZar: 3, timeZar: '21:05' });
});

test.each([true, false])('a colleague’s change of the weekly hour is kept (cloud: %p)', async (fromNimbo) => {
  const seenSchedule = { enable: true, week: 3, time: '03:00' };
  await zarSetTimeConfig(hotel, !fromNimbo, { ...seenSchedule, time: '23:30' });
  const newSchedule = { enable: true, week: 4, time: '23:30' };
  expect(await changeSchedule(hotel, fromNimbo, seenSchedule, { ...seenSchedule, week: 4 })).toEqual(newSchedule);
  expect((await zarMainPageInfo(hotel, fromNimbo)).timeData).toMatchObject({ weekZar: 4, timeZar: '23:30' });
});

test('access points that can’t take part are named', async () => {
  expect(await zarSupportInfo(hotel, false)).toEqual({ isSupport: true, code: 0, msg: '' });
  expect(await zarSupportInfo(hotel, true)).toEqual({ isSupport: true, code: 0, msg: '' });
  const points = sim.world.devices.filter(({ lanId, radios }) => lanId === 'hotel' && radios.length).slice(0, 2);
  for (const { documents } of points) documents.tuning = 'old';
  const { msg, ...info } = await zarSupportInfo(hotel, true);
  expect(info).toEqual({ isSupport: true, code: 0, hasUpgradeDev: true, hasUnsupportDev: false });
  expect(msg).toMatch(new RegExp(`\n${points.map(({ serialNumber }) => serialNumber).join()}\n$`));
  const master = sim.world.devices.find(({ serialNumber }) => serialNumber === hotel.mainDeviceSn);
  if (master) master.documents.tuning = 'old';
  expect(await zarSupportInfo(hotel, true)).toMatchObject({ isSupport: false, code: 12107 });
});

test('without an answer nothing throws, and nothing counts as read', async () => {
  line.fault = () => 'cut';
  expect(await zarLoopGetStatus(hotel, true)).toMatchObject({ code: -1, statusData: {} });
  expect(await zarMainPageInfo(hotel, true)).toMatchObject({ code: -1, historyData: {} });
  expect(await zarGetResultDetail(hotel, true)).not.toHaveProperty('data');
  expect(await zarSetTimeConfig(hotel, true, {})).toMatchObject({ code: -1 });
});
