import type { DeviceRecord } from './DeviceRecord';
import { explainOffline, isRestarting, noteBack, noteOnlineCount, noteRestart, noteSentAway } from './sentAway';

const ALL = 5;
const countsOf = (onlineCount: number) => ({ onlineCount, offlineCount: ALL - onlineCount, totalCount: ALL });

/** A step is a number of devices that the cloud counts as online, or a device that restarts (`A`) or is back (`A back`). */
test.each<[string, (number | string)[], missingCount: number]>([
  ['two are away', [5, 'A', 'B', 3], 0],
  ['one of them is back', [5, 'A', 'B', 3, 4], 0],
  ['one of them fails after its return', [5, 'A', 'B', 3, 4, 3], 1],
  ['the other one is back after that', [5, 'A', 'B', 3, 4, 3, 4, 3], 2],
  ['the cloud notices the last one late', [5, 'A', 'B', 'C', 3, 4, 3], 0],
  ['one is known to be back before the cloud counts it', [5, 'A', 'B', 3, 'A back', 4], 0],
  ['the second restarts while the first is away', [5, 'A', 4, 'B', 3, 4], 0],
  ['another one was offline before', [4, 'A', 3], 1],
])('devices that restart are not missing, others are: %s', (name, steps, missingCount) => {
  const lnid = name;
  const deviceCalled = (sn = '') => ({ serialNumber: `${lnid} ${sn}`, onlineStatus: 'ON' }) as DeviceRecord;
  let onlineCount = ALL;
  for (const step of steps) {
    const [sn, isBack] = `${step}`.split(' ');
    if (typeof step === 'number') {
      onlineCount = step;
      noteOnlineCount(lnid, step);
    } else if (isBack) {
      noteBack(lnid, [deviceCalled(sn).serialNumber]);
    } else {
      const productTypeCountList = [{ productType: 'KIV', iconName: '', ...countsOf(onlineCount) }];
      noteRestart({ lnid, productTypeCountList }, deviceCalled(sn));
    }
  }
  expect(explainOffline({ lnid }, countsOf(onlineCount)).missingCount).toBe(missingCount);
});

test('a device still restarts when another one is back', () => {
  const networkWith = (onlineCount: number) => ({
    lnid: 'office',
    productTypeCountList: [{ productType: 'KIV', iconName: '', ...countsOf(onlineCount) }],
  });
  const [first, second] = ['FIRST', 'SECOND'].map(
    (serialNumber) => ({ serialNumber, onlineStatus: 'ON' }) as DeviceRecord,
  );
  noteOnlineCount('office', 5);
  noteRestart(networkWith(5), first as DeviceRecord);
  noteOnlineCount('office', 4);
  noteRestart(networkWith(4), second as DeviceRecord);
  for (const onlineCount of [3, 4]) noteOnlineCount('office', onlineCount);
  expect(isRestarting({ ...second, onlineStatus: 'OFF' })).toBe(true);
});

test('a restart is over if the phone’s clock is set back', () => {
  const device = { serialNumber: 'THIRD', onlineStatus: 'ON' } as DeviceRecord;
  noteRestart({ lnid: 'shop' }, device);
  const isAway = () => isRestarting({ ...device, onlineStatus: 'OFF' });
  expect(isAway()).toBe(true);
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() - 3600000);
  expect(isAway()).toBe(false);
  clock.mockRestore();
});

/** Numbers of devices that the cloud counts as online, every two minutes. */
test.each<[string, number[], missingCount: number]>([
  ['the first is away', [5, 4], 0],
  ['the next one goes after the first is back', [4, 5, 4], 0],
  ['one fails long after all are back', [4, 5, 5, 5, 4], 1],
])(
  'devices that the cloud updates one after the other are not missing, others are: %s',
  (lnid, counts, missingCount) => {
    jest.useFakeTimers();
    noteSentAway({ lnid, productTypeCountList: [{ productType: 'KIV', iconName: '', ...countsOf(ALL) }] }, 'updating');
    for (const onlineCount of counts) {
      jest.advanceTimersByTime(2 * 60000);
      noteOnlineCount(lnid, onlineCount);
    }
    expect(explainOffline({ lnid }, countsOf(counts.at(-1) ?? 0)).missingCount).toBe(missingCount);
    jest.useRealTimers();
  },
);
