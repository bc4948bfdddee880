import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { getPortMsgCommon } from '#/model/switch/readPorts';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';
import { addDevice, plug } from '../../../../simulator/site/make';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device, Lan } from '../../../../simulator/world';
import type { ListedSwitch } from './listedSwitch';
import { findLoopSwitches, isEligible, type LoopSwitch, readSwitch, setLoop } from './loops';
import { showInScene } from './showInScene';
import {
  findSnoopSwitches,
  markFailed,
  readSnoopSwitch,
  type SnoopingTarget,
  type SnoopSwitch,
  trustedPortsOf,
  wantedPortsOf,
  withPorts,
  writeSnooping,
} from './snooping';
import { switchRows } from './switchRows';

const mockAsked: string[] = [];
jest.mock('#/model/onSite/askDevicePassword', () => ({
  ...jest.requireActual('#/model/onSite/askDevicePassword'),
  askDevicePassword: async (question: string) => void mockAsked.push(question),
}));

// Shortens waits by the speed of the simulated clock.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: (ms: number) => new Promise((resolve) => setTimeout(resolve, ms / 100)),
}));

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());
// Its timers would keep the test running.
afterAll(() => queryClient.clear());

const named = (hostName: string) => sim.world.devices.find((device) => device.hostName === hostName) as Device;
const hosts = ['Core switch', 'Floor 1 switch', 'Floor 2 switch', 'Floor 3 switch'];

const siteOf = async (fromNimbo: boolean): Promise<SnoopingTarget> => {
  if (fromNimbo) return { network: networkOf(sim, 'harborview0001'), fromNimbo };
  const mainDeviceSn = named('Hotel gateway').serialNumber;
  const masterList = [{ serialNumber: mainDeviceSn, mac: named('Hotel gateway').mac, devMode: 'ROUTER' }] as never;
  return { network: { ...(await onSite(sim, 'harborview0001')), mainDeviceSn, masterList }, fromNimbo };
};

const readLoopSwitches = async (target: SnoopingTarget) =>
  switchRows<LoopSwitch>(['loops']).readAll(target, await findLoopSwitches(target), (device) =>
    readSwitch(target, device),
  );
const readSnoopSwitches = async (target: SnoopingTarget) =>
  switchRows<SnoopSwitch>(['snooping']).readAll(target, await findSnoopSwitches(target), (device) =>
    readSnoopSwitch(target, device),
  );

describe.each([true, false])('through the cloud: %s', (fromNimbo) => {
  test('loops are prevented on all switches but the one that refuses', async () => {
    const target = await siteOf(fromNimbo);
    const [refusing, old] = [named('Floor 1 switch'), named('Floor 3 switch')];
    const { software, password } = old;
    for (const host of hosts) switchSettingsOf(named(host)).guard = { enable: false, off: [] };
    Object.assign(old, { software: software.replace(/Release\(\d+\)/, 'Release(05010101)'), password: 'its own' });
    const foundDevices = await readLoopSwitches(target);
    // No login is tried at the switch that is too old.
    expect(mockAsked).toEqual([]);
    expect(foundDevices).toHaveLength(4);
    const eligible = foundDevices.filter(isEligible);
    expect(eligible.map(({ serialNumber }) => serialNumber)).not.toContain(old.serialNumber);
    expect(eligible).toHaveLength(3);

    let refuses = false;
    line.fault = ({ method, route }) =>
      refuses && method !== 'GET' && /loop/.test(route) ? { code: 5, result: 'no' } : undefined;
    const done = [];
    for (const device of eligible) {
      refuses = device.serialNumber === refusing.serialNumber;
      done.push(await setLoop(target, device, true));
    }
    Object.assign(old, { software, password });
    const failed = done.filter(({ errorMsg }) => errorMsg);
    expect(failed.map(({ serialNumber }) => serialNumber)).toEqual([refusing.serialNumber]);
    // It can be tried again.
    expect(failed.every((device) => isEligible(device) && !device.enable)).toBe(true);
    expect(done.filter(({ enable }) => enable)).toHaveLength(done.length - failed.length);
  });

  test('the uplink is always trusted, and another user’s ports stay', async () => {
    const target = await siteOf(fromNimbo);
    for (const host of hosts) switchSettingsOf(named(host)).snooping = { enable: false, option82: false, ports: [] };
    const foundDevices = await readSnoopSwitches(target);
    expect(foundDevices).toHaveLength(4);
    for (const host of ['Core switch', 'Floor 2 switch']) {
      const device = named(host);
      const uplink = device.ports.findIndex(({ linkedTo }) => linkedTo === device.parentSn);
      const otherDevice = foundDevices.find(({ serialNumber }) => serialNumber === device.serialNumber) as SnoopSwitch;
      // Another user is faster.
      switchSettingsOf(device).snooping = { enable: false, option82: true, ports: [9] };
      // The switch's session ends just before it reports the gateway's port.
      line.fault = ({ data }) => {
        if (!JSON.stringify(data).includes('show_mac')) return undefined;
        device.sessions.clear();
        line.mend();
        return undefined;
      };
      await writeSnooping(target, otherDevice, true, [14]);
      const { enable, ports, option82 } = switchSettingsOf(device).snooping;
      expect([enable, option82, [...ports].sort((a, b) => a - b)]).toEqual([true, true, [uplink, 9, 14]]);
    }
  });

  test('ports that two users trust at the same time are both trusted', async () => {
    const target = await siteOf(fromNimbo);
    for (const host of ['Core switch', 'Floor 2 switch']) {
      const device = named(host);
      switchSettingsOf(device).snooping = { enable: true, option82: false, ports: [5] };
      const isIt = ({ serialNumber }: { serialNumber: string }) => serialNumber === device.serialNumber;
      const otherDevice = (await readSnoopSwitches(target)).find(isIt) as SnoopSwitch;
      const both = await Promise.all([
        writeSnooping(target, otherDevice, true, [5, 9]),
        writeSnooping(target, otherDevice, true, [5, 14]),
      ]);
      expect(switchSettingsOf(device).snooping.ports).toEqual(expect.arrayContaining([5, 9, 14]));
      expect(
        both.some((shownDevice) => [9, 14].every((port) => trustedPortsOf(shownDevice, fromNimbo).includes(port))),
      ).toBe(true);
    }
  });

  test('a switch that can’t be read is not written to', async () => {
    const target = await siteOf(fromNimbo);
    const device = named('Core switch');
    const [otherDevice] = await readSnoopSwitches(target);
    expect(trustedPortsOf(otherDevice as SnoopSwitch, fromNimbo)).toContain(14);
    const before = structuredClone(switchSettingsOf(device).snooping);
    line.mend();
    line.fault = ({ route, data }) =>
      /snoop/i.test(`${route} ${JSON.stringify(data)}`) ? { code: 9, msg: 'busy' } : undefined;
    await expect(writeSnooping(target, otherDevice as SnoopSwitch, false, [])).rejects.toThrow();
    expect(line.requests.filter(({ method, route }) => method === 'PUT' && /snoop/i.test(route))).toEqual([]);
    expect(switchSettingsOf(device).snooping).toEqual(before);
  });
});

test('a switch that is written while others are being read stays as it was written', async () => {
  const target = await siteOf(true);
  const rows = switchRows<LoopSwitch>(['written meanwhile']);
  for (const host of hosts) switchSettingsOf(named(host)).guard = { enable: false, off: [] };
  const foundDevices = await findLoopSwitches(target);
  const look = (): Promise<LoopSwitch[]> =>
    rows.readAll(target, foundDevices, async (device) => {
      const nextDevice = await readSwitch(target, device);
      if (device !== foundDevices.at(-1)) return nextDevice;
      while (!rows.all().length) await new Promise((resolve) => setTimeout(resolve, 10));
      const [firstDevice] = rows.all();
      if (firstDevice) rows.put(await setLoop(target, firstDevice, !firstDevice.enable));
      return nextDevice;
    });
  expect((await look()).filter(({ enable }) => enable)).toHaveLength(1);
  // On the second read the list exists already, and the row that is written may be the one that is being read.
  const again = rows.readAll(target, foundDevices, async (device) => {
    const nextDevice = await readSwitch(target, device);
    if (nextDevice.enable) rows.put(await setLoop(target, nextDevice, false));
    return nextDevice;
  });
  expect((await again).map(({ enable }) => enable)).toEqual([false, false, false, false]);
});

test('the state of switches is read without their ports', async () => {
  for (const host of hosts) {
    switchSettingsOf(named(host)).guard = { enable: host === hosts[0], off: [] };
    switchSettingsOf(named(host)).snooping = { enable: false, option82: false, ports: [] };
  }
  const target = await siteOf(true);
  line.mend();
  expect((await readLoopSwitches(target)).map(({ enable }) => enable)).toEqual([true, false, false, false]);
  expect((await readSnoopSwitches(target)).map(({ state }) => state?.enable)).toEqual([false, false, false, false]);
  expect(line.requests.filter(({ route }) => /slots|panel|aggregate|warnings/.test(route))).toEqual([]);
});

test('DHCP snooping isn’t turned on if the switch can’t report the gateway’s port', async () => {
  const target = await siteOf(false);
  for (const [host, fault] of [
    ['Core switch', 'cut'],
    ['Core switch', { code: 9, msg: 'busy' }],
    ['Floor 2 switch', 'cut'],
  ] as const) {
    const device = named(host);
    switchSettingsOf(device).snooping = { enable: false, option82: false, ports: [] };
    const otherDevice = (await readSnoopSwitches(target)).find(
      ({ serialNumber }) => serialNumber === device.serialNumber,
    );
    line.fault = ({ route, data }) => (/uplink|show_mac/.test(`${route} ${JSON.stringify(data)}`) ? fault : undefined);
    await expect(writeSnooping(target, otherDevice as SnoopSwitch, true, [14])).rejects.toThrow('could not be read');
    expect(switchSettingsOf(device).snooping.enable).toBe(false);
    line.mend();
  }
});

test('if the phone leaves the Wi-Fi during a change, the smart switch’s state counts as unknown', async () => {
  const { network } = await siteOf(false);
  const ssidList = [{ ssidName: network.mainSsid }] as never;
  const site = { network: { ...network, ssidList }, fromNimbo: false };
  const device = named('Floor 2 switch');
  switchSettingsOf(device).snooping = { enable: false, option82: false, ports: [] };
  const isIt = ({ serialNumber }: { serialNumber: string }) => serialNumber === device.serialNumber;
  const otherDevice = (await readSnoopSwitches(site)).find(isIt) as SnoopSwitch;
  const join = async (ssid = '') => {
    for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  };
  line.fault = ({ route }) => (route.endsWith('/dhcpsnoop.cgi') ? () => join('MapleStreet') : undefined);
  const error = await writeSnooping(site, otherDevice, true, [14]).catch((reason) => reason);
  await join(network.mainSsid);
  expect(switchSettingsOf(device).snooping).toMatchObject({ enable: true, ports: [] });
  expect(markFailed(otherDevice, error)).toMatchObject({ isUnread: true, errorMsg: expect.stringContaining('Wi-') });
});

test('if an access point leads the network, its port isn’t taken for the uplink', async () => {
  const [core, gateway] = [named('Core switch'), named('Hotel gateway')];
  const hotel = sim.world.lans.find(({ id }) => id === core.lanId) as Lan;
  const lobby = addDevice(sim.world, hotel, { productType: 'KIV', productClass: 'KIV60', hostName: 'Lobby' });
  plug(core, lobby);
  const { network, fromNimbo } = await siteOf(false);
  const masterList = [{ serialNumber: lobby.serialNumber, mac: lobby.mac, devMode: 'AP' }] as never;
  const site = { network: { ...network, mainDeviceSn: lobby.serialNumber, masterList }, fromNimbo };
  const way = core.ports.findIndex(({ linkedTo }) => linkedTo === gateway.serialNumber);
  switchSettingsOf(core).snooping = { enable: false, option82: false, ports: [] };
  const foundDevices = await readSnoopSwitches(site);
  const device = foundDevices.find(({ serialNumber }) => serialNumber === core.serialNumber) as SnoopSwitch;
  expect(wantedPortsOf(await withPorts(site, device), false)).toEqual([way]);
  // Another maker's router is the gateway: the user has to choose its port.
  const { forwardMode } = gateway;
  gateway.forwardMode = 'AP';
  expect(wantedPortsOf(await withPorts(site, device), false)).toEqual([]);
  gateway.forwardMode = forwardMode;
});

test('a switch whose password nobody gives is left out, and isn’t sent the refused one again', async () => {
  const target = await siteOf(false);
  const ownDevice = named('Core switch');
  const { password } = ownDevice;
  ownDevice.password = 'another';
  const state = async () => (await readLoopSwitches(target)).map(({ isUnread, errorMsg }) => [isUnread, errorMsg]);
  const expected = hosts.map((host) => (host === ownDevice.hostName ? [true, 'Its password is needed.'] : [false, '']));
  expect(await state()).toEqual(expected);
  expect(await state()).toEqual(expected);
  expect(mockAsked).toEqual(Array(2).fill(`Password of Core switch (${ownDevice.serialNumber})`));
  expect(ownDevice.failedLogins).toBe(1);
  ownDevice.password = password;
});

test('if it isn’t known whether a switch supports loop prevention, its firmware isn’t called too old', async () => {
  const { serialNumber } = named('Core switch');
  line.fault = ({ route }) => (route.includes('loop_guard/support') ? 'cut' : undefined);
  const device = (await readLoopSwitches(await siteOf(true))).find(
    (foundDevice) => foundDevice.serialNumber === serialNumber,
  );
  expect(device).toMatchObject({ canGuard: true, isUnread: true, errorMsg: expect.stringMatching(/./) });
});

test('the user’s choice is added to the ports that another user trusts by then', async () => {
  const target = await siteOf(true);
  const device = named('Core switch');
  switchSettingsOf(device).snooping = { enable: true, option82: false, ports: [0, 4] };
  const before = (await readSnoopSwitches(target)).find(({ serialNumber }) => serialNumber === device.serialNumber);
  const edits = { 14: true, 4: false };
  switchSettingsOf(device).snooping.ports.push(8);
  // The first try was refused, and the switch was read again.
  const otherDevice = await readSnoopSwitch(target, (before as SnoopSwitch).device);
  await writeSnooping(target, otherDevice, true, wantedPortsOf(otherDevice, true, edits));
  expect([...switchSettingsOf(device).snooping.ports].sort((a, b) => a - b)).toEqual([0, 8, 14]);
});

test('DHCP snooping stays off if the panel or the uplink isn’t known', async () => {
  const target = await siteOf(true);
  const device = named('Floor 1 switch');
  const { parentSn } = device;
  switchSettingsOf(device).snooping = { enable: false, option82: false, ports: [] };
  device.parentSn = '';
  device.documents.cloudPorts = undefined;
  const read = async () =>
    (await readSnoopSwitches(target)).find(
      (otherDevice) => otherDevice.serialNumber === device.serialNumber,
    ) as SnoopSwitch;
  await expect(writeSnooping(target, await read(), true, [])).rejects.toThrow('No port is trusted');
  line.fault = ({ route }) =>
    route.includes(device.serialNumber) && /panel|slots/.test(route) ? { code: 9 } : undefined;
  await expect(writeSnooping(target, await read(), true, [1])).rejects.toThrow('could not be read');
  device.parentSn = parentSn;
  expect(switchSettingsOf(device).snooping.enable).toBe(false);
});

test('in another user’s network, the groups of a switch are read even if the cloud is slow', async () => {
  const { world } = sim;
  const colleague = world.accounts.find(({ email }) => email === 'colleague@example.com');
  const hotel = world.networks.find(({ lnid }) => lnid === 'harborview0001');
  hotel?.shares.push({ accountId: colleague?.id ?? 0, privilege: 'WRITE', shareCode: 'K1', since: 0 });
  await signIn('colleague@example.com');
  const target = await siteOf(true);
  const ownTenant = world.tenants.find(({ memberIds }) => memberIds.includes(colleague?.id ?? 0));
  const core = (await findLoopSwitches(target)).find(({ aliasName }) => aliasName === 'Core switch');
  let isSlow = true;
  line.fault = ({ route }) => {
    if (!isSlow || !route.includes('/slots')) return undefined;
    isSlow = false;
    return () => {
      // Meanwhile the phone uses the user's own tenant, which can't be held up for so long.
      void withTenant({ tenantId: ownTenant?.id }, async () => {});
      return new Promise((resolve) => setTimeout(resolve, 3200));
    };
  };
  const { support_lgp, aggregatePortData } = await getPortMsgCommon(target.network, true, [], core as ListedSwitch);
  expect([support_lgp, aggregatePortData.length]).toEqual([true, 8]);
  await signIn();
}, 15000);

test('the network’s page shows whether loop prevention is on, and leaves the rest of the cameras as it is', () => {
  const hotel = networkOf(sim, 'harborview0001');
  const recorder = { key: 'nvr_login', isChecked: true, isOpen: false };
  const cameras = { key: 'cctv', isOpen: false, subList: [{ key: 'loop_prevention', isOpen: false }, recorder] };
  store.dispatch(appActions.setSmartSceneArray([{ lnid: hotel.lnid, key: 'iptv', isOpen: false }, cameras]));
  const shown = () => store.getState().internet.smartSceneArray;
  showInScene(hotel, true);
  expect(shown()).toMatchObject([{ isOpen: false }, { isOpen: true, subList: [{ isOpen: true }, recorder] }]);
  // The answer of another network, which the user has left.
  showInScene(networkOf(sim, 'maplestreet001'), false);
  expect(shown()).toMatchObject([{ isOpen: false }, { isOpen: true }]);
  showInScene(hotel, false);
  expect(shown()).toMatchObject([{ isOpen: false }, { isOpen: false, subList: [{ isOpen: false }, recorder] }]);
});

test('on site sessions that have ended are renewed, at the main device and at the switch', async () => {
  const target = await siteOf(false);
  const device = named('Core switch');
  Object.assign(switchSettingsOf(device), {
    guard: { enable: false, off: [] },
    snooping: { enable: false, option82: false, ports: [] },
  });
  const end = () => {
    for (const otherDevice of [named('Hotel gateway'), device]) otherDevice.sessions.clear();
  };
  const isOwn = ({ serialNumber }: { serialNumber: string }) => serialNumber === device.serialNumber;
  end();
  const guarded = (await readLoopSwitches(target)).find(isOwn) as LoopSwitch;
  end();
  expect(await setLoop(target, guarded, true)).toMatchObject({ enable: true, errorMsg: '' });
  const snooping = (await readSnoopSwitches(target)).find(isOwn) as SnoopSwitch;
  end();
  await writeSnooping(target, snooping, true, [14]);
  expect(switchSettingsOf(device).snooping).toMatchObject({ enable: true, ports: expect.arrayContaining([14]) });
});
