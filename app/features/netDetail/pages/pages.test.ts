import type { Weekday } from '#/core/helpers/weekday';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { readIptv, saveIptv } from './iptv';
import { planOf, scheduleOf } from './restartPlan';
import { readTimedRestart, saveTimedRestart } from './timedRestart';

const sim = useSimulator({ speed: 20 });

beforeAll(async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  sim.world.newPhone.ssid = 'MapleStreet';
  await signIn();
});

const everyDay = '03:00 sun,mon,tue,wed,thu,fri,sat';
test.each([
  ['0 3 * * 1', '03:00 mon', '0 3 * * 1'],
  ['30 23 * * 1-3,5', '23:30 mon,tue,wed,fri', '30 23 * * 1,2,3,5'],
  ['5 4 * * 6-7', '04:05 sun,sat', '5 4 * * 0,6'],
  ['5 4 * * *', '04:05 sun,mon,tue,wed,thu,fri,sat', '5 4 * * *'],
  [undefined, everyDay, '0 3 * * *'],
  ['0 24 * * 1', everyDay, '0 3 * * *'],
  ['0 3 1 * *', everyDay, '0 3 * * *'],
])('the schedule %s is %s', (schedule, shown, written) => {
  const plan = planOf(true, schedule);
  expect(`${plan.time} ${plan.days}`).toBe(shown);
  expect(scheduleOf(plan)).toBe(written);
});

test('the timed restart is the same from afar and on site', async () => {
  const plan = { isOn: true, time: '04:30', days: ['mon', 'fri'] as Weekday[] };
  const far = { network: networkOf(sim, 'maplestreet001'), fromNimbo: true };
  expect(await readTimedRestart(far)).toMatchObject({ plan: { isOn: false }, isMixed: false, offline: [] });
  await saveTimedRestart(far, plan);
  const here = { network: await onSite(sim, 'maplestreet001'), fromNimbo: false };
  expect(await readTimedRestart(here)).toMatchObject({ plan });
  await saveTimedRestart(here, { ...plan, isOn: false });
  expect(await readTimedRestart(far)).toMatchObject({ plan: { ...plan, isOn: false } });
});

test('only access points that can carry television are offered, and those chosen stay noted while it is off', async () => {
  const network = await onSite(sim, 'maplestreet001');
  const [carrier, other] = sim.world.devices.filter(
    ({ networkId, productType }) => networkId === network.lnid && productType === 'KIV',
  );
  Object.assign(carrier ?? {}, { productClass: 'HUX30', software: 'AP_3.0(1)B11P28, Release(05232710)' });
  Object.assign(other ?? {}, { productClass: 'HUX30' });
  const { accessPoints } = await readIptv(network);
  expect(accessPoints.map(({ serialNumber }) => serialNumber)).toEqual([carrier?.serialNumber]);
  await saveIptv(network, { isOpen: true, carriers: ['A1', 'B2'] });
  expect(await readIptv(network)).toMatchObject({ isOpen: true, carriers: ['A1', 'B2'] });
  await saveIptv(network, { isOpen: false, carriers: [] });
  expect(await readIptv(network)).toMatchObject({ isOpen: false, carriers: ['A1', 'B2'] });
});
