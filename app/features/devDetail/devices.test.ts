import { act, renderHook, waitFor } from '@testing-library/react-native';
import axios from 'axios';
import { poll } from '#/core/helpers/poll';
import { bitsOf, ratesInOneUnit, rateText, speedText } from '#/core/helpers/rates';
import { type AlertButton, overlays } from '#/core/overlays';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isRestarting } from '#/model/devices/sentAway';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { atDevice } from '#/model/onSite/deviceSession';
import { forgetRefusals, passwordsOf } from '#/model/onSite/knownPasswords';
import { lanNumbers } from '#/model/scene/config/lanNumbers';
import { mayOnlyLook } from '#/model/share/isShared';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { clipboard } from '#/platform/clipboard';
import type { PortState } from '#/services/device/ports';
import { useSimulator } from '#/testing/simulator';
import { addKumaNetworks } from '../../../simulator/site/kuma';
import type { Device, Network } from '../../../simulator/world';
import { getNoiseChannelUtil } from './blocks/noiseChannelUtil';
import { changePassword, tellPassword } from './cloud/gateway/passwords';
import { followRestart, removeDevice, renameDevice, restartDevice, roleOf } from './common/deviceActions';
import { loginRouter } from './common/loginRouter';
import { readDevice } from './common/useDevice';
import { useWebAccess } from './common/useWebAccess';
import { linesOf } from './gateway/Lines';
import { gatewayPort } from './gateway/ports';
import { readGatewayState } from './gateway/readGateway';
import { readRouter } from './gateway/readRouter';
import { vlanPieces } from './gateway/vlans';

jest.mock('#/model/onSite/askDevicePassword', () => ({
  askDevicePassword: jest.fn(),
  passwordScreen: jest.fn(),
}));
const typed = jest.mocked(askDevicePassword);

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim, '/');
const PASSWORD = 'Network-2026';

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});

/** Returns a device as the list opens it, and puts the phone on this Wi-Fi. */
const open = async (lnid: string, model: string, ssid: string) => {
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) phone.ssid = ssid;
  const network: NetworkRecord = { ...networkOf(sim, lnid), kestroPassword: PASSWORD };
  // Earlier tests have restored the passwords that were refused.
  forgetRefusals(network);
  const { deviceList } = await getDevicesList(network, true);
  const item = deviceList.find(({ productClass }) => productClass === model) as DeviceRecord;
  const device = sim.world.devices.find(({ serialNumber }) => serialNumber === item.serialNumber) as Device;
  network.gwLayerDevices = [item];
  const main = sim.world.lans.find(({ id }) => id === device.lanId);
  network.mainDeviceSn = main?.mainSn;
  return { device, cloud: { network, item, fromNimbo: true }, site: { network, item, fromNimbo: false } };
};
const atHotel = () => open('harborview0001', 'VU50-P', 'HarborView-Staff');
const atClinic = () => open('riverside00001', 'KOV200-P', 'Riverside');
const { signal } = new AbortController();

test('a gateway shows the same through the cloud and on site', async () => {
  const { device, cloud, site } = await atHotel();
  const marks = (...port: string[]) => port;
  device.documents.vlan_port = {
    list: [
      { vlanid: '1', port: marks('-1', '-1', '0', '0', '0') },
      { vlanid: '20', port: marks('1', '0', '-1', '0', '0') },
    ],
  };
  const [far, near] = [await readGatewayState(cloud), await readGatewayState(site)];
  expect(near.ports).toEqual(far.ports);
  expect(far.ports.map(({ name, face, vlan }) => [name, face, vlan?.id])).toEqual([
    ['LAN0', 'fast', '1'],
    ['LAN1', 'free', '1'],
    ['LAN2', 'free', '20'],
    ['LAN3', 'free', '0'],
    ['WAN', 'fast', undefined],
  ]);
  expect(far).toMatchObject({ poe: { used: '0.0W', left: '60.0W' }, config: { wan: [{ proto: 'dhcp' }] } });
  expect(far.rates?.[0]?.down).toBeGreaterThan(0);
  const lines = { wan: { up: '100', down: '300' } };
  line.fault = ({ data }) =>
    JSON.stringify(data ?? '').includes('interface_info') ? { code: 0, data: lines } : undefined;
  expect((await readGatewayState(site)).rates).toEqual([{ name: 'wan', up: 100, down: 300 }]);
  line.mend();
});

test('a line keeps its rate when another one has none', () => {
  const rates = [{ name: 'wan1', up: 1e6, down: 2e6 }];
  const wan = [
    { ifname: 'wan', proto: 'pppoe' },
    { ifname: 'wan1', proto: 'dhcp' },
  ];
  expect(linesOf({ rates, wan }).map(({ name, wan, rate }) => [name, wan?.proto, rate?.down])).toEqual([
    ['WAN', 'pppoe', undefined],
    ['WAN1', 'dhcp', 2e6],
  ]);
});

test('a router shows the same both ways, and gets its network’s password', async () => {
  const { device, cloud, site } = await atClinic();
  device.password = 'Other-2026';
  typed.mockResolvedValueOnce('wrong').mockResolvedValueOnce('Other-2026');
  const [far, near] = [await readRouter(cloud, signal), await readRouter(site, signal)];
  expect(typed).toHaveBeenCalledTimes(2);
  expect(device.password).toBe(PASSWORD);

  const faces = ({ rows }: typeof far) => rows[0]?.map((port) => port && [port.name, port.face, port.power]);
  expect(faces(near)).toEqual(faces(far));
  expect(faces(far)).toEqual([
    ['LAN0', 'fast', '6.4'],
    ['LAN1', 'fast', '6.4'],
    ['LAN2', 'free', ''],
    ['LAN3', 'free', ''],
    null,
    ['WAN0', 'fast', ''],
  ]);
  expect([far, near].map(({ rates }) => rates?.map(({ name }) => name))).toEqual([['WAN0'], ['WAN0']]);

  device.password = 'Other-2026';
  device.sessions.clear();
  typed.mockResolvedValueOnce(undefined);
  // The router has refused the login; the user is still signed in at the cloud.
  expect(await readRouter(site, signal).catch(reasonOf)).toBe('Wrong password');
  device.password = PASSWORD;
});

test.each([
  ['changed', changePassword, undefined],
  ['changed, though the answer is lost', changePassword, 'lost'],
  ['told to the cloud, which had a wrong one', tellPassword, undefined],
] as const)('a router’s own password stays: %s', async (_, keep, fault) => {
  const { device, site } = await atClinic();
  const { network, item } = site;
  device.failedLogins = 0;
  if (keep === tellPassword) device.password = 'Router-2027';
  let isStruck = false;
  line.fault = ({ route }) => {
    if (isStruck || !route.includes('gateway/password')) return undefined;
    isStruck = true;
    return fault;
  };
  await keep(network, item.serialNumber, 'Router-2027');
  line.mend();
  typed.mockClear();
  expect(await loginRouter(network, item)).toBe(true);
  expect(typed).not.toHaveBeenCalled();
  expect(device.password).toBe('Router-2027');
  // The devices behind it keep the network's password.
  expect(passwordsOf(network)).toContain(PASSWORD);
  device.password = PASSWORD;
});

test('a router keeps the password that another user gave to all devices, and is sent the old one once', async () => {
  const { device, site } = await atClinic();
  const { network, item } = site;
  const main = sim.world.devices.find(({ serialNumber }) => serialNumber === network.mainDeviceSn) as Device;
  for (const otherDevice of [device, main]) Object.assign(otherDevice, { password: 'Changed-2027', failedLogins: 0 });
  const told = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  line.mend();
  typed.mockClear();
  typed.mockResolvedValueOnce(undefined).mockResolvedValueOnce('Changed-2027');
  expect([await loginRouter(network, item), await loginRouter(network, item)]).toEqual([false, true]);
  expect(await loginRouter(network, item)).toBe(true);
  expect(typed).toHaveBeenCalledTimes(2);
  expect(told).not.toHaveBeenCalled();
  expect([device.password, main.failedLogins]).toEqual(['Changed-2027', 1]);
  // The old password, the new one, and the new one again without a question.
  expect(line.requests.filter(({ route }) => route.includes('a=login'))).toHaveLength(3);
  told.mockRestore();
  for (const otherDevice of [device, main]) otherDevice.password = PASSWORD;
});

test('a user who may only read can’t change a device, and is told why', async () => {
  const { cloud } = await atClinic();
  const shared = sim.world.networks.find(({ shares }) => shares.length);
  const device = sim.world.devices.find(({ networkId, status }) => networkId === shared?.lnid && status === 'ON');
  const [share] = shared?.shares ?? [];
  if (!shared || !device || !share) throw new Error('nothing is shared');
  const network: NetworkRecord = { ...networkOf(sim, shared.lnid), isShared: true, syncNimboStatus: 'SYNCOK' };
  expect(await Promise.all([network, cloud.network].map(mayOnlyLook))).toEqual([false, false]);
  share.privilege = 'READ';
  expect(await mayOnlyLook(network)).toBe(true);
  const target = { network, fromNimbo: true, item: { serialNumber: device.serialNumber } as DeviceRecord };
  const message = I18n.t('common.noPrermission');
  await expect(restartDevice(target)).rejects.toThrow(message);
  await expect(renameDevice(target, 'Mine')).rejects.toThrow(message);
  // The device's own pages open with its administrator signed in.
  const { result } = renderHook(() => useWebAccess(target));
  act(() => result.current.open());
  await waitFor(() => expect(overlays.list().at(-1)?.entry).toMatchObject({ message }), { timeout: 5000 });
});

describe.each([
  ['a gateway', atHotel],
  ['a router', atClinic],
])('%s', (_, find) => {
  test.each(['cloud', 'site'] as const)('is renamed and restarted, %s', async (road) => {
    const { device, [road]: target } = await find();
    await renameDevice(target, `Cellar-${road}`);
    expect(device.hostName).toBe(`Cellar-${road}`);

    expect(await followRestart(target)).toEqual({ isRunning: false });
    await restartDevice(target);
    const { networkId } = target.item;
    // All devices behind it are cut off, too.
    const areAway = () =>
      [target.item, { networkId, serialNumber: 'BEHIND' }].map((item) =>
        isRestarting({ ...item, onlineStatus: 'OFF' }),
      );
    expect(areAway()).toEqual([true, true]);
    expect(await followRestart(target)).toEqual({ isRunning: true });
    const end = await poll(
      () => followRestart(target),
      ({ isRunning }) => !isRunning,
      { every: 100, tries: 60 },
    );
    expect(end).toEqual({ isRunning: false, isLost: false });
    expect(device.startTime).toBeGreaterThan(sim.world.clock.now() - 60000);
  });

  test('has web pages at the address that is copied', async () => {
    const { device, cloud } = await find();
    const copied = jest.spyOn(clipboard, 'setString').mockResolvedValue(undefined);
    const { result } = renderHook(() => useWebAccess(cloud));
    act(() => result.current.open());
    const question = () => overlays.list().at(-1)?.entry as { buttons?: AlertButton[] } | undefined;
    await waitFor(() => expect(question()?.buttons).toHaveLength(3), { timeout: 10000 });
    question()?.buttons?.[1]?.onPress?.();
    const { data } = await axios.get(copied.mock.lastCall?.[0] ?? '');
    expect(data).toContain(device.productClass);
  }, 15000);
});

test('a new name counts if only the answer is lost', async () => {
  const { device, cloud } = await atHotel();
  line.fault = ({ route }) => (route.includes('devices/name') ? 'lost' : undefined);
  await renameDevice(cloud, 'Attic');
  expect(device.hostName).toBe('Attic');
  line.fault = ({ route }) => (route.includes('devices/name') ? 'cut' : undefined);
  await expect(renameDevice(cloud, 'Roof')).rejects.toThrow();
  line.mend();
});

test('a refused restart shows the reason and isn’t followed', async () => {
  const { device, cloud, site } = await atHotel();
  device.status = 'OFF';
  await expect(restartDevice(cloud)).rejects.toThrow('The device is offline');
  expect(await followRestart(cloud)).toEqual({ isRunning: false });
  device.status = 'ON';
  // On site only offline devices can be removed.
  await expect(removeDevice(site)).rejects.toThrow();
  expect(sim.world.devices).toContain(device);
});

test('a device is read as it is now, even if the session has ended', async () => {
  const { device, cloud, site } = await atHotel();
  const point = sim.world.devices.find(({ lanId, productType }) => lanId === device.lanId && productType === 'KIV');
  const item = { serialNumber: point?.serialNumber, onlineStatus: 'ON' } as DeviceRecord;
  Object.assign(point as Device, { status: 'OFF' });
  device.sessions.clear();
  expect(await readDevice({ ...site, item })).toMatchObject({ onlineStatus: 'OFF' });
  // The old state is replaced in both fields.
  const away = { onlineStatus: 'OFF', status: 'OFF' };
  expect(await readDevice({ ...cloud, item: { ...item, status: 'ON' } })).toMatchObject(away);
  // Some answers lack the device's type.
  line.fault = ({ route }) => (route.includes('maint/device') ? { code: 0, ...item } : undefined);
  const known = { ...item, commonType: 'AP', devMode: 'AP' };
  expect(await readDevice({ ...cloud, item: known })).toMatchObject(known);
  for (const fault of ['half', 'cut'] as const) {
    line.fault = ({ route }) => (route.includes('maint/device') ? fault : undefined);
    await expect(readDevice({ ...cloud, item })).rejects.toThrow();
  }
  line.mend();

  // The cloud may go on listing a device that it has removed.
  const isListed = async () =>
    (await getDevicesList(cloud.network, true)).deviceList.some(
      ({ serialNumber }) => serialNumber === item.serialNumber,
    );
  expect(await isListed()).toBe(true);
  line.fault = ({ method }) => (method === 'DELETE' ? { code: 0 } : undefined);
  await removeDevice({ ...cloud, item });
  expect([point?.networkId, await isListed()]).toEqual([device.networkId, false]);

  // The device is gone, though the answer is lost. Another try succeeds, too.
  line.fault = ({ method }) => (method === 'DELETE' ? 'lost' : undefined);
  await removeDevice({ ...cloud, item });
  line.mend();
  await removeDevice({ ...cloud, item });
  expect(point?.networkId).toBe('0');
  // Another user may still have its page open.
  Object.assign(point as Device, { status: 'ON' });
  expect(await readDevice({ ...cloud, item })).toMatchObject({ isGone: true, onlineStatus: 'OFF' });
});

test('a device is gone once somebody else has it, but not if only its controller is offline', async () => {
  const { device, cloud } = await atHotel();
  const { tenantId } = sim.world.networks.find(({ lnid }) => lnid === device.networkId) as Network;
  const hotelId = device.networkId;
  for (const isOwn of [true, false]) {
    const newNetwork = sim.world.networks.find(
      (network) => (network.tenantId === tenantId) === isOwn && network.lnid !== hotelId,
    );
    device.networkId = `${newNetwork?.lnid}`;
    expect(await readDevice(cloud)).toMatchObject({ isGone: true, onlineStatus: 'OFF' });
  }
  device.networkId = hotelId;
  // The cloud refuses for another reason.
  line.fault = ({ route }) => (route.includes('maint/device/') ? { code: 1, msg: 'busy' } : undefined);
  await expect(readDevice(cloud)).rejects.toThrow('busy');
  line.mend();

  addKumaNetworks(sim.world, tenantId);
  const network = { ...networkOf(sim, 'lakesidecamp01'), businessType: 'AC' };
  const { deviceList } = await getDevicesList(network, true);
  const item = deviceList.find(({ apMode }) => apMode === 'FIT') as DeviceRecord;
  for (const controller of sim.world.devices) if (controller.productType === 'AC') controller.status = 'OFF';
  line.fault = ({ route }) => (route.includes('fit_ap/list') ? { code: 4005, msg: 'offline' } : undefined);
  expect(await readDevice({ network, item, fromNimbo: true })).not.toHaveProperty('isGone');
  line.mend();
});

test('on site an access point reports how noisy and how busy its channels are', async () => {
  const { device, site } = await open('maplestreet001', 'KIV24', 'MapleStreet');
  [36, 85].forEach((chutil, index) => {
    Object.assign(device.radios[index] ?? {}, { chutil });
  });
  expect(getNoiseChannelUtil(await readDevice(site))).toEqual({ noise: [-92, -95], channelUtil: [36, 85] });
});

test('a device with another password is sent the wrong one only once', async () => {
  const { device, site } = await atHotel();
  const point = sim.world.devices.find(
    ({ lanId, productType, status }) => lanId === device.lanId && productType === 'KIV' && status === 'ON',
  ) as Device;
  point.password = 'Other-2026';
  const item = { serialNumber: point.serialNumber, localIp: point.ip } as DeviceRecord;
  const visit = (network: NetworkRecord) => atDevice({ network, item }, async (_, sid) => sid);
  const visits = (network: NetworkRecord) => Promise.allSettled([visit(network), visit(network), visit(network)]);
  await visits(site.network);
  await visits(site.network);
  expect(point.failedLogins).toBe(1);

  typed.mockClear().mockResolvedValueOnce('Other-2026');
  const sessions = await visits({ ...site.network, gwLayerDevices: [item] });
  expect(sessions.map(({ status }) => status)).toEqual(Array(3).fill('fulfilled'));
  expect(typed).toHaveBeenCalledTimes(1);
});

test('only a restart of a home’s first router cuts the Internet', () => {
  const modes = ['ROUTER', 'wiredBridge', 'wirelessBridge'];
  const roles = modes.map((devMode) => roleOf({ productType: 'WIM', devMode } as DeviceRecord));
  expect(roles).toEqual(['QO', 'AP', 'AP']);
});

test('ports, rates and VLANs of every sort', () => {
  const port = (name: string, more: object) =>
    gatewayPort({ name, portId: '2', status: 'on', speed: '100', ...more }, '6.4W');
  expect(port('LAN', { poe_direct: 'out' })).toMatchObject({
    name: 'LAN1',
    face: 'slow',
    state: '100\u00a0Mbps',
    power: '6.4',
  });
  expect(lanNumbers([{ type: 'LAN', port: '2', alias: 'LAN2' }])).toEqual([1]);
  expect(port('wan1', { speed: '2500', ipaddr: '1.2.3.4' })).toMatchObject({ isWan: true, face: 'fast', power: '' });
  expect(port('WAN', { status: 'off', ipaddr: '1.2.3.4' })).toMatchObject({ face: 'free', address: '' });

  expect(['4567', '12.3Mbps', '1.5 Gbps', '', undefined].map(bitsOf)).toEqual([4567, 12300000, 1500000000, 0, 0]);
  expect([0, 12345, 245e6, 1.26e9].map(rateText)).toEqual([
    '0\u00a0bps',
    '12.3\u00a0Kbps',
    '245\u00a0Mbps',
    '1260\u00a0Mbps',
  ]);
  expect(ratesInOneUnit({ up: 89200, down: 1.4e6 })).toEqual({ up: 0.09, down: 1.4, unit: 'Mbps' });
  expect(['100M', '2.5G', '10G', 'Auto'].map(speedText)).toEqual([
    '100\u00a0Mbps',
    '2500\u00a0Mbps',
    '10\u00a0Gbps',
    'Auto',
  ]);

  const ports = Array.from({ length: 9 }, (_, i) => ({ name: 'LAN', portId: `${i + 1}` }) as PortState);
  const vlans = ports.map((_, i) => ({
    vlanid: `${10 * (i + 1)}`,
    port: ports.map((__, index) => (index === i ? '-1' : '0')),
  }));
  const colors = vlanPieces(ports, vlans).map(({ color }) => color);
  expect(new Set(colors.slice(0, 6)).size).toBe(6);
  expect(new Set(colors.slice(6))).toEqual(new Set(['#FFFFFF']));
});

// The last one: for the simulated devices, too, the time passes.
test('a phone that has slept looks again before it says that a device has not come back', async () => {
  const { device, cloud } = await atHotel();
  await restartDevice(cloud);
  const now = Date.now;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 600_000);
  line.fault = () => 'cut';
  expect(await followRestart(cloud)).toEqual({ isRunning: true });
  line.mend();
  expect(await followRestart(cloud)).toMatchObject({ isRunning: false, isLost: false });

  await restartDevice(cloud);
  clock.mockImplementation(() => now() + 1_200_000);
  line.fault = () => 'cut';
  const looks = [];
  do looks.push(await followRestart(cloud));
  while (looks.at(-1)?.isRunning);
  expect(looks).toHaveLength(4);
  expect(looks.at(-1)).toEqual({ isRunning: false, isLost: true });
  line.mend();

  await restartDevice(cloud);
  clock.mockImplementation(() => now() + 1_800_000);
  device.status = 'OFF';
  // The cloud can be asked, so there is nothing to wait for.
  expect(await followRestart(cloud)).toEqual({ isRunning: false, isLost: true });
  device.status = 'ON';
  clock.mockRestore();
});
