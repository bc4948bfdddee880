import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../simulator/world';
import type { DeviceListQuery } from './DeviceListQuery';
import { dhcpSnoopingStatus } from './dhcpSnoopingStatus';
import { type DeviceItem, formatDevice } from './formatDevice';
import { getDevicesList } from './getDevicesList';
import { getMasterInfo } from './getMasterInfo';
import { isRestarting, noteRestart, noteSentAway } from './sentAway';

const sim = useSimulator();
const line = useFaultyLine(sim, '/');
let hotel: NetworkRecord;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  hotel = await onSite(sim, 'harborview0001');
});

/** Models with their numbers, in the order in which they come. */
const models = async (fromNimbo: boolean, query: DeviceListQuery, network = hotel) => {
  const { success, deviceList } = await getDevicesList(network, fromNimbo, query);
  const counts = new Map<string, number>();
  for (const { productClass } of deviceList) counts.set(productClass, (counts.get(productClass) ?? 0) + 1);
  return success ? [...counts].map(([model, number]) => `${model} ${number}`).join(', ') : 'failed';
};

const POINTS = 'KIV60 3, KIV40 18, HUX50 3';
test.each<[DeviceListQuery, string]>([
  [{ status: 'OFF' }, 'KIV40 2'],
  [{ productType: 'LOQ' }, 'LQ26-P 2, LQ18-P 1'],
  [{ productType: 'LOQ,FEP,SWITCH', status: 'ON' }, 'FEP224-P 1, LQ26-P 2, LQ18-P 1'],
  [{ productClass: 'LQ26-P' }, 'LQ26-P 2'],
  [{ productClass: 'QK-HUX50' }, 'HUX50 3'],
  [{ workRole: 'gwLayer' }, 'VU50-P 1'],
  [{ workRole: 'apLayer', productClass: 'KIV60' }, 'KIV60 3'],
  [{ workRole: 'pykLayer' }, ''],
  [{ productType: '', productClass: '', status: '' }, `VU50-P 1, FEP224-P 1, LQ26-P 2, LQ18-P 1, ${POINTS}`],
])('the cloud and the main device know the same devices for %j', async (query, expected) => {
  const sorted = (text: string) => text.split(', ').sort();
  expect(sorted(await models(true, query))).toEqual(sorted(expected));
  expect(sorted(await models(false, query))).toEqual(sorted(expected));
  // Networks with an access controller use another request.
  expect(sorted(await models(true, query, { ...hotel, businessType: 'AC' }))).toEqual(sorted(expected));
});

test('on site a smart switch that does not answer is offline, also without the Internet', async () => {
  const loq = sim.world.devices.find(({ productClass }) => productClass === 'LQ18-P') as Device;
  const offline = async (network: NetworkRecord) => {
    const { success, deviceList } = await getDevicesList(network, false, { status: 'OFF' });
    return (
      success && deviceList.filter(({ productType }) => productType === 'LOQ').map((device) => device.serialNumber)
    );
  };
  const phone = { ...hotel, neighbors: undefined };
  expect(await offline(phone)).toEqual([]);
  loq.status = 'OFF';
  expect(await offline({ ...hotel, neighbors: undefined })).toEqual([loq.serialNumber]);
  line.fault = ({ route }) => (route.startsWith('/lan') ? undefined : 'cut');
  store.dispatch(appActions.clearCloudDeviceList());
  expect(await offline(phone)).toEqual([loq.serialNumber]);
  // Without the cloud, the phone knows the switch only because it has seen it online.
  const alone = { ...hotel, neighbors: undefined };
  loq.status = 'ON';
  expect(await offline(alone)).toEqual([]);
  loq.status = 'OFF';
  expect(await offline(alone)).toEqual([loq.serialNumber]);
  line.mend();
  loq.status = 'ON';
});

test('behind another main device, a smart switch is offline if the cloud says so, and its first answer counts', async () => {
  const loq = sim.world.devices.find(({ productClass }) => productClass === 'LQ18-P') as Device;
  const gateway = (serialNumber: string) => ({
    serialNumber,
    productType: 'VUX',
    devMode: 'ROUTER',
    onlineStatus: 'ON',
  });
  const deviceList = [gateway(`${hotel.mainDeviceSn}`), gateway('SECOND')];
  const phone: NetworkRecord = { ...hotel, mainDeviceSn: hotel.mainDeviceSn || 'FIRST' };
  await getDevicesList(phone, true);
  const offline = async () => {
    store.dispatch(appActions.clearCloudDeviceList());
    return (await getDevicesList(phone, false, { status: 'OFF', productType: 'LOQ' })).deviceList.length;
  };
  // The main device that answers doesn't see the switch, which the second one serves.
  line.fault = ({ route, data }) => {
    if (route.includes('masters')) return { code: 0, deviceList };
    return JSON.stringify(data).includes('loq_neighbor') ? { code: 0, data: { neighbor: [] } } : undefined;
  };
  expect(await offline()).toBe(0);
  loq.status = 'OFF';
  expect(await offline()).toBe(1);
  line.mend();
  loq.status = 'ON';
});

test('a main device that knows no smart switches: only a cloud that hears the network says that one is off', async () => {
  const lan = sim.world.lans.find(({ id }) => id === 'hotel');
  line.fault = ({ data }) => (JSON.stringify(data).includes('loq_neighbor') ? { code: 4, msg: 'unknown' } : undefined);
  const loq = sim.world.devices.find(({ productClass }) => productClass === 'LQ18-P') as Device;
  const switches = async () => {
    store.dispatch(appActions.clearCloudDeviceList());
    const { deviceList } = await getDevicesList({ ...hotel, neighbors: undefined }, false);
    return deviceList.filter(({ productType }) => productType === 'LOQ').map(({ serialNumber }) => serialNumber);
  };
  loq.status = 'OFF';
  expect(await switches()).toEqual([loq.serialNumber]);
  if (lan) lan.internet = false;
  expect(await switches()).toEqual([]);
  if (lan) lan.internet = true;
  loq.status = 'ON';
  line.mend();
});

test('a list that cannot be read is a failure, not an empty network', async () => {
  expect(await models(false, {}, { ...hotel, kestroUserToken: 'ended' })).toBe('failed');
  expect(await models(false, { productType: 'LOQ' }, { ...hotel, kestroUserToken: 'ended' })).toBe('failed');
  expect(await models(true, {}, { ...hotel, nimboGroupId: 1 })).toBe('failed');
  const unsynced = await getDevicesList({ lnid: 'new' }, true);
  expect(unsynced).toMatchObject({ success: false, code: -1001, deviceList: [] });
  expect(await getMasterInfo({ ...hotel, kestroUserToken: 'ended' }, false)).toMatchObject({ success: false });
});

test('a cloud that refuses to tell of newer firmware still lists the devices, marked as unread', async () => {
  const isUnread = async () => {
    store.dispatch(appActions.clearCloudDeviceList());
    const { deviceList } = await getDevicesList(hotel, true, { workRole: 'gwLayer' });
    return deviceList.map(({ isUpgradeUnread }) => !!isUpgradeUnread);
  };
  line.fault = ({ route }) => (route.includes('recommendUpgrade') ? { code: 9, msg: 'busy' } : undefined);
  expect(await isUnread()).toEqual([true]);
  line.mend();
  expect(await isUnread()).toEqual([false]);
});

test('an incomplete answer is a failure: missing devices would count as gone', async () => {
  const answers = async (route: RegExp, module: string, answer: { code: number }) => {
    line.fault = ({ route: requestRoute, data }) =>
      route.test(requestRoute) && (!module || (data.params as { module?: string })?.module === module)
        ? answer
        : undefined;
    store.dispatch(appActions.clearCloudDeviceList());
    const { success } = await getMasterInfo(hotel, true);
    const areRead = [success, await models(true, {}), await models(false, {})].map(
      (outcome) => !!outcome && outcome !== 'failed',
    );
    line.mend();
    return areRead;
  };
  const busy = { code: 0, data: { code: 1, err: 'busy' } };
  expect(await answers(/\/lan/, 'loq_neighbor', busy)).toEqual([true, true, false]);
  expect(await answers(/\/lan/, 'neighbor', busy)).toEqual([true, true, false]);
  expect(await answers(/\/lan/, 'loq_neighbor', { code: 3 })).toEqual([true, true, true]);
  expect(await answers(/device.masters|device.list/, '', { code: 0 })).toEqual([false, false, true]);
});

test('a site of 500 devices is read to its end', async () => {
  const { devices } = sim.world;
  const point = devices.find(({ productClass, status }) => productClass === 'KIV40' && status === 'ON') as Device;
  const more = Array.from({ length: 471 }, (_, i) => ({ ...point, serialNumber: `MORE${i}` }));
  devices.push(...more);
  const { success, deviceList } = await getDevicesList(hotel, false);
  devices.splice(-more.length);
  expect([success, new Set(deviceList.map(({ serialNumber }) => serialNumber)).size]).toEqual([true, 500]);
});

test.each(['VUX', 'KIV'])('a busy main device is a failure, not a network without devices: %s', async (productType) => {
  const gateway = sim.world.devices.find(({ productClass }) => productClass === 'VU50-P') as Device;
  const before = { ...gateway };
  Object.assign(gateway, { productType, startTime: sim.world.clock.now() });
  const results = [];
  for (const type of ['', 'KIV', 'GATEWAY', 'LOQ']) results.push(await models(false, { productType: type }));
  Object.assign(gateway, before);
  expect(results).toEqual(['failed', 'failed', 'failed', 'failed']);
});

test('the devices of a network in another tenant are read there', async () => {
  const cafe = networkOf(sim, 'oldtowncafe001');
  const [{ deviceList }, masters, own] = await Promise.all([
    getDevicesList(cafe, true),
    getMasterInfo(cafe, true),
    getDevicesList(hotel, true, { searchKey: 'KIV60' }),
  ]);
  expect([deviceList.length, masters.success, own.success]).toEqual([2, true, true]);
  const refusedList = await getDevicesList({ ...cafe, tenantId: 1 }, true, { sn: deviceList[0]?.serialNumber });
  expect(refusedList).toMatchObject({ success: false, code: 1002 });
});

test('the plain list is read once for several screens, one with client counts or a search every time', async () => {
  const point = sim.world.devices.find(({ productClass }) => productClass === 'KIV60') as { hostName: string };
  const read = async (query: DeviceListQuery) => {
    const { deviceList } = await getDevicesList(hotel, true, query);
    const { aliasName, staNums } = deviceList.find(({ productClass }) => productClass === 'KIV60') ?? {};
    return { number: deviceList.length, aliasName, counted: staNums !== undefined };
  };
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 6000);
  const name = point.hostName;
  await read({});
  point.hostName = 'Renamed';
  expect(await read({ status: 'ON' })).toMatchObject({ aliasName: name, counted: false });
  expect(await read({ require_sta: true })).toEqual({ number: 29, aliasName: 'Renamed', counted: true });
  expect(await read({ searchKey: 'Renamed' })).toMatchObject({ number: 1 });
  expect(await read({})).toMatchObject({ number: 29 });
  clock.mockRestore();
});

test('a list that was requested before a device was renamed is not kept', async () => {
  const [point] = sim.world.devices.filter(({ productType }) => productType === 'KIV') as [Device];
  const names = async () => (await getDevicesList(hotel, true)).deviceList.map(({ aliasName }) => aliasName);
  let arrive = () => {};
  const late = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const isAnswered = new Promise<void>((answered) => {
    const wait = async () => {
      answered();
      await late;
    };
    line.fault = ({ route }) => (route.includes('/device/list') ? wait : undefined);
  });
  store.dispatch(appActions.clearCloudDeviceList());
  const early = names();
  await isAnswered;
  point.hostName = 'Attic';
  store.dispatch(appActions.clearCloudDeviceList());
  line.mend();
  arrive();
  expect(await early).not.toContain('Attic');
  expect(await names()).toContain('Attic');
});

test('only devices that the user has restarted are restarting', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const points = sim.world.devices.filter(
    ({ networkId, productType }) => networkId === network.lnid && productType === 'KIV',
  );
  /** Reads the list while these access points are offline. Returns which of them are restarting. */
  const restartingOf = async (...offlinePoints: number[]) => {
    for (const [index, point] of points.entries()) point.status = offlinePoints.includes(index) ? 'OFF' : 'ON';
    store.dispatch(appActions.clearCloudDeviceList());
    const { deviceList } = await getDevicesList(network, true);
    const restartingSns = deviceList.filter(isRestarting).map(({ serialNumber }) => serialNumber);
    return offlinePoints.filter((index) => restartingSns.includes(points[index]?.serialNumber ?? ''));
  };
  expect(await restartingOf(0)).toEqual([]);
  const { deviceList } = await getDevicesList(network, true);
  const single = deviceList.find(({ serialNumber }) => serialNumber === points[1]?.serialNumber);
  if (!single) throw new Error('the access point is missing');
  noteRestart(network, single);
  // The cloud lists it as online for a while.
  expect(await restartingOf(0)).toEqual([]);
  expect(await restartingOf(0, 1)).toEqual([1]);

  await restartingOf(0);
  noteSentAway(network, 'restarting');
  expect(await restartingOf(0, 1, 2)).toEqual([1, 2]);
  expect(await restartingOf(0, 2)).toEqual([2]);
  await restartingOf();
});

test('single devices, main devices and what belongs to them', async () => {
  const { deviceList } = await getDevicesList(hotel, true);
  const [old] = deviceList.filter(({ recommendSoftwareVersion }) => recommendSoftwareVersion);
  expect(old?.recommendSoftwareVersion).toContain('P5');
  for (const fromNimbo of [true, false]) {
    const { masterList } = (await getMasterInfo(hotel, fromNimbo)) as Partial<NetworkRecord>;
    expect(masterList).toEqual([expect.objectContaining({ devMode: 'ROUTER', productClass: 'VU50-P' })]);
    for (const productType of ['KIV', 'LOQ']) {
      const { serialNumber: sn } = deviceList.find((device) => device.productType === productType) ?? {};
      const result = await getDevicesList(hotel, fromNimbo, { sn });
      expect(result).toMatchObject({ success: true, data: { serialNumber: sn, productType, onlineStatus: 'ON' } });
    }
    expect(await getDevicesList(hotel, fromNimbo, { sn: 'nobody' })).toMatchObject({ success: false, code: 1002 });
    const { deviceList: allDevices } = await getDevicesList(hotel, fromNimbo);
    const direct = allDevices.filter(({ isDirect }) => isDirect).map(({ serialNumber }) => serialNumber);
    // The phone stands in the lobby, at the first access point.
    expect(direct).toEqual(
      fromNimbo ? [] : [allDevices.find(({ productType }) => productType === 'KIV')?.serialNumber],
    );
  }
});

test('a router with a command line is found on site', async () => {
  for (const phone of sim.world.phones.values()) phone.ssid = 'Riverside';
  const clinic = await onSite(sim, 'riverside00001');
  expect(await models(false, {}, clinic)).toBe('KIV24 2, KOV200-P 1');
  const { deviceList } = await getDevicesList(clinic, false, { productType: 'GATEWAY' });
  expect(deviceList).toEqual([expect.objectContaining({ aliasName: 'Clinic-router', devMode: 'ROUTER' })]);
});

const master = { serialNumber: 'M', productType: 'VUX', productClass: 'VU32', onlineStatus: 'ON' };
test.each<[string, DeviceItem, string | undefined, object]>([
  [
    'the mode from the relay',
    { product: 'kiv', relayMode: 'wiredBridge', forwardMode: 'AP' },
    undefined,
    { devMode: 'wiredBridge', productType: 'KIV' },
  ],
  [
    'the mode from the forwarding',
    { product: 'KIV', relayMode: 'none', forwardMode: 'ROUTER,AP' },
    undefined,
    { devMode: 'ROUTER' },
  ],
  [
    'the mode from the type alone',
    { product: 'HUX', status: 'NEVER_ON' },
    undefined,
    { devMode: 'AP', onlineStatus: 'NEVER_ONLINE' },
  ],
  ['no type', { product: null }, undefined, { productType: '', commonType: '' }],
  [
    'its own fields before ours',
    { product: 'KIV', devMode: 'SWITCH', mac: 'm' },
    undefined,
    { devMode: 'SWITCH', mac: 'm' },
  ],
  [
    'the radios of a home bridge',
    { product: 'WIM', deviceType: 'ZO-K1', mac: '12:34:56:78:9a:ff', relayMode: 'wirelessBridge' },
    undefined,
    { g2Bssid: '12:34:56:08:9b:01', g5Bssid: '16:34:56:78:9b:02' },
  ],
  [
    'a neighbour of the router line',
    { devSN: 'N', devMac: 'm', deviceType: 'QK-kov200', product: 'x', hostName: 'desk' },
    undefined,
    {
      serialNumber: 'N',
      productType: 'GATEWAY',
      productClass: 'KOV200',
      devMode: 'ROUTER',
      aliasName: 'desk',
      mac: 'm',
    },
  ],
  [
    'a corrected mode on the main device',
    { product: 'KIV', serialNumber: 'M', software: 'X18P1' },
    'ROUTER',
    { devMode: 'ROUTER' },
  ],
  ['a corrected mode beside it', { product: 'ZOQ', serialNumber: 'N', software: 'X18P1' }, 'ROUTER', { devMode: 'AP' }],
  [
    'the mode of newer firmware as it is',
    { product: 'ZOQ', serialNumber: 'N', software: 'X20P1' },
    'ROUTER',
    { devMode: 'ROUTER' },
  ],
])('a record takes %s', (_, item, masterMode, expected) => {
  expect(formatDevice(item, masterMode ? { ...master, devMode: masterMode } : null)).toMatchObject(expected);
});

test.each<[string, DeviceItem[], string[], number]>([
  ['none', [{ deviceType: 'KIV20', product: 'KIV', status: 'ON', software: 'X9P1' }], [], -1],
  ['one that is offline', [{ deviceType: 'LQ24', product: 'LOQ', status: 'OFF', software: 'X9P1' }], [], -1],
  ['one that is too old', [{ deviceType: 'QK-LQ24', product: 'LOQ', status: 'ON', software: 'X1P9' }], [], -2],
  ['a managed one that nobody named', [{ serialNumber: 's', product: 'SWITCH', status: 'ON' }], [], -1],
  ['a managed one', [{ serialNumber: 's', product: 'SWITCH', status: 'ON' }], ['s'], 0],
])('switches that can watch over DHCP: %s', (_, devices, named, code) => {
  const result = dhcpSnoopingStatus(devices, false, named);
  expect([result.code, result.data.length]).toEqual([code, code ? 0 : 1]);
});
