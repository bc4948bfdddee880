import { settings } from '#/core/settings';
import { kestroSetNetworkWireless } from '#/model/onSite/spare';
import { request2 } from '#/services/cloud/transport';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../simulator/air';
import { checkCodes } from '../../../simulator/device/runs';
import { makeFirmwareFile } from '../../../simulator/firmwareFile';
import type { Device, Lan } from '../../../simulator/world';
import { kestroGetSpeedTestResult, kestroStartSpeedTest } from './deviceSpeedTest';
import { kestroGetNetworkId, kestroSetNetworkId } from './enrolment';
import { isDeviceUpgrading, upgradeDevice } from './firmware';
import { kestroGetFlowCtrl } from './flowControl';
import { kestroGetIPTV, kestroSetIPTV } from './iptv';
import { kestroDeleteDevice } from './leaveNetwork';
import { kestroGetWanMllbConfig, kestroSetWanMllbConfig } from './lineBalancing';
import { kestroLogin } from './login';
import { getKestroWirelessMacFilter, setKestroWirelessMacFilter } from './macFilter';
import { type CheckItem, getDeviceCheckByCode, getDeviceCheckResult, startDeviceCheck } from './selfCheck';
import { kestroClearNetworkIdBand } from './spare/networkOfDevice';
import { pingIpTool, rebootDevice } from './spare/system';
import { kestroGetWanAdvancedConfig, kestroSetFlowCtrl } from './spare/traffic';
import { detectNetExistSwitchDevice } from './switchProbe';
import { kestroGetTimedRebootConfig, kestroSetTimedRebootConfig } from './timedReboot';
import { kestroGetTimeZone, kestroSetTimeZone } from './timeZone';
import { kestroAllStaList } from './userList';

const sim = useSimulator({ speed: 200 });
const GATEWAY_IP = '192.168.110.1';
let lan: Lan;
let gateway: Device;
let sid: string;

const signIn = () => kestroLogin('admin', gateway.password, 0, { stop: false });

beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  lan = sim.world.lans[0] as Lan;
  gateway = mainDeviceOf(sim.world, lan) as Device;
  sid = (await signIn()) ?? '';
});

test('a restarted device is away, comes back, and needs a new login', async () => {
  expect(await rebootDevice(sid)).toBe(true);
  await expect(signIn()).rejects.toThrow();
  await sim.world.clock.wait(45000);
  expect(await signIn()).toBeTruthy();
  expect(await kestroGetNetworkId(GATEWAY_IP, sid)).toMatchObject({ code: 1002 });
});

test('firmware is installed once it is on the device', async () => {
  gateway.software = 'old';
  await expect(upgradeDevice(GATEWAY_IP, sid)).rejects.toThrow('no firmware image');
  expect(await isDeviceUpgrading(GATEWAY_IP, sid, gateway.serialNumber)).toEqual({ success: false, message: '' });

  const form = new FormData();
  const image = makeFirmwareFile(gateway.productClass, gateway.recommended);
  form.append('file', new Blob([new Uint8Array(image)], { type: 'application/x-gzip' }), 'firmware.tar.gz');
  const upload = `${settings.endpoints.kestro}/cgi-bin/luci/api/upload/upgradeLocal?auth=${sid}`;
  expect(await request2(upload, { method: 'POST', data: form })).toMatchObject({ code: 0 });
  expect(await isDeviceUpgrading(GATEWAY_IP, sid, gateway.serialNumber)).toMatchObject({ success: true });

  expect(await upgradeDevice(GATEWAY_IP, sid)).toBe(true);
  await sim.world.clock.wait(95000);
  sid = (await signIn()) ?? '';
  expect(gateway.software).toBe(gateway.recommended);
  expect(await isDeviceUpgrading(GATEWAY_IP, sid, gateway.serialNumber)).toMatchObject({ success: false });
});

test('IPTV, bandwidth, timed restart and time zone keep what was not changed', async () => {
  const { data: iptv } = await kestroGetIPTV(sid);
  const newSettings = { ...iptv, enable: '1', kiv_list: 'QK1 QK2' } as never;
  expect(await kestroSetIPTV(sid, newSettings)).toMatchObject({ code: 0 });
  expect((await kestroGetIPTV(sid)).data).toEqual(newSettings);

  const { list } = await kestroGetFlowCtrl(GATEWAY_IP, sid);
  expect(await kestroSetFlowCtrl(GATEWAY_IP, sid, { tcSwitch: 'on' })).toMatchObject({ code: 0 });
  expect(await kestroGetFlowCtrl(GATEWAY_IP, sid)).toMatchObject({ tcSwitch: 'on', list });

  expect(await kestroSetTimedRebootConfig(GATEWAY_IP, sid, '0 4 * * 2', true)).toMatchObject({ success: true });
  const reboot = { enable: '1', time: '0 4 * * 2', type: 'week' };
  expect(await kestroGetTimedRebootConfig(GATEWAY_IP, sid)).toMatchObject({ data: reboot });

  expect(await kestroSetTimeZone(GATEWAY_IP, sid, 77, 'n1', 'GMT+01:00', 'Europe/Paris')).toMatchObject({ code: 0 });
  const zone = { version: '1.0.0', configId: 77, currentTime: 77, timezone: 'GMT+01:00', zonename: 'Europe/Paris' };
  expect((await kestroGetTimeZone(GATEWAY_IP, sid)).data).toMatchObject(zone);
});

test('two lines share the traffic', async () => {
  const weight_list = ['wan', 'wan1'].map((ifname) => ({ ifname, w: 1 }));
  const newSettings = { mode: 'weight', enable: '1', policy: 'session', intf_cnt: 2, weight_list } as const;
  expect(await kestroSetWanMllbConfig(GATEWAY_IP, sid, newSettings)).toMatchObject({ success: true });
  expect((await kestroGetWanMllbConfig(GATEWAY_IP, sid)).data).toEqual(newSettings);
  const { data } = await kestroGetWanAdvancedConfig(sid);
  expect(data?.[1]).toEqual({ code: 0, data: newSettings });

  const wan = [{ proto: 'dhcp' }, { proto: 'dhcp', ifname: 'wan1' }];
  const wireless = structuredClone(lan.documents.wireless);
  expect(await kestroSetNetworkWireless({ lnid: 'harborview0001', lgid: 'g7', kestroUserToken: sid }, { wan })).toBe(
    true,
  );
  expect(gateway.documents.network).toMatchObject({ wan, groupId: 'g7', lan: [{ limit: '250' }] });
  expect(lan.documents.wireless).toEqual(wireless);
});

test('a client that is filtered out leaves the Wi-Fi', async () => {
  const clients = async () => (await kestroAllStaList(GATEWAY_IP, sid, undefined, true)).list ?? [];
  const before = await clients();
  const { mac } = before[0] as { mac: string };
  const { data } = await getKestroWirelessMacFilter(sid);
  const macList = [{ mac, name: 'Camera' }];
  expect(await setKestroWirelessMacFilter(sid, { ...data, type: 'deny', macList })).toMatchObject({ code: 0 });
  expect((await clients()).length).toBe(before.length - 1);
  expect((await getKestroWirelessMacFilter(sid)).data?.macList).toEqual(macList);
});

test('what a device finds out about its surroundings', async () => {
  const near = sim.world.devices.find((device) => device.lanId === lan.id && device !== gateway) as Device;
  expect(await pingIpTool(sid, gateway.serialNumber, near.ip)).toBe(true);
  expect(await pingIpTool(sid, gateway.serialNumber, '192.168.99.99')).toBe(false);

  const probe = () => detectNetExistSwitchDevice(sid, gateway.serialNumber, gateway.productClass);
  expect(await probe()).toEqual({ code: 0, existSwitchDevice: true });
  const switches = sim.world.devices.filter(({ productType }) => productType === 'LOQ');
  for (const device of switches) device.status = 'OFF';
  expect(await probe()).toEqual({ code: 0, existSwitchDevice: false });
  for (const device of switches) device.status = 'ON';

  // On a busy machine the speed test could end between two requests.
  const began = sim.world.clock.now();
  const clock = jest.spyOn(sim.world.clock, 'now').mockReturnValue(began);
  await kestroStartSpeedTest(sid, 'wan');
  expect(await kestroGetSpeedTestResult(sid)).toMatchObject({ status: 'download' });
  clock.mockReturnValue(began + 17000);
  expect(await kestroGetSpeedTestResult(sid)).toMatchObject({ status: 'finish', download: '486.20' });
  clock.mockRestore();
});

test('a self-check ends, and each of its codes has its texts', async () => {
  lan.internet = false;
  expect(await startDeviceCheck(GATEWAY_IP, sid)).toMatchObject({ code: 0 });
  await sim.world.clock.wait(11000);
  const { data } = await getDeviceCheckResult(GATEWAY_IP, sid);
  lan.internet = true;
  expect(data?.process).toBe('100.00%');
  const faults = data?.list?.flatMap(({ list = [] }) => list) ?? [];
  expect(faults.length).toBeGreaterThan(0);

  const complete = (item: CheckItem) => Object.values(item).every((text) => text && !/missing|\{\{/.test(text));
  const screen = ['1000000011', '1000000012', '1000000013'].map((code) => ({ code, data: null }));
  for (const fault of [...faults, ...screen]) expect(complete(getDeviceCheckByCode(fault.code, fault.data))).toBe(true);
  for (const code of Object.values(checkCodes)) expect(getDeviceCheckByCode(code).name).toMatch(/^[A-Z][^[]+$/);

  expect(getDeviceCheckByCode(checkCodes.noLink, { port: 'WAN1' }).error).toContain('WAN1');
  const item = getDeviceCheckByCode('1999999999');
  expect(item).toEqual({ name: '1999999999', error: '', reason: '', advice: '' });
  item.error = 'changed';
  expect(getDeviceCheckByCode('1999999999').error).toBe('');
});

test('devices leave their network', async () => {
  const network = { lnid: gateway.networkId, kestroUserToken: sid, mainDeviceSn: gateway.serialNumber };
  const lost = sim.world.devices.find((device) => device.lanId === lan.id && device.status === 'OFF') as Device;
  expect(await kestroDeleteDevice(network, { snList: [gateway.serialNumber] })).not.toBe(0);
  expect(await kestroDeleteDevice(network, { snList: [lost.serialNumber] })).toBe(0);
  expect(sim.world.devices).not.toContain(lost);

  expect(await kestroClearNetworkIdBand(network)).toBe(true);
  expect(await kestroGetNetworkId(GATEWAY_IP, sid)).toMatchObject({ code: 0, data: { networkId: '0' } });
  await kestroSetNetworkId(GATEWAY_IP, sid, { networkId: 'new01', networkName: 'New', groupId: '0' });
  expect(gateway).toMatchObject({ networkId: 'new01', networkName: 'New' });
});
