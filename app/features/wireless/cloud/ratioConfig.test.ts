/*
 * Runs the functions of ratioConfig and controllerScan against a simulated cloud, over a line on
 * which a test can set faults. The tests share one simulated world and depend on their order: the
 * scene chosen in the first is expected again in a later one, and the controller that one test
 * sets up serves the next.
 */
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { cancelControllerScan, orderControllerScan, startControllerScan } from './controllerScan';
import {
  autoConfigRatio,
  checkRatioConfig,
  checkRatioConfigAC,
  getLatestRatioLog,
  selectWifiEnvironment,
  switchGroupScanConfig,
} from './ratioConfig';

const sim = useSimulator({ speed: 300 });
const line = useFaultyLine(sim);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
// A fault that one test leaves on the line must not reach the next.
beforeEach(() => line.mend());

/** Runs `work` for the office, whose access points are of the kuma family here. */
const atOffice = <T>(work: (network: NetworkRecord) => Promise<T>) => {
  const network = networkOf(sim, 'maplestreet001');
  // This is repeated at each call, so a device of the office that has radios becomes an 'AP' again
  // even if a test has given it another type.
  for (const device of sim.world.devices) {
    if (device.networkId === network.lnid && device.radios.length) device.productType = 'AP';
  }
  return work(network);
};
/**
 * Hands out the network's own object, so what a test writes to it changes the simulated cloud.
 */
const documents = () => sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001')?.documents ?? {};

test('a run goes on in the cloud until it has ended, and tells what it changed', async () => {
  expect(await atOffice(getLatestRatioLog)).toMatchObject({ success: false });
  expect(await atOffice((network) => selectWifiEnvironment(network, 'HOTEL'))).toEqual({ success: true, msg: '' });
  expect(await atOffice(checkRatioConfig)).toMatchObject({ status: 'READY', scene: 'HOTEL', optimizeEnable: false });
  expect(await atOffice(autoConfigRatio)).toEqual({ success: true, msg: '' });
  expect(await atOffice(checkRatioConfig)).toMatchObject({ status: 'EXECUTING', id: expect.stringMatching(/^rrm/) });
  // Polls without a pause. An 'ERROR' ends the loop too, and then the expectations below fail.
  while ((await atOffice(checkRatioConfig)).status === 'EXECUTING');
  const log = await atOffice(getLatestRatioLog);
  expect(log).toMatchObject({ success: true, rrmStatus: 'complete', scene: 'HOTEL', count: 6 });
  // `toMatchObject` does not narrow the type, so the cast picks the successful variant.
  const { modifyCount, modifyList = [] } = log as Extract<typeof log, { success: true }>;
  // Counts access points, not radios: two changed radios with the same `ap_sn` count once.
  expect(modifyCount).toBe(new Set(modifyList.map(({ ap_sn }) => ap_sn)).size);
  expect(modifyList.every(({ channel, channel_adv_not_only_tl }) => channel !== channel_adv_not_only_tl)).toBe(true);
});

test('a failed run is reported as failed', async () => {
  documents().rrmFails = true;
  await atOffice(autoConfigRatio);
  while ((await atOffice(checkRatioConfig)).status === 'EXECUTING');
  // `success` says that the log could be read; only `rrmStatus` tells how the run ended.
  expect(await atOffice(getLatestRatioLog)).toMatchObject({ success: true, rrmStatus: 'failed' });
  // The world outlives this test, and later runs must not fail.
  delete documents().rrmFails;
});

test('refusals come back as texts for the user', async () => {
  // Without a group id, `Number(undefined)` is NaN, and the check ends before it sends a request.
  expect(await checkRatioConfig({} as NetworkRecord)).toMatchObject({
    status: 'ERROR',
    msg: expect.stringContaining('could not be synchronised'),
  });
  expect(line.requests).toHaveLength(0);
  // An answer with neither `data` nor a message gets the general text.
  line.fault = ({ route }) => (route.includes('/runs') ? { code: 0 } : undefined);
  expect(await atOffice(checkRatioConfig)).toEqual({ status: 'ERROR', msg: 'There is nothing to optimise' });
  // The cloud's own message says that no device is online; the user gets advice in its place.
  line.fault = ({ route }) => (route.includes('optimize/auto') ? { code: 1, msg: '网点下无在线设备' } : undefined);
  expect(await atOffice(autoConfigRatio)).toMatchObject({
    success: false,
    msg: 'Wait until the cloud manages the devices, then optimise',
  });
  // A refused result means a run without one, so the log still succeeds, with counts of 0.
  line.fault = ({ route }) => (route.includes('/result') ? { code: 5 } : undefined);
  expect(await atOffice(getLatestRatioLog)).toMatchObject({ success: true, count: 0, modifyCount: 0 });
});

test('switching the scan for new access points keeps the kind of place', async () => {
  expect(await atOffice((network) => switchGroupScanConfig(network, true))).toEqual({ success: true, msg: '' });
  // The scan switch and the scene are stored under different paths and merged on reading; HOTEL
  // dates from the first test.
  expect(await atOffice(checkRatioConfig)).toMatchObject({ isTriggerScanByFirstOnline: true, scene: 'HOTEL' });
});

test('a controller’s scan waits for its scheduledAt, can be called off, or begins at once', async () => {
  expect(await atOffice(checkRatioConfigAC)).toEqual({ success: false, msg: 'Add an access controller first.' });
  const [gateway] = sim.world.devices.filter(({ networkId }) => networkId === 'maplestreet001');
  if (gateway) gateway.productType = 'AC';
  // An empty list of scans is a success without details, whereas no list at all means that there
  // is no controller.
  expect(await atOffice(checkRatioConfigAC)).toEqual({ success: true, rrmDetails: undefined });
  const acSn = `${gateway?.serialNumber}`;
  // A day ahead on the simulator's clock, so that the scan is still waiting when it is read back.
  const scheduleTime = sim.world.clock.now() + 24 * 3600 * 1000;
  await atOffice(({ nimboGroupId }) => startControllerScan(nimboGroupId, acSn, scheduleTime));
  const plannedScan = await atOffice(checkRatioConfigAC);
  expect(plannedScan).toMatchObject({ rrmDetails: { scheduleTime } });
  // `scheduledTimeOf` takes a scan for a waiting one only if `state` is absent.
  expect(plannedScan).not.toHaveProperty('rrmDetails.state');
  await atOffice(({ nimboGroupId }) => cancelControllerScan(nimboGroupId, acSn));
  expect(await atOffice(checkRatioConfigAC)).toEqual({ success: true, rrmDetails: undefined });
  await atOffice(({ nimboGroupId }) => startControllerScan(nimboGroupId, acSn));
  expect(await atOffice(checkRatioConfigAC)).toMatchObject({ rrmDetails: { state: 0 } });
});

test('an order to a controller is carried out once, and keeps another user’s schedule', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const scans = () => documents().rrm.scans as { state?: number; scheduleTime?: number }[];
  // Removes the scan that the previous test has left running.
  documents().rrm.scans = [];
  const scheduledAt = sim.world.clock.now() + 24 * 3600 * 1000;
  // Only writes lose their answer. The order must then find out by reading that it has been
  // carried out, and must not throw.
  line.fault = ({ method, route }) => (method !== 'GET' && route.includes('/controller') ? 'lost' : undefined);
  await orderControllerScan(network, 'schedule', {}, scheduledAt);
  expect(scans()).toMatchObject([{ scheduleTime: scheduledAt }]);
  line.mend();
  // The user has seen no schedule (`{}`), but one is set. The extra millisecond matters: an order
  // for exactly `scheduledAt` would count as done and return quietly.
  for (const order of ['scan', 'schedule'] as const) {
    await expect(
      orderControllerScan(network, order, {}, order === 'scan' ? undefined : scheduledAt + 1),
    ).rejects.toThrow('Somebody else');
  }
  await orderControllerScan(network, 'cancel', { scheduleTime: scheduledAt });
  expect(scans()).toHaveLength(0);
  await orderControllerScan(network, 'scan', {});
  // Finds the scan running and sends nothing, so there is still one scan.
  await orderControllerScan(network, 'scan', {});
  expect(scans()).toHaveLength(1);
  // A running scan is reported before the schedules are compared, so the time passed here has no
  // effect.
  await expect(orderControllerScan(network, 'cancel', { scheduleTime: scheduledAt })).rejects.toThrow(
    'running already',
  );
});

test('a refusal without a message counts as a refusal', async () => {
  // `autoConfigRatio` searches the message for a text, so null must have become a string by then.
  line.fault = ({ route }) => (route.includes('optimize/auto') ? { code: 5, msg: null as never } : undefined);
  expect(await atOffice(autoConfigRatio)).toMatchObject({ success: false });
});
