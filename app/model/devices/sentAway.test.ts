import type { DeviceRecord } from './DeviceRecord';
import { explainOffline, isRestarting, noteRestart, noteSentAway, noteStates, taskOf } from './sentAway';

const ALL = 5;
const countsOf = (onlineCount: number) => ({ onlineCount, offlineCount: ALL - onlineCount, totalCount: ALL });
const networkWith = (lnid: string, onlineCount: number) => ({
  lnid,
  productTypeCountList: [{ productType: 'KIV', iconName: '', ...countsOf(onlineCount) }],
});
const deviceCalled = (serialNumber: string) => ({ serialNumber, onlineStatus: 'ON' }) as DeviceRecord;

/** `onlineCounts`: how many devices are online at each restart of one of them, and then now. */
test.each<[string, onlineCounts: number[], missingCount: number]>([
  ['two are away', [5, 5, 3], 0],
  ['the second restarts while the first is away', [5, 4, 3], 0],
  ['another one was offline before', [4, 3], 1],
])('devices that restart are not missing, others are: %s', (lnid, onlineCounts, missingCount) => {
  const onlineNow = onlineCounts.pop() ?? 0;
  for (const [index, onlineCount] of onlineCounts.entries()) {
    noteRestart(networkWith(lnid, onlineCount), deviceCalled(`${lnid} ${index}`));
  }
  expect(explainOffline({ lnid }, countsOf(onlineNow)).missingCount).toBe(missingCount);
});

test.each([
  ['it is away for more than five minutes', 5],
  ['the phone’s clock is set back', -60],
])('a device no longer restarts if %s', (name, minutes) => {
  const device = deviceCalled(name);
  noteRestart({ lnid: name }, device);
  const isAway = () => isRestarting({ ...device, onlineStatus: 'OFF' });
  expect(isAway()).toBe(true);
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60000);
  expect(isAway()).toBe(false);
  clock.mockRestore();
});

test('a device that is updated soon after its restart is shown as updated: its power must not be cut', () => {
  const device = deviceCalled('soon updated');
  noteRestart(networkWith('soon', ALL), device);
  noteSentAway(networkWith('soon', ALL), 'restarting');
  noteSentAway(networkWith('soon', ALL), 'updating');
  expect(isRestarting({ ...device, networkId: 'soon', onlineStatus: 'OFF' })).toBe(false);
  expect(explainOffline({ lnid: 'soon' }, countsOf(4)).task).toBe('updating');
});

test.each([
  ['a device', noteRestart],
  ['a network', (network: ReturnType<typeof networkWith>) => noteSentAway(network, 'restarting')],
])('%s that still restarts when all are updated is not missing', (lnid, restart) => {
  const device = deviceCalled(`${lnid} that restarts`);
  restart(networkWith(lnid, ALL), device);
  noteStates([{ ...device, onlineStatus: 'OFF' }]);
  noteSentAway(networkWith(lnid, ALL - 1), 'updating');
  expect(explainOffline({ lnid }, countsOf(ALL - 1)).missingCount).toBe(0);
});

test('devices that the cloud updates one after the other are not missing', () => {
  noteSentAway(networkWith('updated', ALL), 'updating');
  for (const onlineCount of [5, 4, 5, 4]) {
    expect(explainOffline({ lnid: 'updated' }, countsOf(onlineCount)).missingCount).toBe(0);
  }
});

test('a device that was offline before an update isn’t being updated', () => {
  const [unpluggedDevice, device] = ['unplugged', 'updated too'].map(deviceCalled) as [DeviceRecord, DeviceRecord];
  noteStates([{ ...unpluggedDevice, onlineStatus: 'OFF' }, device]);
  noteSentAway(networkWith('home', 1), 'updating');
  const taskOfOffline = (record: DeviceRecord) => taskOf({ ...record, networkId: 'home', onlineStatus: 'OFF' });
  expect([unpluggedDevice, device].map(taskOfOffline)).toEqual([undefined, 'updating']);
});
