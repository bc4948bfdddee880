import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getWarnLog } from '#/services/cloud/monitor';
import { callInTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { bandwidthFault } from './askBandwidth';
import { fillDay, lastDay } from './fillDay';
import { readExperience } from './readExperience';
import { gatewayTraffic, readTraffic, writeBandwidth } from './readTraffic';

const sim = useSimulator();
const MINUTE = 60000;
const MEGABIT = 1024 * 1024;
const span = lastDay(1.7e12);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

const readings = (...minutes: number[]) =>
  minutes.map((minute) => ({ time: span.start + minute * MINUTE, values: [minute + 1] }));
const minutesOf = (day: { time: number }[]) => day.map(({ time }) => Math.round((time - span.start) / MINUTE));

test('a day has a point every five minutes, whatever the clocks of the devices say', () => {
  const day = fillDay(readings(120, 140, 145.05), span);
  expect(minutesOf(day).slice(24, 30)).toEqual([120, 125, 130, 135, 140, 145]);
  expect(day.filter(({ values }) => values[0])).toHaveLength(3);
  expect(day).toHaveLength(288);
  expect(day[0]?.time).toBeGreaterThanOrEqual(span.start);
  const wrong = [
    { time: 0, values: [9] },
    ...readings(10),
    { time: 1e15, values: [9] },
    { time: Number.NaN, values: [9] },
  ];
  expect(fillDay(wrong, span).filter(({ values }) => values[0])).toHaveLength(1);
  expect(fillDay([{ time: 0, values: [9] }], span)).toEqual([]);
});

test('without a limit, the peak of the day is shown instead, and called so', () => {
  const points = [{ gatherTime: span.end, inputRate: 0.4 * MEGABIT, outputRate: 3 * MEGABIT }];
  expect(gatewayTraffic(points, span, 'UTC', 0)).toMatchObject({ limit: 0.4, bandwidth: 1, isPeak: true });
  expect(gatewayTraffic(points, span, 'UTC', 50)).toMatchObject({ limit: 50, bandwidth: 50, isPeak: false });
  const unread = gatewayTraffic(points, span, 'UTC', undefined);
  expect([unread.limit, unread.bandwidth]).toEqual([undefined, undefined]);
  expect([unread.up.at(-1), unread.down.at(-1), unread.labels.at(-1)]).toEqual([3, 0.4, '22:13']);
});

test.each([
  ['', 'bandwidthTip1'],
  ['fast', 'bandwidthTip2'],
  ['1.5', 'bandwidthTip2'],
  ['1001', 'bandwidthTip3'],
  ['-1', 'bandwidthTip3'],
  ['0', ''],
  ['1000', ''],
])('a limit of "%s" Mbps', (text, fault) => expect(bandwidthFault(text)).toBe(fault && `NetInfoDetail.${fault}`));

const gateway = (productClass: string, softwareVersion: string): NetworkRecord => {
  const foundDevice = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'VUX');
  const device = { serialNumber: `${foundDevice?.serialNumber}`, productType: 'VUX', productClass, softwareVersion };
  const off = { ...device, serialNumber: 'off', onlineStatus: 'OFF' };
  return {
    ...networkOf(sim, 'maplestreet001'),
    gwLayerDevices: [off, { ...device, onlineStatus: 'ON' }] as NetworkRecord['gwLayerDevices'],
  };
};

test('the first gateway that is online reports the traffic, or the cloud adds it up', async () => {
  const recent = gateway('VU50-P', 'VU_3.0(1)B30P1, Release(09181507)');
  const { sn = '', labels } = await readTraffic(recent);
  expect(sn).toBe(recent.gwLayerDevices?.[1]?.serialNumber);
  expect(labels.length).toBeGreaterThan(280);
  await writeBandwidth(recent, sn, 80);
  expect(await readTraffic(recent)).toMatchObject({ limit: 80, bandwidth: 80, sn });
  expect((await readTraffic(gateway('KOV60', 'KUMA_1.0'))).sn).toBe(sn);
  expect((await readTraffic(gateway('VU50-P', 'VU_3.0(1)B11P1, Release(09181507)'))).sn).toBeUndefined();
});

test('the limit of a shared network is set in its owner’s tenant', async () => {
  const { serialNumber } =
    sim.world.devices.find(({ lanId, productType }) => lanId === 'cafe' && productType === 'VUX') ?? {};
  // The last request may have been in the user's own tenant.
  await callInTenant({}, () => getWarnLog({ page: 1, perPage: 1 }));
  await expect(writeBandwidth(networkOf(sim, 'oldtowncafe001'), `${serialNumber}`, 70)).resolves.toBeUndefined();
});

test('a day without an answer is an error, that of a network without a cloud is empty', async () => {
  const office = networkOf(sim, 'maplestreet001');
  expect((await readExperience(office)).labels.length).toBeGreaterThan(280);
  expect((await readExperience({ ...office, lnid: `old_${office.nimboGroupId}` })).labels.length).toBeGreaterThan(280);
  expect((await readExperience({ ...office, nimboGroupId: undefined })).labels).toEqual([]);
  await expect(readExperience({ ...office, nimboGroupId: 1 })).rejects.toThrow();
  await expect(readTraffic({ ...office, nimboGroupId: 1 })).rejects.toThrow();
});
