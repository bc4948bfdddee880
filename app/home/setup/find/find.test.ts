import { Urls } from '#/core/constants/Urls';
import { perpareCreateHomeNetData } from '#/model/create/homeDiscovery';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';
import { addDevice } from '../../../../simulator/site/make';
import type { Device, Lan } from '../../../../simulator/world';
import * as registration from '../registerHome';
import { nextStepFor } from './nextStep';
import { takeOverRouter } from './takeOverRouter';

const sim = useSimulator({ speed: 20, edition: 'homeIntl' });
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const kind of ['log', 'debug'] as const) jest.spyOn(console, kind).mockImplementation(() => {});
  await signIn('owner@example.com');
});

const lanCalled = (id: string) => sim.world.lans.find((lan) => lan.id === id) as Lan;

const find = (ssid: string, password = 'pelvo') => {
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  return perpareCreateHomeNetData(Urls.kestro, password, ssid, () => {});
};

test.each([
  ['@Tolvar-m2B90', 'pelvo', 'configure'],
  ['@Tolvar-m3E51', 'pelvo', 'plugIn'],
  ['@Tolvar-m6C18', 'pelvo', 'dialIn'],
  ['@Tolvar-m4D7E', 'pelvo', 'chooseOther'],
  ['Linden Street 3', 'pelvo', 'enterPassword'],
  ['Linden Street 3', 'Network-2026', 'takeOver'],
])('the router behind %s, opened with %s: %s', async (ssid, password, expected) => {
  expect(nextStepFor(await find(ssid, password))).toBe(expected);
});

test('a new gateway is no home, even with a home router next to it', async () => {
  const router = addDevice(sim.world, lanCalled('new-kov'), { productType: 'WIM', productClass: 'ZO-K1' });
  expect(nextStepFor(await find('@Tolvar-m4D7E'))).toBe('chooseOther');
  sim.world.devices.splice(sim.world.devices.indexOf(router), 1);
});

test('if the router can’t tell how the line dials, the user is sent to the provider', async () => {
  const lan = lanCalled('new-router');
  Object.assign(lan, { internet: false, line: { dial: 'unknown' } });
  expect(nextStepFor(await find('@Tolvar-m2B90'))).toBe('askProvider');
  lan.line = { dial: 'static' };
  expect(nextStepFor(await find('@Tolvar-m2B90'))).toBe('configure');
});

test('a router that can’t reach the Wi-Fi it repeats leads to the choice of that Wi-Fi', async () => {
  const remainingLan = lanCalled('left');
  const router = sim.world.devices.find(({ lanId }) => lanId === 'left') as Device;
  const wan = router.ports.find(({ name }) => name === 'WAN');
  const look = () => find('Linden Street 3', 'Network-2026');
  remainingLan.internet = false;
  expect(await look()).toMatchObject({ code: 0, isOffline: true });
  Object.assign(wan ?? {}, { up: false });
  expect(nextStepFor(await look())).toBe('plugIn');
  const cabledModes = { relayMode: router.relayMode, forwardMode: router.forwardMode };
  Object.assign(router, { relayMode: 'wirelessBridge', forwardMode: 'wirelessBridge' });
  expect(nextStepFor(await look())).toBe('chooseUpstream');
  Object.assign(router, cabledModes);
  remainingLan.internet = true;
  expect(nextStepFor(await look())).toBe('takeOver');
  Object.assign(wan ?? {}, { up: true });
});

const takeOver = async (ssid: string) => {
  const { network } = await find(ssid, 'Network-2026');
  if (!network) throw new Error('not found');
  return takeOverRouter(network, ssid, { stop: false });
};

test('a router without an owner becomes a home, and stays the same home when it is found again', async () => {
  const { network } = (await takeOver('Linden Street 3')) as { network: object };
  expect(network).toMatchObject({
    networkName: 'Linden Street 3',
    syncNimboStatus: 'SYNCOK',
    kestroPassword: 'Network-2026',
  });
  expect(sim.world.networks.find(({ lnid }) => lnid === 'lindenstreet03')).toMatchObject({ sceneType: 'DEWELLING' });
  const count = networkStore.getNetworkCount();
  expect(await takeOver('Linden Street 3')).toEqual({ network });
  expect(networkStore.getNetworkCount()).toBe(count);
});

test('a router of another account is not taken over', async () => {
  const count = networkStore.getNetworkCount();
  expect(await takeOver('CedarLane')).toEqual({ holder: 'installer@example.com' });
  expect(networkStore.getNetworkCount()).toBe(count);
});

test('a router of another account is given back if the cloud names that account only later', async () => {
  const count = networkStore.getNetworkCount();
  let isRefused = false;
  line.fault = ({ route }) => (!isRefused && route.includes('/bridge/status') ? 'cut' : undefined);
  // It would try for a minute.
  const registering = jest.spyOn(registration, 'registerHome').mockImplementation(async (lnid) => {
    await networkStore.updateNetwork({ lnid, syncNimboStatus: 'SYNCERR' });
    isRefused = true;
    return false;
  });
  expect(await takeOver('CedarLane')).toEqual({ holder: 'installer@example.com' });
  registering.mockRestore();
  expect(networkStore.getNetworkCount()).toBe(count);
  line.mend();
  // Added while there was no Internet.
  const lnid = sim.world.networks.find(({ name }) => name.startsWith('Cedar'))?.lnid ?? '';
  const refused = { syncNimboStatus: 'SYNCERR', syncErrorMsg: 'It belongs to another account' } as const;
  await networkStore.createNetwork({ lnid, nimboUserId: getOwner(), ...refused });
  expect(await takeOver('CedarLane')).toEqual({ holder: 'installer@example.com' });
  await networkStore.deleteNetwork(lnid);
  expect(networkStore.getNetworkCount()).toBe(count);
});
