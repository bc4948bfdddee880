/*
 * Tests the logic behind the network's detail pages: restart schedules, the timed restart, the
 * diagnosis and television. The schedule and diagnosis tests only call functions, while the others
 * read and write at simulated devices, through the cloud or on site. They share one simulator and
 * the sign-in made before the first test, so a test that changes the user has to change it back.
 * `line` lets a test step in just before a command reaches a device.
 */
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import * as masters from '#/model/devices/getMasterInfo';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { diagnosisOf } from './diagnosisPage';
import { readIptv, saveIptv } from './iptv';
import { momentsOf, planChanges, scheduleOf } from './restartPlan';
import { readTimedRestart, saveTimedRestart } from './timedRestart';

const sim = useSimulator({ speed: 20 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  sim.world.newPhone.ssid = 'MapleStreet';
  await signIn();
});

// Each schedule is read, shown and written again. Ranges are written out as single days, and 7
// becomes 0 because both mean Sunday: "6-7" gives the days 6 and 0, which are sorted to "0,6". All
// seven days are written as "*".
test.each([
  ['0 3 * * 1', '03:00 mon', '0 3 * * 1'],
  ['30 23 * * 1-3,5', '23:30 mon,tue,wed,fri', '30 23 * * 1,2,3,5'],
  ['5 4 * * 6-7', '04:05 sun,sat', '5 4 * * 0,6'],
  ['5 4 * * *', '04:05 sun,mon,tue,wed,thu,fri,sat', '5 4 * * *'],
])('the schedule %s is %s', (schedule, shown, written) => {
  const moments = momentsOf(schedule);
  expect(`${moments?.time} ${moments?.days}`).toBe(shown);
  expect(moments && scheduleOf(moments)).toBe(written);
});

// In turn: no schedule, an hour above 23, a day of the month, a day by name, and a text in another
// form.
test.each(['', '0 24 * * 1', '0 3 1 * *', '30 3 * * MON', '03:30 1,2,3'])(
  'the schedule "%s" can\'t be shown: it stays until another one is chosen',
  (schedule) => {
    expect(momentsOf(schedule)).toBeUndefined();
    const before = { isOn: true, schedule };
    // Switching off sends no schedule, so the device keeps the one that the page couldn't show.
    expect(planChanges({ ...before, isOn: false }, before, false)).toEqual({ isOn: false });
    // An unreadable schedule is compared as plain text, so any readable one differs from it and is
    // sent. `isOn` is the same as before and is left out.
    expect(planChanges({ ...before, schedule: '0 3 * * *' }, before, false)).toEqual({ schedule: '0 3 * * *' });
  },
);

test('the diagnosis gets the gateway, even if only a second router is online', () => {
  // The router that is online must not take the place of the gateway that is offline.
  const gwLayerDevices = [
    { serialNumber: 'G1', productType: 'VUX', onlineStatus: 'OFF' },
    { serialNumber: 'R1', productType: 'ZOQ', onlineStatus: 'ON' },
  ] as NetworkRecord['gwLayerDevices'];
  const network: NetworkRecord = { lnid: 'mixed', topoType: 'vuap', onlineZOQ: 1, gwLayerDevices };
  expect(diagnosisOf(network)).toMatchObject({ type: 'vuap', sn: 'G1', isVuOffline: true });
});

test('the timed restart is the same through the cloud and on site, and what is not changed stays', async () => {
  const far = { network: networkOf(sim, 'maplestreet001'), fromNimbo: true };
  expect(await readTimedRestart(far)).toMatchObject({ plan: { isOn: false }, isMixed: false, offlineDevices: [] });
  // `momentsOf` can't read "MON". If the schedule were rewritten on its way, the comparisons below
  // would show it.
  await saveTimedRestart(far, { isOn: true, schedule: '30 4 * * MON' });
  const here = { network: await onSite(sim, 'maplestreet001'), fromNimbo: false };
  const barn = { serialNumber: 'R2', productType: 'ZOQ', aliasName: 'Barn', onlineStatus: 'ON' } as DeviceRecord;
  // Stands in for one lookup in the cloud, which fills in the record itself. On site
  // `readMainDevices` waits for it before it names the other main devices, so "Barn" is listed
  // although only the device that answers is asked.
  jest.spyOn(masters, 'learnMasters').mockImplementationOnce(async (network) => {
    Object.assign(network, { mainDeviceSn: 'R1', mastersInCloud: [barn] });
    return true;
  });
  expect(await readTimedRestart(here)).toMatchObject({
    plan: { isOn: true, schedule: '30 4 * * MON' },
    otherDevices: ['Barn'],
  });
  // Only `isOn` is passed. `changePlan` adds the schedule that it has just read from the device,
  // and the read through the cloud then finds it unchanged.
  await saveTimedRestart(here, { isOn: false });
  expect(await readTimedRestart(far)).toMatchObject({ plan: { isOn: false, schedule: '30 4 * * MON' } });
});

describe('a session that ends meanwhile is renewed', () => {
  /** Ends them just before a command to this module. `spared`: how many commands pass first. */
  const endSessions = (module: string, spared: number) => {
    let left = spared;
    line.fault = async ({ data }) => {
      // The module is checked first, so commands to other modules don't use up `left`. With
      // `spared` 1, the first matching command passes and the second one finds its session gone.
      if (!JSON.stringify(data).includes(module) || left-- > 0) return undefined;
      // Without this, `left` would stay below 0 and each later matching command would end the
      // sessions again, including the one repeated after the renewal.
      line.mend();
      for (const { sessions } of sim.world.devices) sessions.clear();
      return undefined;
    };
  };

  test.each([true, false])('for a timed restart, through the cloud: %s', async (fromNimbo) => {
    const network = fromNimbo ? networkOf(sim, 'maplestreet001') : await onSite(sim, 'maplestreet001');
    const target = { network, fromNimbo };
    // A save first reads the settings and then writes them, so the sessions end before that read,
    // before the write, or before a later command. Each round has its own minute, so a plan left
    // by the round before can't pass for a new one.
    for (const spared of [0, 1, 2]) {
      endSessions('timeReboot', spared);
      await saveTimedRestart(target, { isOn: true, schedule: `${spared} 5 * * *` });
      expect(await readTimedRestart(target)).toMatchObject({ plan: { schedule: `${spared} 5 * * *` } });
    }
  });

  test.each(['iptv', 'ap_list'])('for television, before %s is read', async (module) => {
    const network = await onSite(sim, 'maplestreet001');
    // Nothing is spared: the first command that names the module already meets an ended session.
    endSessions(module, 0);
    expect(await readIptv(network)).toMatchObject({ isOpen: false });
  });
});

test('a user who may only read a shared network can’t change its timed restart', async () => {
  const { accounts, networks } = sim.world;
  const guest = accounts.find(({ account }) => account === 'colleague@example.com');
  const shared = networks.find(({ lnid }) => lnid === 'maplestreet001');
  // The share must exist before the guest signs in below.
  shared?.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
  await signIn(guest?.account);
  const network = { ...networkOf(sim, 'maplestreet001'), isShared: true, syncNimboStatus: 'SYNCOK' as const };
  const far = { network, fromNimbo: true };
  const { plan } = await readTimedRestart(far);
  // Asks for the opposite of the present state, so a write that got through would show in the read
  // that follows.
  await expect(saveTimedRestart(far, { isOn: !plan.isOn })).rejects.toThrow('may not');
  expect(await readTimedRestart(far)).toMatchObject({ plan });
  // The tests after this one expect the usual user again.
  await signIn();
});

test('only access points that can carry television are offered, and only what the user changed is written', async () => {
  const network = await onSite(sim, 'maplestreet001');
  const [carrier, otherDevice] = sim.world.devices.filter(
    ({ networkId, productType }) => networkId === network.lnid && productType === 'KIV',
  );
  // Both access points get the same product class, but only this one also gets the software
  // version. The list below therefore shows that the class alone isn't enough.
  Object.assign(carrier ?? {}, { productClass: 'HUX30', software: 'AP_3.0(1)B11P28, Release(05232710)' });
  Object.assign(otherDevice ?? {}, { productClass: 'HUX30' });
  const { accessPoints } = await readIptv(network);
  expect(accessPoints.map(({ serialNumber }) => serialNumber)).toEqual([carrier?.serialNumber]);
  const none = { isOpen: false, carriers: [] };
  const two = { isOpen: true, carriers: ['A1', 'B2'] };
  await saveIptv(network, none, two);
  // A1 and B2 are not among the access points offered here, so both are also reported as missing.
  expect(await readIptv(network)).toMatchObject({ ...two, missingCarriers: two.carriers });
  // By now a colleague has chosen C3.
  await saveIptv(network, two, { isOpen: true, carriers: ['A1', 'B2', 'C3'] });
  // `two` is what this user saw before, so the change is to drop A1 and add D4. Applied to A1, B2
  // and C3 on the device, it gives B2, C3 and D4, and the colleague's choice survives.
  await saveIptv(network, two, { isOpen: true, carriers: ['B2', 'D4'] });
  expect(await readIptv(network)).toMatchObject({ isOpen: true, carriers: ['B2', 'C3', 'D4'] });
  // Switching off leaves the carriers as they are, even though the new settings name none.
  await saveIptv(network, two, none);
  expect(await readIptv(network)).toMatchObject({ isOpen: false, carriers: ['B2', 'C3', 'D4'] });
});
