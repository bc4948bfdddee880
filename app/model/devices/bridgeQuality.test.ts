import { onSite, signIn } from '#/model/signIn.fixture';
import { getRealTopoData } from '#/model/topology/getRealTopoData';
import { useSimulator } from '#/testing/simulator';
import { getWirelessBridgeQuality, getWirelessBridgQualityName } from './bridgeQuality';
import { getDevicesList } from './getDevicesList';

const sim = useSimulator();

const home = () => onSite(sim, 'birchroad00007');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = 'BirchRoad7';
  await signIn('owner@example.com');
});

test.each([true, false])('a device on a wireless link tells how good it is (through the cloud: %s)', async (remote) => {
  const network = await home();
  const { deviceList: devices } = await getDevicesList(network, remote);
  const { code, deviceList } = await getWirelessBridgeQuality(network, devices, remote);
  expect(code).toBe(0);
  expect(deviceList.map(({ aliasName, connStatus }) => [aliasName, connStatus])).toEqual([
    ['Living room', undefined],
    ['Study', '1'],
  ]);
  expect(deviceList[1]).toMatchObject({
    ...{ rssi: -52, bridgeQuality: { name: 'Excellent' } },
    bridgeData: { band: '5G', rxrate: 780, flowdown: 1460000 },
  });
  expect(deviceList[1]?.rootAp?.aliasName).toBe('Living room');
  const alone = await getWirelessBridgeQuality(network, devices.slice(1), remote);
  expect(alone.deviceList[0]?.rootAp?.serialNumber).toBe(devices[0]?.serialNumber);
});

test('links that cannot be read leave the devices as they are', async () => {
  const network = { ...(await home()), kestroUserToken: 'ended' };
  const { deviceList: devices } = await getDevicesList(network, true);
  expect(await getWirelessBridgeQuality(network, devices, false)).toEqual({ code: -1, deviceList: devices });
});

test.each([
  [-65, 'Excellent'],
  [-66, 'Good'],
  [-72, 'Good'],
  [-73, 'Poor'],
  [0, 'Poor'],
])('a signal of %d dBm is %s', (rssi, name) => {
  expect(getWirelessBridgQualityName(rssi).name).toBe(name);
});

test('the tree that the cloud has collected', async () => {
  const network = await home();
  expect(await getRealTopoData(network)).toMatchObject({
    isAllOffline: false,
    data: { level: 3, children: [{ name: 'Living room', children: [{ name: 'Study' }] }] },
  });
  for (const device of sim.world.devices) if (device.hostName === 'Living room') device.status = 'OFF';
  expect(await getRealTopoData(network)).toMatchObject({ isAllOffline: true });
  expect(await getRealTopoData({ lnid: 'new' })).toMatchObject({ data: null });
});
