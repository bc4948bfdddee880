import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../simulator/air';
import type { Device, Lan } from '../../../simulator/world';
import { kestroCmdArrUrl } from './batch';
import { _kestroDevList, fetchLoqDeviceListFromKestro, getKestroStaList } from './deviceLists';
import { kestroSetDevName } from './deviceName';
import { kestroLogin } from './login';
import { kestroGetNetBrideDevName } from './spare/bridgeLink';
import { kestroApList, kestroNeighbor, searchDevicesFromKestro } from './spare/deviceLists';
import { isLanWanSetCheck } from './spare/ports';
import { kestroCmdArr } from './spare/system';

const sim = useSimulator();
let gateway: Device;
let sid = '';
const network = { lnid: 'harborview0001', kestroUserToken: '' };
const devicesOnSite = () => sim.world.devices.filter(({ lanId }) => lanId === gateway.lanId);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  gateway = mainDeviceOf(sim.world, sim.world.lans[0] as Lan) as Device;
  sid = (await kestroLogin('admin', gateway.password, 0, { stop: false })) ?? '';
  network.kestroUserToken = sid;
});

test('long lists are read to their end, page by page', async () => {
  const points = devicesOnSite().filter(({ productType }) => /KIV|HUX/.test(productType));
  const { devices = [] } = await _kestroDevList(undefined, sid, { productType: 'KIV,HUX' });
  expect(devices.map(({ serialNumber }) => serialNumber).sort()).toEqual(
    points.map(({ serialNumber }) => serialNumber).sort(),
  );
  const { staList = [] } = await getKestroStaList(undefined, sid);
  expect(new Set(staList.map(({ mac }) => mac)).size).toBe(staList.length);
  expect(staList.length).toBeGreaterThan(100);
  expect(await kestroApList(sid, { size: 3 })).toMatchObject({ code: 0, list: { length: 3 } });
  const refusal = { success: false, isSessionOver: true, msg: expect.stringContaining('Error: ') };
  expect(await _kestroDevList(undefined, 'old')).toEqual(refusal);
});

test.each([
  ['one model of switch', { devType: 'LQ26-P' }, 2],
  ['offline access points', { productType: 'KIV', status: 'OFF' }, 1],
  ['switches that are off: none are seen', { productType: 'LOQ', status: 'OFF' }, 0],
  ['one model of access point', { productClass: 'HUX50' }, 3],
])('a search finds %s', async (_, search, count) => {
  const { success, devices } = await searchDevicesFromKestro(network, search);
  expect(success).toBe(true);
  expect(devices).toHaveLength(count);
});

test('a search by serial number asks where the device is', async () => {
  const find = async (productType: string) => {
    const { serialNumber: sn } = devicesOnSite().find((device) => device.productType === productType) as Device;
    const { devices = [] } = await searchDevicesFromKestro(network, { sn, productType });
    return devices.map(({ serialNumber }) => serialNumber === sn);
  };
  expect(await find('LOQ')).toEqual([true]);
  expect(await find('KIV')).toEqual([true]);
  expect(await searchDevicesFromKestro({ ...network, kestroUserToken: 'old' }, {})).toMatchObject({ success: false });
});

test('smart switches are listed by network, and their models without a prefix', async () => {
  const { code, loqData = [] } = await fetchLoqDeviceListFromKestro(sid, network.lnid);
  expect(code).toBe(0);
  expect(loqData[0]).toMatchObject({ status: 'ON', product: 'LOQ', deviceType: expect.stringMatching(/^LQ/) });
  expect(await fetchLoqDeviceListFromKestro(sid, 'another')).toMatchObject({ code: 0, loqData: [] });
  expect(await fetchLoqDeviceListFromKestro('old')).toMatchObject({ code: 1 });
});

test('several commands in one request', async () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  const commands = ['sysinfo', 'nonsense'].map((module) => ({ method: 'devSta.get', params: { module } }));
  const data = [
    { code: 0, data: expect.anything() },
    { code: 1, error: expect.anything() },
  ];
  expect(await kestroCmdArr(sid, commands)).toMatchObject({ code: 0, success: true, data });
  expect(await kestroCmdArrUrl('192.168.110.1', sid, commands)).toMatchObject({ success: true, data });
  expect(await kestroCmdArrUrl('192.168.99.99', sid, commands)).toMatchObject({ code: -1, success: false, data: '' });
});

test('names, neighbours and port editors', async () => {
  await kestroSetDevName(sid, { name: 'Front desk' });
  expect(await kestroGetNetBrideDevName(sid)).toBe('Front desk');
  expect((await kestroNeighbor(sid)).neighbor?.length).toBeGreaterThan(5);
  const none = { wanEnable: false, lanEnable: false };
  expect(await isLanWanSetCheck(sid, { productType: 'VUX', vuEnable: 'false' }, false)).toEqual(none);
  expect(await isLanWanSetCheck(sid, { productType: 'VUX', vuEnable: 'true' }, true)).toEqual({
    ...none,
    wanEnable: true,
  });
  expect(await isLanWanSetCheck(sid, { productType: 'KIV', vuEnable: 'true' }, true)).toEqual(none);
});
