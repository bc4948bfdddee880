/*
 * Runs the depth test against one simulated network and checks the states it tells, the verdict
 * and the texts of its errors. Most tests go through `run`, which hands each state to the test, so
 * a test can abort, cut the Internet or take the phone off the Wi-Fi in the middle of a
 * measurement. The network, the access point and the world are shared, so order matters: the first
 * test sets a port to 10, and later ones expect that rate without setting it again.
 */
import axios from 'axios';
import { I18n } from '#/core/text/I18n';
import { onSite } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { measurement } from '#/platform/measurement';
import { useSimulator } from '#/testing/simulator';
import { joinWifi, leaveWifi } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import { measureWifi } from './measureLinks';
import type { PhoneTest } from './measurePhone';
import { type DepthTest, runDepthTest } from './runDepthTest';
import { Stopped } from './Stopped';

// Phones and browsers return a blob, Node returns a text.
axios.interceptors.response.use((reply) =>
  reply.config.responseType === 'blob' ? { ...reply, data: { size: reply.data.length } } : reply,
);
// The real time helpers stay in use, timeouts included; just the pause is replaced. It lasts 50 ms
// whatever duration the caller asks for.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 50)),
}));

const sim = useSimulator({ speed: 50 });
let network: NetworkRecord;
let point: Device;

const testResult: PhoneTest = {
  ssidName: 'MapleStreet',
  download: 9.4,
  upload: 9,
  speedData: [0],
  speedUpload: [0],
  isOvraDevice: true,
};

/**
 * Returns the last state told. If the depth test rejects, that state is lost with it, so the tests
 * of failures collect states through `tell` instead.
 */
const run = async (signal = new AbortController().signal, tell: (state: DepthTest) => void = () => {}) => {
  let last: DepthTest | undefined;
  await runDepthTest({ network, testResult, netRss: -50 }, signal, (state) => {
    last = state;
    tell(state);
  });
  return last;
};

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(console, 'debug').mockImplementation(() => {});
  jest.spyOn(networkStore, 'updateNetwork').mockResolvedValue();
  Object.assign(sim.world.newPhone, { near: ['office'], ssid: 'MapleStreet', known: { MapleStreet: 'Maple-2026' } });
  network = await onSite(sim, 'maplestreet001');
  point = sim.world.devices.find(({ hostName }) => hostName === 'Open space') as Device;
});

test('a slow port between gateway and access point is found by what the devices measure', async () => {
  // The port is looked up from the access point's side: `parentSn` leads to the device above it,
  // `parentPort` to the port there.
  const port = sim.world.devices
    .find(({ serialNumber }) => serialNumber === point.parentSn)
    ?.ports.find(({ name }) => name === point.parentPort);
  // If no port is found, the change lands on a throwaway object instead of throwing, and the rate
  // of 10 expected below has to reveal it.
  Object.assign(port ?? {}, { speed: 10 });
  const test = await run();
  // The gateway gets 486.2 from the Internet, but the access point gets 8 through a port of 10, so
  // the weak link lies between the two.
  expect(test).toMatchObject({
    topoType: 'vuap',
    apInfo: { serial_num: point.serialNumber },
    apName: 'Open space',
    apToNet: { rxrate: 10, download: 8 },
    vuToNet: { rxrate: 1000, download: 486.2, upload: 96.4 },
    verdict: { weakLink: 'apToVu' },
    unmeasured: [],
  });
  expect(test?.devToAp.download).toBeGreaterThan(0);
  // The access point keeps no file.
  expect(point.documents.wifiTest).toBeUndefined();
}, 30000);

test('leaving ends the test, and the access point keeps no file', async () => {
  const leaving = new AbortController();
  // Aborts from inside `tell` once a state has an upload rate, so the run is stopped after
  // measuring has begun, not before.
  const leave = ({ devToAp }: DepthTest) => devToAp.upload && leaving.abort();
  await expect(run(leaving.signal, leave)).rejects.toThrow(Stopped);
  expect(point.documents.wifiTest).toBeUndefined();
});

test('an access point that falls silent does not hold up the test', async () => {
  // These three stay real because the loop below waits with `setImmediate`, which would never fire
  // on a faked clock.
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
  const silent = () => new Promise<never>(() => {});
  const sent = jest.spyOn(measurement, 'speedTestUpload').mockImplementation(silent);
  // Deleting hangs too, so the cleanup after the failed upload must not wait forever either.
  const deleted = jest.spyOn(measurement, 'speedTestDeleteRemoteFile').mockImplementation(silent);
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nothing handles it.
  const end = expect(measureWifi('MapleStreet', 'sid', new AbortController().signal, () => {})).rejects.toThrow(
    I18n.t('depthNetSpeed.terminalToApUploadAbnormal'),
  );
  // The clock may move only once the upload has been called.
  while (!sent.mock.calls.length) await new Promise(setImmediate);
  await jest.advanceTimersByTimeAsync(40000);
  await end;
  jest.useRealTimers();
  sent.mockRestore();
  deleted.mockRestore();
}, 10000);

test('a failed measurement leaves no unfinished rate', async () => {
  const lan = sim.world.lans.find(({ id }) => id === 'office');
  const told: DepthTest[] = [];
  const breakOff = (state: DepthTest) => {
    told.push(state);
    if (lan && state.apToNet.download) lan.internet = false;
  };
  await expect(run(undefined, breakOff)).rejects.toThrow(I18n.t('depthNetSpeed.apToNetMeasureAbnormal'));
  // Shows that a rate had been told before the break; without it, the missing download below would
  // prove nothing.
  expect(told.some(({ apToNet }) => apToNet.download)).toBe(true);
  expect(told.at(-1)?.apToNet).toEqual({ rxrate: 10, download: undefined });
  // The world is shared, so the next test needs the Internet back.
  Object.assign(lan ?? {}, { internet: true });
}, 30000);

test('if the phone has left the Wi-Fi, no device is blamed', async () => {
  const phones = [...sim.world.phones.values()];
  // The cable's rate is told while `current` is still `devToAp`, so the failure counts for the
  // phone's own link.
  const leave = ({ apToNet }: DepthTest) => {
    if (apToNet.rxrate) for (const phone of phones) leaveWifi(phone);
  };
  await expect(run(undefined, leave)).rejects.toThrow(I18n.t('depthNetSpeed.terminalToApMeasureAbnormal'));
  for (const phone of phones) joinWifi(sim.world, phone, 'MapleStreet');
}, 30000);

test('a gateway without Internet gives no verdict, and the links before it stay measured', async () => {
  // With this firmware, the access point can't measure.
  point.software = 'AP_3.0(1)B9P2, Release(06180902)';
  Object.assign(sim.world.lans.find(({ id }) => id === 'office') ?? {}, { internet: false });
  const told: DepthTest[] = [];
  await expect(run(undefined, (state) => told.push(state))).rejects.toThrow(
    I18n.t('depthNetSpeed.vuToNetMeasureAbnormal'),
  );
  expect(told.at(-1)).toMatchObject({ current: undefined, apToNet: { rxrate: 10 } });
});
