/*
 * Runs `createCheck` and `measureSpot` against a simulated building, where phones are carried
 * between access points and join or leave the Wi-Fi. The simulator, `network`, `keep` and `last`
 * are shared, so what one test changes in the world reaches the next. Tests therefore put the
 * phones back at the first access point, and the Wi-Fi and the Internet back on. Time is real, so
 * results are awaited by polling.
 */
import axios from 'axios';
import { overlays } from '#/core/overlays';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { wifi } from '#/platform/wifi';
import { initSpeedTest } from '#/services/device/measurement';
import { useSimulator } from '#/testing/simulator';
import { joinWifi, leaveWifi } from '../../../../simulator/air';
import { startWalk as carry } from '../../../../simulator/walk';
import { createCheck } from './createCheck';
import { measureSpot } from './measureSpot';

// Phones and browsers return a blob, Node returns a text.
axios.interceptors.response.use((reply) =>
  reply.config.responseType === 'blob' ? { ...reply, data: { size: reply.data.length } } : reply,
);

const sim = useSimulator();
const phones = () => [...sim.world.phones.values()];
const points = () => sim.world.devices.filter(({ lanId, radios }) => lanId === 'office' && radios.length);
/**
 * Leaves each phone with one access point in reach. An index beyond the list gives an empty serial
 * number instead of an error.
 */
const standAt = (index: number) => {
  for (const phone of phones()) carry(sim.world, phone, [points()[index]?.serialNumber ?? '']);
};
const join = () => {
  for (const phone of phones()) joinWifi(sim.world, phone, 'MapleStreet', 'Maple-2026');
};
let network: NetworkRecord;

// The order matters: `join` and `standAt` loop over the phones that the world holds at that
// moment, and would do nothing if there were none yet.
beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  await wifi.getSSID();
  initSpeedTest();
  join();
  standAt(0);
  network = { ...networkOf(sim, 'maplestreet001'), mainSsid: 'MapleStreet', kestroPassword: 'Network-2026' };
});

const keep = jest.fn();
let last: ReturnType<typeof createCheck>;
// Stops the check even if an expectation failed halfway. Each new check has to be put into `last`
// for this. `stop` is also called on checks that have already stopped, so it must bear repetition.
afterEach(() => last.stop());

/**
 * Polls up to 200 times, 25 ms apart, so for about five seconds, and then fails at the expectation
 * instead of waiting on.
 */
const until = async (isDone: () => boolean) => {
  for (let i = 0; i < 200 && !isDone(); i++) await new Promise((resolve) => setTimeout(resolve, 25));
  expect(isDone()).toBe(true);
};

test('records each change of access point, also after a gap without Wi-Fi', async () => {
  const check = createCheck(network, keep, undefined, 40);
  last = check;
  const { get } = check;
  check.start();
  // A second start must do no harm: one move below still has to give exactly one entry in
  // `historyRoaming`.
  check.start();
  await until(() => get().signal.values.length > 3 && get().pings.values.length > 0);
  expect(get()).toMatchObject({ connectStatus: 'normal', connectSsid: 'MapleStreet', historyRoaming: [] });
  standAt(1);
  await until(() => get().historyRoaming.length === 1);

  await new Promise((resolve) => setTimeout(resolve, 200));
  phones().forEach(leaveWifi);
  await until(() => get().connectStatus === 'dropped');
  // These 300 ms off the Wi-Fi carry the checks below: an outage of more than 250 ms, and a loss
  // above 3, which `singleRoamingScore` rates "1".
  await new Promise((resolve) => setTimeout(resolve, 300));
  standAt(0);
  join();
  await until(() => get().historyRoaming.length === 2);
  expect(get().historyRoaming[1]?.packetLoss).toBeGreaterThan(3);

  check.stop();
  const { rssiAllyData, netDeviceStatus, outages = [], pointNames } = check.result();
  // Exactly one outage is expected, so the first move, made without leaving the Wi-Fi, must not
  // count as one.
  expect(outages.map(({ from, to }) => to - from)).toEqual([expect.any(Number)]);
  expect(outages[0]?.to).toBeGreaterThan((outages[0]?.from ?? 0) + 250);
  expect(Object.values(pointNames ?? {})).toContain(points()[1]?.hostName);
  expect(rssiAllyData.every((dbm) => dbm > -127)).toBe(true);
  // The user may open the report before the devices have answered.
  expect(netDeviceStatus).toMatchObject({ upgradeInfo: { status: 'ERROR' }, aplist: [] });
  await check.readDevices();
  expect(check.result().netDeviceStatus.aplist.length).toBeGreaterThan(0);
  expect(check.result().netDeviceStatus.upgradeInfo.status).toMatch(/NONEED|NEEDUPDATE/);
});

test('a new access point after a sleep is no roaming; a walk can be continued', async () => {
  standAt(0);
  const first = createCheck(network, keep, undefined, 40);
  last = first;
  first.start();
  await until(() => first.get().signal.values.length > 3);
  first.stop();

  // Continues from the first check's result. The new check has to keep the old `checkStart`
  // instead of setting its own.
  last = createCheck(network, keep, first.result(), 40);
  const { get, start } = last;
  start();
  await until(() => get().signal.values.length > 3);
  // Holds the real function. If the mock called `Date.now` itself, it would call itself without
  // end.
  const current = Date.now;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => current() + 15000);
  // The move falls together with a clock that jumps 15 seconds ahead, as after a sleep. Neither a
  // roaming nor an outage may come of it.
  standAt(1);
  await until(() => get().signal.values.length > 8);
  clock.mockRestore();
  expect(get().historyRoaming).toEqual([]);
  expect(last.result()).toMatchObject({ checkStart: first.result().checkStart, outages: [] });
  expect(last.result().rssiAllyData.length).toBeGreaterThan(10);
  standAt(0);
});

test('an iPhone tells no signal, but its access points are recorded; the walk is saved without a spot', async () => {
  const untold = () => Promise.reject(new TypeError('getCurrentSignalStrength is not a function'));
  const told = [
    jest.spyOn(wifi, 'getCurrentSignalStrength').mockImplementation(untold),
    jest.spyOn(wifi, 'getCurrentLinkSpeed').mockResolvedValue(0),
  ];
  // The earlier tests share this mock. Without clearing it, their calls would satisfy the wait
  // below before this check has saved anything.
  keep.mockClear();
  last = createCheck(network, keep, undefined, 40);
  const { get, start, stop } = last;
  start();
  await until(() => get().pings.values.length > 3);
  standAt(1);
  await until(() => get().historyRoaming.length === 1 && keep.mock.calls.length > 0);
  expect(get().signal.values).toEqual([]);
  expect(keep.mock.lastCall[0]).toMatchObject({ speedTestResult: [], historyRoaming: get().historyRoaming });
  stop();
  // The last argument is the seconds per way: 1 instead of the default 10. Download, upload and
  // scan still take a while, hence the longer time limit of the test.
  const spot = await measureSpot(network, new AbortController().signal, () => {}, 1);
  expect(spot).toMatchObject({
    downloadSpeed: expect.stringMatching(/^\d/),
    connectApInfo: { accessType: expect.any(String) },
  });
  // The link speed of 0 must reach `measureSpot` as undefined, since `toFixed` would turn 0 into
  // "0.00" for `negotiateRate`.
  expect([spot.rssi, spot.negotiateRate, spot.throughput]).toEqual([undefined, undefined, undefined]);
  for (const one of told) one.mockRestore();
  standAt(0);
}, 30000);

test('a spot has its speeds, interference and access point; without the Internet the test fails', async () => {
  const go = new AbortController().signal;
  expect(await measureSpot(network, go, () => {}, 1)).toMatchObject({
    downloadSpeed: expect.stringMatching(/^\d+\.\d\d$/),
    isInterfereOk: expect.any(Boolean),
    connectApInfo: { serialNumber: points()[0]?.serialNumber, accessType: expect.stringMatching(/G$/) },
  });
  // The phone stays on its Wi-Fi, so `missingWifi` raises no objection and the download is what
  // fails. The next test measures again and needs the Internet back.
  for (const lan of sim.world.lans) lan.internet = false;
  await expect(measureSpot(network, go, () => {}, 1)).rejects.toThrow(/download/);
  for (const lan of sim.world.lans) lan.internet = true;
}, 30000);

test('the password is neither sent to a device nor asked for', async () => {
  // Sums the sessions of all devices, so a login on any of them would show as a higher number.
  const sessions = () => sim.world.devices.reduce((sum, device) => sum + device.sessions.size, 0);
  const before = sessions();
  // With an ended token and a wrong password the access point must still be found, because the
  // cloud looks it up by its BSSID.
  const expired = { ...network, kestroUserToken: 'ended', kestroPassword: 'Wrong-2026' };
  const go = new AbortController().signal;
  expect(await measureSpot(expired, go, () => {}, 1)).toMatchObject({
    connectApInfo: { serialNumber: points()[0]?.serialNumber, accessType: expect.stringMatching(/G$/) },
  });
  // On another Wi-Fi, `measureSpot` stops before the first speed test, with an advice that names
  // the right one. No dialog may have opened by then.
  for (const phone of phones()) expect(joinWifi(sim.world, phone, '@Tolvar-m7F3A')).toBe('joined');
  await expect(measureSpot(expired, go, () => {}, 1)).rejects.toThrow('MapleStreet');
  expect([sessions(), overlays.list()]).toEqual([before, []]);
  join();
}, 30000);
