import { configure } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { clearAddDeviceHistoryList, getAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { noteRemoved } from '#/model/devices/removedDevices';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { getNimboAllDeviceTypeMap } from '#/services/cloud/deviceTypes';
import { deleteGroup } from '#/services/cloud/networkSettings';
import { useSimulator } from '#/testing/simulator';
import { addToNetwork } from './addToNetwork';
import { checkEntry, type NewDevice, noDevice } from './NewDevice';
import { readDeviceCode } from './readDeviceCode';
import { checkProjectName, findUnfinishedProject, startProject } from './startProject';

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
beforeEach(() => {
  configure({ edition: 'default' });
  clearAddDeviceHistoryList();
  line.mend();
});

const point = (deviceSn: string): NewDevice => ({ ...noDevice, deviceType: 'KIV', deviceModel: 'QK-KIV24', deviceSn });
const isAdding = (route: string) => route.includes('/add/');

test('a device whose answer was lost has joined all the same, and a second try only names it', async () => {
  const office = networkOf(sim, 'maplestreet001');
  line.fault = ({ route }) => (isAdding(route) ? 'lost' : undefined);
  await addToNetwork(office, point('G1ADDING00001'), 'qrcode');
  expect(getAddDeviceHistoryList()).toHaveLength(1);
  clearAddDeviceHistoryList();
  line.mend();
  await addToNetwork(office, { ...point('G1ADDING00001'), deviceName: 'Attic' }, 'qrcode');
  const joined = sim.world.devices.filter(({ serialNumber }) => serialNumber === 'G1ADDING00001');
  expect(joined).toMatchObject([{ hostName: 'Attic' }]);
});

test('a device that was removed and is added again is listed at once', async () => {
  const office = networkOf(sim, 'maplestreet001');
  noteRemoved(office, 'G1ADDING00004');
  await addToNetwork(office, point('G1ADDING00004'), 'qrcode');
  const { deviceList } = await getDevicesList(office, true);
  expect(deviceList.map(({ serialNumber }) => serialNumber)).toContain('G1ADDING00004');
});

test('a device of another user is refused as such, and one that the cloud never heard of is not added', async () => {
  const office = networkOf(sim, 'maplestreet001');
  const foreign = sim.world.devices.find(({ networkId }) => networkId === 'cedarlane00001');
  const bound = addToNetwork(office, point(`${foreign?.serialNumber}`), 'qrcode');
  await expect(bound).rejects.toThrow(I18n.t('addDevice.deviceBoundToOther'));
  line.fault = ({ route }) => (isAdding(route) ? 'cut' : undefined);
  await expect(withShortTimeouts(() => addToNetwork(office, point('G1ADDING00002'), 'handy'))).rejects.toThrow();
  expect(getAddDeviceHistoryList()).toEqual([]);
});

test('a device that is in another project of the user is refused with the project’s name', async () => {
  const hotel = networkOf(sim, 'harborview0001');
  await networkStore.createNetwork(hotel);
  const held = sim.world.devices.find(({ networkId }) => networkId === hotel.lnid);
  const refusal = I18n.t('addDevice.inOtherProject', { name: hotel.networkName });
  const add = (lnid: string) => addToNetwork(networkOf(sim, lnid), point(`${held?.serialNumber}`), 'qrcode');
  await expect(add('maplestreet001')).rejects.toThrow(refusal);
  // Also from a colleague's project.
  await expect(add('oldtowncafe001')).rejects.toThrow(refusal);
  await networkStore.clearNetworks();
});

test('a project that was broken off goes on with the same device', async () => {
  const device = point('G1ADDING00003');
  const project = { name: 'Corner shop', businessType: '' };
  line.fault = ({ route }) => (isAdding(route) ? 'cut' : undefined);
  await expect(withShortTimeouts(() => startProject(device, project, 'qrcode'))).rejects.toThrow();
  const begun = findUnfinishedProject(device);
  expect(checkProjectName(device, project.name).success).toBe(true);
  expect(checkProjectName(device, 'Next door').success).toBe(true);
  await networkStore.createNetwork({ lnid: 'nextdoor0001', networkName: 'Next door' });
  expect(checkProjectName(device, 'Next door').success).toBe(false);
  line.mend();
  expect(await startProject(device, { ...project, name: 'Another' }, 'qrcode')).toBe(begun);
  expect(sim.world.networks.filter(({ lnid }) => lnid === begun?.lnid)).toMatchObject([{ name: 'Corner shop' }]);
  expect(sim.world.devices.find(({ serialNumber }) => serialNumber === device.deviceSn)?.networkId).toBe(begun?.lnid);
  await networkStore.clearNetworks();
});

test('after a try without an answer, changed entries replace the project', async () => {
  const begin = (name: string, businessType: string) =>
    startProject(point('G1ADDING00012'), { name, businessType }, 'qrcode');
  line.fault = ({ route }) => (route.includes('/networks/push') ? 'lost' : undefined);
  await expect(withShortTimeouts(() => begin('Snack bar', ''))).rejects.toThrow();
  line.mend();
  await begin('Salad bar', 'AC');
  await syncNetworks();
  const made = sim.world.networks.filter(({ name }) => name.endsWith(' bar'));
  expect(made).toMatchObject([{ name: 'Salad bar', businessType: 'AC' }]);
  await networkStore.clearNetworks();
});

test('a project whose first device is refused is gone again, and its name is free', async () => {
  const foreign = sim.world.devices.find(({ networkId }) => networkId === 'cedarlane00001');
  const device = point(`${foreign?.serialNumber}`);
  const project = { name: 'Second shop', businessType: '' };
  // At first there is no Internet.
  line.fault = () => 'cut';
  await expect(withShortTimeouts(() => startProject(device, project, 'qrcode'))).rejects.toThrow();
  line.mend();
  for (const answer of [undefined, 'lost'] as const) {
    line.fault = ({ method }) => (method === 'DELETE' ? answer : undefined);
    await expect(startProject(device, project, 'qrcode')).rejects.toThrow(I18n.t('addDevice.deviceBoundToOther'));
    expect(findUnfinishedProject(device)).toBeUndefined();
    expect(sim.world.networks.some(({ name }) => name === project.name)).toBe(false);
    expect(checkProjectName(device, project.name).success).toBe(true);
  }
});

test('a new project whose first device has joined stays if only its name fails', async () => {
  const device = { ...point('G1ADDING00013'), deviceName: 'Attic' };
  const project = { name: 'Corner bar', businessType: '' };
  const findJoined = () => sim.world.devices.find(({ serialNumber }) => serialNumber === device.deviceSn);
  for (const answer of ['cut', { code: 3, msg: 'Taken' }] as const) {
    line.fault = ({ route }) => {
      if (isAdding(route)) return 'lost';
      if (!route.includes('/devices/name')) return undefined;
      // The cloud has added the device without its name.
      Object.assign(findJoined() ?? {}, { hostName: 'KIV24' });
      return answer;
    };
    const start = withShortTimeouts(() => startProject(device, project, 'qrcode'));
    await expect(start).rejects.toThrow(I18n.t('addDevice.notNamed'));
  }
  line.mend();
  const begunProject = findUnfinishedProject(device);
  expect(findJoined()?.networkId).toBe(begunProject?.lnid);
  expect(await startProject({ ...device, deviceName: 'Roof' }, project, 'qrcode')).toBe(begunProject);
  expect(findJoined()).toMatchObject({ hostName: 'Roof', networkId: begunProject?.lnid });
  await networkStore.clearNetworks();
});

test('a device that has just left another project can start one', async () => {
  const device = point('G1ADDING00006');
  const firstNetwork = await startProject(device, { name: 'Kiosk', businessType: '' }, 'qrcode');
  await deleteGroup(firstNetwork.nimboGroupId as number);
  await networkStore.deleteNetwork(firstNetwork.lnid);
  const second = await startProject(device, { name: 'Kiosk', businessType: '' }, 'qrcode');
  expect(sim.world.devices.find(({ serialNumber }) => serialNumber === device.deviceSn)?.networkId).toBe(second.lnid);
});

test('a project that was emptied is not continued, and stays when its device is refused elsewhere', async () => {
  const device = point('G1ADDING00009');
  const old = await startProject(device, { name: 'Old kiosk', businessType: '' }, 'qrcode');
  const held = sim.world.devices.find(({ serialNumber }) => serialNumber === device.deviceSn);
  Object.assign(held ?? {}, { networkId: 'cedarlane00001' });
  const begin = startProject(device, { name: 'New kiosk', businessType: '' }, 'qrcode');
  await expect(begin).rejects.toThrow(I18n.t('addDevice.deviceBoundToOther'));
  expect(sim.world.networks.some(({ lnid }) => lnid === old.lnid)).toBe(true);
});

test('a project that was begun earlier is never deleted, and is complete once its device has joined', async () => {
  const device = point('G1ADDING00010');
  const project = { name: 'Ferry bar', businessType: '' };
  const isThere = () => sim.world.networks.some(({ name }) => name === project.name);
  // The device joins, but the answers are lost.
  line.fault = ({ route }) => (isAdding(route) ? 'lost' : route.includes('device') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => startProject(device, project, 'qrcode'))).rejects.toThrow();
  line.mend();
  expect(findUnfinishedProject(device)?.networkName).toBe(project.name);
  const joined = sim.world.devices.find(({ serialNumber }) => serialNumber === device.deviceSn);
  Object.assign(joined ?? {}, { networkId: 'cedarlane00001' });
  await expect(startProject(device, project, 'qrcode')).rejects.toThrow(I18n.t('addDevice.deviceBoundToOther'));
  expect(isThere()).toBe(true);
  Object.assign(joined ?? {}, { networkId: findUnfinishedProject(device)?.lnid });
  await syncNetworks();
  Object.assign(joined ?? {}, { networkId: 'cedarlane00001' });
  await syncNetworks();
  expect([findUnfinishedProject(device), isThere()]).toEqual([undefined, true]);
  await networkStore.clearNetworks();
});

test('a project whose first device joined without an answer is found again after a synchronisation', async () => {
  const device = point('G1ADDING00011');
  const project = { name: 'Ice bar', businessType: '' };
  line.fault = ({ route }) => (isAdding(route) ? 'lost' : route.includes('device') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => startProject(device, project, 'qrcode'))).rejects.toThrow();
  line.mend();
  await syncNetworks();
  expect(checkProjectName(device, project.name).success).toBe(true);
  const { lnid } = await startProject(device, project, 'qrcode');
  expect(sim.world.networks.filter(({ name }) => name.startsWith(project.name))).toMatchObject([{ lnid }]);
  const joined = sim.world.devices.find(({ serialNumber }) => serialNumber === device.deviceSn);
  Object.assign(joined ?? {}, { networkId: '0' });
  await expect(startProject(device, project, 'qrcode')).rejects.toThrow(I18n.t('validate.projectRedundant'));
  expect(joined?.networkId).toBe('0');
  await networkStore.clearNetworks();
});

test('a second controller is refused, also one that is typed in', async () => {
  const network = { ...networkOf(sim, 'maplestreet001'), businessType: 'AC' };
  const controller = (deviceSn: string) => ({ ...point(deviceSn), deviceType: 'AC', deviceModel: 'AC-K10' });
  const refusal = I18n.t('addDevice.addError7');
  await expect(addToNetwork({ ...network, totalAc: 1 }, controller('G1ADDING00007'), 'handy')).rejects.toThrow(refusal);
  await addToNetwork(network, controller('G1ADDING00007'), 'handy');
  await expect(addToNetwork(network, controller('G1ADDING00008'), 'handy')).rejects.toThrow(refusal);
});

test('what a code stands for, and what a network refuses', async () => {
  const types = {
    ...(await getNimboAllDeviceTypeMap()),
    'AC-K10': { deviceModel: 'AC-K10', deviceClass: 'AC' },
    'AP-K2': { deviceModel: 'AP-K2', deviceClass: 'AP' },
  };
  const read = (model: string, network?: object) => {
    const code = ` ${model};SN:G1ADDING00004; MAC:0E8C40000001\n`;
    try {
      return readDeviceCode(code, types, network && { lnid: 'x', ...network }).kind;
    } catch (error) {
      return (error as Error).message;
    }
  };
  const t = (name: string) => I18n.t(`addDevice.${name}`);
  expect(readDeviceCode('QK-KIV24;SN:G1ADDING00004;MAC:0E8C40000001', types)).toMatchObject({
    device: { deviceType: 'KIV', deviceModel: 'QK-KIV24', deviceSn: 'G1ADDING00004' },
  });
  expect(read('KIV99')).toBe(t('unSupportType'));
  expect(read('AC-K10')).toBe('device');
  expect(read('AC-K10', {})).toBe(t('addError6'));
  expect(read('AC-K10', { businessType: 'AC' })).toBe('device');
  expect(read('AC-K10', { businessType: 'AC', totalAc: 1 })).toBe(t('addError7'));
  expect(read('AP-K2', { businessType: 'AC' })).toBe(t('addError5'));
});

test('the entries for a new device are checked', () => {
  expect(checkEntry(point(' g1adding00005 ')).device.deviceSn).toBe('G1ADDING00005');
  const faultsOf = (change: Partial<NewDevice>) =>
    Object.entries(checkEntry({ ...point(' G1ADDING00005 '), ...change }).faults ?? {})
      .filter(([, fault]) => fault)
      .map(([name]) => name);
  const gateway = { deviceType: 'VUX', deviceModel: 'VU32' };
  expect(faultsOf({})).toEqual([]);
  expect(['123456789012', '1234567890123456'].map((deviceSn) => faultsOf({ deviceSn }))).toEqual([
    ['deviceSn'],
    ['deviceSn'],
  ]);
  expect(faultsOf({ deviceName: 'a"b' })).toEqual(['deviceName']);
  expect(faultsOf(gateway)).toEqual([]);
  configure({ edition: 'intl' });
  expect(faultsOf(gateway)).toEqual(['password']);
  expect(faultsOf({ ...gateway, password: 'pelvo' })).toEqual(['password']);
  expect(faultsOf({ ...gateway, password: ' Harbour-2026 ' })).toEqual([]);
});
