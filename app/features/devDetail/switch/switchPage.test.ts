import { QueryObserver } from '@tanstack/react-query';
import { showVlans } from '#/components/switch/switchPage';
import { appEvents } from '#/core/events';
import * as navigation from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { rememberPassword } from '#/model/onSite/knownPasswords';
import { onSite, signIn } from '#/model/signIn.fixture';
import type { ShownPort } from '#/model/switch/panelRows';
import { formOf } from '#/model/switch/portForm';
import { useSimulator } from '#/testing/simulator';
import { addDevice } from '../../../../simulator/site/make';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device, Lan } from '../../../../simulator/world';
import { renameDevice, restartDevice } from '../common/deviceActions';
import { deviceKey } from '../common/useDevice';
import { antiLoop } from './antiLoop';
import DevDetailInfo from './DevDetailInfo';
import { feedsPhone } from './feedsPhone';
import { cutPower, restartPower } from './portActions';
import { openSwitch, type SwitchSession } from './session';
import { switchInUse } from './switchInUse';
import { openPort, openPortSettings, openTool, type Tool, tools } from './tools';
import { trafficAdvice } from './UnusualTraffic';
import { changeVlanMode } from './vlanMode';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});
const open: SwitchSession[] = [];
afterEach(() => {
  for (const session of open.splice(0)) session.stopFlag.stop = true;
  line.mend();
  queryClient.clear();
});

const named = (hostName: string) => sim.world.devices.find((device) => device.hostName === hostName) as Device;

/** Opens the page of a switch as the network's list of devices does. */
const visit = async (device: Device, fromNimbo: boolean) => {
  const masterList = [{ mac: named('Hotel gateway').mac, devMode: 'ROUTER' } as DeviceRecord];
  const network = { ...(await onSite(sim, 'harborview0001')), masterList };
  store.dispatch(appActions.clearCloudDeviceList());
  const { deviceList } = await getDevicesList(network, fromNimbo);
  const item = deviceList.find(({ serialNumber }) => serialNumber === device.serialNumber) as DeviceRecord;
  const inUse = switchInUse({ network, item, fromNimbo });
  const session = openSwitch(inUse, ['device', item.serialNumber], () => {});
  open.push(session);
  return { session, inUse, state: await session.load() };
};

const until = async (is: () => unknown) => {
  for (let tries = 0; tries < 100 && !is(); tries++) await new Promise((resolve) => setTimeout(resolve, 50));
  expect(is()).toBeTruthy();
};

const inStore = () => store.getState().app.portListData as ShownPort[];

const roads = [
  ['Core switch', true],
  ['Core switch', false],
  ['Floor 2 switch', true],
  ['Floor 2 switch', false],
] as const;

test.each(roads)(
  '%s, through the cloud: %s. Its ports are shown, and read again for a tool',
  async (name, far) => {
    const device = named(name);
    const { session, state } = await visit(device, far);
    expect(state.shown.list.map(({ port }) => port)).toEqual(expect.arrayContaining([0, 1, 2, 3]));
    const position = device.ports.findIndex(({ linkedTo }) => linkedTo && linkedTo !== device.parentSn);
    const way = device.ports.findIndex(({ linkedTo }) => linkedTo === device.parentSn);
    // The details are read one after another and add up.
    await until(() => inStore()[position]?.linkDevArray?.length && inStore()[position]?.outBits);
    expect(inStore()[position]?.linkDevArray?.[0]?.serialNumber).toBe(device.ports[position]?.linkedTo);
    expect(inStore()[way]).toMatchObject({ port: way, uplink: true });
    await until(() => session.getState()?.details.vlanMode && session.getState()?.details.isEnableLoop !== undefined);

    const heard: unknown[] = [];
    const listener = appEvents.addListener('triggerSuccessPort', (event) => heard.push(event));
    Object.assign(device.ports[11] ?? {}, { enabled: false });
    await session.refresh('portSet', 10);
    expect(heard).toEqual([{ isTriggerSuccess: true }]);
    expect(inStore()[11]).toMatchObject({ port: 11, enable: 'false' });

    // From now on every request is refused.
    line.fault = () => ({ code: 7000, msg: 'busy' });
    await session.refresh('portSet', 10);
    expect(heard).toEqual([{ isTriggerSuccess: true }, { isTriggerSuccess: false }]);
    expect(inStore()[11]).toMatchObject({ enable: 'false' });
    expect(session.getState()?.staleReason).toBeTruthy();
    listener.remove();
    Object.assign(device.ports[11] ?? {}, { enabled: true });
  },
  30000,
);

test.each([true, false])(
  'a port is read until the device on it has started again, through the cloud: %s',
  async (far) => {
    const device = named('Floor 1 switch');
    const { session } = await visit(device, far);
    const position = device.ports.findIndex(({ linkedTo, power }) => linkedTo && power);
    const port = device.ports[position] as (typeof device.ports)[number];
    port.up = false;
    setTimeout(() => Object.assign(port, { up: true }), 1500);
    await session.awaitLink(position, { every: 200, limit: 10000 });
    expect(inStore()[position]).toMatchObject({ port: position, status: 'Up' });
  },
);

test.each([
  ['Floor 1 switch', true],
  ['Floor 2 switch', false],
])('%s restarts. The phone loses its Wi-Fi: %s', async (name, isFed) => {
  // The phone uses the access point in the lobby, on the first floor.
  const { session, inUse } = await visit(named(name), false);
  await until(() => session.getState()?.details.devices.some(({ isDirect }) => isDirect));
  queryClient.setQueryData([...deviceKey(inUse), 'panel'], session.getState());
  expect(feedsPhone(inUse)).toBe(isFed);
});

test.each(['Core switch', 'Floor 2 switch'])('%s opens on site even if its uplink isn’t known', async (name) => {
  line.fault = ({ route, data }) =>
    /uplink|show_mac/.test(`${route} ${JSON.stringify(data)}`) ? { code: 9, msg: 'busy' } : undefined;
  expect((await visit(named(name), false)).state.shown.list.length).toBeGreaterThan(20);
  line.fault = ({ route, data }) => (/uplink|show_mac/.test(`${route} ${JSON.stringify(data)}`) ? 'cut' : undefined);
  expect((await visit(named(name), false)).state.shown.list.length).toBeGreaterThan(20);
});

test('on site a port counts as free only if the switch has listed all MACs', async () => {
  const core = named('Core switch');
  const position = core.ports.findIndex(({ up, linkedTo }) => up && linkedTo && linkedTo !== core.parentSn);
  const list = Array.from({ length: 50 }, (_, index) => ({ m: `9.${index}`, i: 'gi1', l: 0 }));
  for (const [total, isFree] of [
    [50, true],
    [2000, false],
  ] as const) {
    line.fault = ({ data }) =>
      JSON.stringify(data).includes('show_mac') ? { code: 0, data: JSON.stringify({ total, list }) } : undefined;
    const { session } = await visit(core, false);
    await until(() => session.getState()?.details.devices.length);
    expect(!!session.getState()?.details.links[position]?.linkDevMacArray).toBe(isFree);
    queryClient.clear();
  }
});

test('if the cloud refuses to read the power, its earlier data stay, and the page says so', async () => {
  line.fault = ({ route }) => (route.includes('/poe/trigger') ? { code: 7000, msg: 'busy' } : undefined);
  const { session, state } = await visit(named('Floor 1 switch'), true);
  expect(state.shown.list).toHaveLength(26);
  await until(() => session.getState()?.staleReason);
  expect(session.getState()?.shown.list).toHaveLength(26);
});

test('if loop prevention can’t be turned on again after ports were joined, the user is told', async () => {
  const { session, inUse } = await visit(named('Core switch'), true);
  const said = jest.spyOn(overlays, 'show');
  line.fault = ({ method }) => (method === 'GET' ? undefined : { code: 7000, msg: 'busy' });
  await antiLoop(inUse, session, false, false);
  const message = expect.stringContaining(I18n.t('devDetail.avoidLoopClose'));
  expect(said).toHaveBeenCalledWith(expect.objectContaining({ message }));
  said.mockRestore();
});

test('the ports of a group are never shown as single ones', async () => {
  const core = named('Core switch');
  switchSettingsOf(core).groups = { 4: [12, 13] };
  const isHalved = new Set<string>();
  line.fault = ({ route }) => {
    if (!route.includes('/aggregate') || isHalved.has(route)) return undefined;
    isHalved.add(route);
    return 'half';
  };
  const { state, inUse, session } = await visit(core, true);
  expect(state.shown.list[12]).toMatchObject({ port: 12, aggregate_port: 4 });
  session.stopFlag.stop = true;
  queryClient.clear();
  line.fault = ({ route }) => (route.includes('/aggregate') ? 'cut' : undefined);
  await expect(visit(core, true)).rejects.toThrow();
  const shown = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  await openPort(inUse, open.at(-1) as SwitchSession, state.shown.list[12] as ShownPort);
  expect(shown.mock.calls).toEqual([[expect.objectContaining({ message: I18n.t('devDetail.notGetNewPortData') })]]);
  shown.mockRestore();
  switchSettingsOf(core).groups = {};
});

test('a page that has closed reads no more and writes nothing', async () => {
  const { session } = await visit(named('Floor 1 switch'), true);
  session.stopFlag.stop = true;
  store.dispatch(appActions.setPortListData([]));
  await new Promise((resolve) => setTimeout(resolve, 700));
  const { length } = line.requests;
  await new Promise((resolve) => setTimeout(resolve, 1500));
  expect(line.requests).toHaveLength(length);
  expect(inStore()).toEqual([]);
});

test.each([true, false])('loop prevention is turned on and off, through the cloud: %s', async (far) => {
  const { guard, groups } = switchSettingsOf(named('Core switch'));
  groups[1] = [14, 15];
  const { session, inUse } = await visit(named('Core switch'), far);
  await until(() => session.getState()?.details.isEnableLoop === false);
  await antiLoop(inUse, session, false, false);
  expect(named('Core switch').documents.switching.guard.enable).toBe(true);
  expect(session.getState()?.details.isEnableLoop).toBe(true);
  await antiLoop(inUse, session, true, false);
  expect(session.getState()?.details.isEnableLoop).toBe(false);
  // Loop prevention treats joined ports as their group.
  expect([14, 28].map((position) => guard.off.includes(position))).toEqual([false, true]);
  delete groups[1];
});

test.each([true, false])('a page opened again can be worked with at once, through the cloud: %s', async (far) => {
  const { session, inUse } = await visit(named('Core switch'), far);
  session.stopFlag.stop = true;
  const item = { ...inUse.item, kestroUserToken: undefined };
  const again = switchInUse({ ...inUse, item });
  const reopened = openSwitch(again, ['device', item.serialNumber], () => {});
  expect((await reopened.waitForAll())?.shown.list).toHaveLength(28);
  expect(!!again.item.kestroUserToken).toBe(!far);

  // The next user of this phone may have the same network, but not its passwords.
  await signIn('colleague@example.com');
  expect(switchInUse({ ...inUse, item }).item.kestroUserToken).toBeUndefined();
  await signIn();
});

test('the ports are shown before the groups are read', async () => {
  const { inUse } = await visit(named('Core switch'), true);
  queryClient.clear();
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  line.fault = async ({ route }) => (route.includes('/aggregate') ? answered.then(() => undefined) : undefined);
  const session = openSwitch(inUse, ['device', 'slow'], () => {});
  open.push(session);
  const load = session.load();
  await until(() => session.getState()?.shown.list.length === 28);
  expect(session.getState()?.panel.isPartial).toBe(true);
  answer();
  expect((await load).panel.isPartial).toBeUndefined();
});

test('a port’s new settings show at once, and stay if the switch can’t be read', async () => {
  const { session, inUse } = await visit(named('Floor 1 switch'), true);
  session.amend(11, { enable: 'false' });
  expect(inStore()[11]).toMatchObject({ port: 11, enable: 'false' });
  // Tools begin with what the page shows.
  const page = { routeName: 'DevDetailInfo', params: { item: inUse.item, amendPort: session.amend } };
  const nav = jest.spyOn(navigation, 'currentNav').mockReturnValue({ routes: [page] } as never);
  const vlans = { isTrunk: true, vlan: 30, permitted: '1,20' };
  showVlans(inUse, inStore().slice(12, 13), vlans);
  // A change of another switch, whose page was left, isn't shown here.
  showVlans({ item: { serialNumber: named('Core switch').serialNumber } }, inStore().slice(12, 13), {
    ...vlans,
    vlan: 40,
  });
  expect(formOf(inStore()[12] as ShownPort)).toMatchObject({ ...vlans, permitted: '1,20,30' });
  nav.mockRestore();
  line.fault = () => ({ code: 7000, msg: 'busy' });
  await session.refresh('sent', 10);
  expect(inStore()[11]).toMatchObject({ port: 11, enable: 'false' });
  expect(session.getState()?.staleReason).toBe(I18n.t('devDetail.distributeConfSuccess'));
});

/** Opens the page of a switch, and waits until the cloud has read the switch for it. */
const visitCollected = async (device: Device) => {
  const { session } = await visit(device, true);
  const isCollected = ({ route }: { route: string }) => route.includes('/ports/trigger/running');
  await until(() => line.requests.some(isCollected) && device.documents.portsAsked === undefined);
  return session;
};

test('a port’s new settings stay while older data of the cloud arrive', async () => {
  const device = named('Floor 1 switch');
  const session = await visitCollected(device);
  const port = Object.assign(device.ports[11] ?? {}, { enabled: false });
  session.amend(11, { enable: 'false' });
  // The user comes back from another page.
  await session.load();
  expect(inStore()[11]).toMatchObject({ port: 11, enable: 'false' });
  // Another port is changed while the switch is read after the first change.
  const refresh = session.refresh('sent', 10);
  session.amend(12, { enable: 'false' });
  await refresh;
  expect(inStore()[12]).toMatchObject({ port: 12, enable: 'false' });
  // Another user turns the first one on again.
  port.enabled = true;
  await session.refresh();
  expect(inStore().slice(11, 13)).toMatchObject([{ enable: 'true' }, { enable: 'true' }]);
});

test('they also stay if the page is opened again, or if the cloud refuses to read the ports', async () => {
  const device = named('Floor 1 switch');
  const session = await visitCollected(device);
  session.amend(11, { enable: 'false' });
  session.stopFlag.stop = true;
  line.fault = ({ route }) => (route.includes('/ports/trigger') ? { code: 7000, msg: 'busy' } : undefined);
  const { session: newSession, state } = await visit(device, true);
  expect(state.shown.list[11]).toMatchObject({ port: 11, enable: 'false' });
  await newSession.refresh('sent', 10);
  expect(inStore()[11]).toMatchObject({ port: 11, enable: 'false' });

  // This change was still being sent when the first page closed.
  const queryKey = ['device', device.serialNumber];
  const page = new QueryObserver(queryClient, { queryKey, queryFn: newSession.load, staleTime: Infinity });
  const close = page.subscribe(() => {});
  session.amend(12, { enable: 'false' });
  await until(() => inStore()[12]?.enable === 'false');
  close();
});

test('what another user does at the port shows once the cloud has read it, or after two minutes', async () => {
  const device = named('Floor 1 switch');
  const session = await visitCollected(device);
  let isBusy = true;
  line.fault = ({ route }) => (isBusy && route.includes('/poe/trigger') ? { code: 7000, msg: 'busy' } : undefined);
  session.amend(11, { enable: 'false' });
  const linkedPort = device.ports.findIndex(({ linkedTo, up }) => linkedTo && up);
  setTimeout(() => {
    isBusy = false;
  }, 200);
  await session.awaitLink(linkedPort, { every: 500, limit: 5000 });
  expect(inStore()[11]).toMatchObject({ port: 11, enable: 'true' });

  isBusy = true;
  session.amend(11, { enable: 'false' });
  await session.refresh('sent', 10);
  await session.load();
  expect(inStore()[11]).toMatchObject({ port: 11, enable: 'false' });
  const now = Date.now;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 121_000);
  await session.load();
  clock.mockRestore();
  expect(inStore()[11]).toMatchObject({ port: 11, enable: 'true' });
});

test('a switch whose VLAN mode can’t be read is not changed', async () => {
  const { session, inUse } = await visit(named('Floor 1 switch'), true);
  await until(() => session.getState()?.details.vlanMode);
  session.setDetails({ vlanMode: undefined });
  line.fault = () => ({ code: 7000, msg: 'busy' });
  const shown = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  await openTool(tools.find(({ key }) => key === 'vlan') as Tool, inUse, session);
  expect(shown.mock.calls).toEqual([[expect.objectContaining({ message: I18n.t('devDetail.vlanModeUnread') })]]);
  shown.mockRestore();
});

test('before a switch starts to manage VLANs, the user is told which Wi-Fis lose their network', async () => {
  const { session, inUse } = await visit(named('Floor 1 switch'), true);
  await until(() => session.getState()?.details.vlanMode === 'FOOL');
  const shown = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  await openTool(tools.find(({ key }) => key === 'vlan') as Tool, inUse, session);
  const message = expect.stringContaining(I18n.t('switch.wifisNeedVlan'));
  expect(shown.mock.calls).toEqual([[expect.objectContaining({ message })]]);
  shown.mockRestore();
});

test('the page of a port gets the scene that sets its VLANs', async () => {
  const go = jest.spyOn(navigation, 'navigateByName').mockReturnValue(true);
  const hotel = sim.world.networks.find(({ name }) => name === 'Harbor View Hotel');
  for (const [sceneRuns, scene] of [
    [0, ''],
    [1, 'hotel'],
  ] as const) {
    Object.assign(hotel?.documents ?? {}, { sceneRuns });
    const { session, inUse, state } = await visit(named('Floor 1 switch'), true);
    await until(() => session.getState()?.details.scene === scene);
    await openPort(inUse, session, state.shown.list[0] as ShownPort);
    expect(go).toHaveBeenLastCalledWith('DevDetailPortInfo', expect.objectContaining({ scene }));
    queryClient.clear();
  }
  go.mockRestore();
});

test.each([true, false])('once the user has gone back, nothing opens or asks, through the cloud: %s', async (far) => {
  const { session, inUse, state } = await visit(named('Floor 1 switch'), far);
  const go = jest.spyOn(navigation, 'navigateByName').mockReturnValue(true);
  const place = jest.spyOn(navigation, 'innermostRoute').mockReturnValue({ key: 'switch' } as never);
  const shown = jest.spyOn(overlays, 'show');
  const [vlans] = tools;
  const port = state.shown.list[0] as ShownPort;
  const openings = [
    openPort(inUse, session, port),
    openPortSettings(inUse, session, port),
    openTool(vlans as Tool, inUse, session),
    restartPower(inUse, port, true, () => {}),
  ];
  place.mockReturnValue({ key: 'list' } as never);
  await Promise.all(openings);
  expect(go).not.toHaveBeenCalled();
  expect(shown).not.toHaveBeenCalled();
  shown.mockRestore();
  place.mockRestore();
  go.mockRestore();
});

test('on site the layer-3 abilities of a switch stay known without Internet', async () => {
  const canRoute = async () => {
    const { session } = await visit(named('Core switch'), false);
    await until(() => session.getState()?.details.routeAbility?.isSupport);
    queryClient.clear();
  };
  await canRoute();
  line.fault = ({ route }) => (route.includes('/ability') ? 'cut' : undefined);
  await canRoute();
});

test('another device on the same screen gets a page of its own', () => {
  const pageOf = (serialNumber: string) =>
    DevDetailInfo({ route: { params: { item: { serialNumber, productType: 'LOQ' } } } } as never);
  expect(pageOf('one').key).not.toBe(pageOf('other').key);
});

test.each([true, false])('a chassis shows its slots, also the empty one, through the cloud: %s', async (far) => {
  const core = named('Core switch');
  const lan = sim.world.lans.find(({ id }) => id === core.lanId) as Lan;
  const password = core.password;
  const chassis = addDevice(sim.world, lan, { productType: 'FEP', productClass: 'TAZ806', password });
  chassis.networkId = core.networkId;
  const { state } = await visit(chassis, far);
  const [first] = state.shown.slots[1]?.data.flat() ?? [];
  expect(first).toMatchObject({ portName: 'Gi2/1', showName: '1' });
  expect(state.shown.slots.map(({ slot, status }) => [`${slot}`, status])).toEqual([
    ['1', 'ON'],
    ['2', 'ON'],
    ['3', 'NEVER_ONLINE'],
  ]);
  expect(state.shown.list).toHaveLength(38);
});

test.each(['Core switch', 'Floor 1 switch'])('on site %s is found at its new address', async (name) => {
  const device = named(name);
  const { session, inUse } = await visit(device, false);
  const { ip } = device;
  device.ip = '192.168.110.77';
  // The main device's session has ended meanwhile.
  named('Hotel gateway').sessions.clear();
  await session.refresh('sent');
  expect([inUse.item.ip, session.getState()?.staleReason]).toEqual([device.ip, undefined]);
  device.ip = ip;
});

test('a smart switch with a new password is signed in to again before its VLAN mode changes', async () => {
  const device = named('Floor 2 switch');
  const { session, inUse } = await visit(device, false);
  device.password = 'Colleague-2027';
  rememberPassword(inUse.network, device.serialNumber, device.password);
  expect(await changeVlanMode(inUse, session, 'MANAGE')).toBe(true);
  device.password = 'Network-2026';
});

test('a smart switch is renamed and restarted directly', async () => {
  const device = named('Floor 3 switch');
  const { inUse } = await visit(device, false);
  await renameDevice(inUse, 'Attic-switch');
  expect(device.hostName).toBe('Attic-switch');
  await expect(renameDevice(inUse, 'no good name')).rejects.toThrow();
  await restartDevice(inUse);
  expect(device.awayUntil).toBeGreaterThan(sim.world.clock.now());
});

test('an enterprise switch is renamed and restarted by the main device', async () => {
  const device = named('Floor 2 switch');
  const { network, item } = (await visit(device, false)).inUse;
  const target = { network, fromNimbo: false, item: { ...item, productType: 'SWITCH' } };
  await renameDevice(target, 'Loft-switch');
  expect(device.hostName).toBe('Loft-switch');
  await restartDevice(target);
  expect(device.awayUntil).toBeGreaterThan(sim.world.clock.now());
});

test('on site the page still works after the session at the switch has ended', async () => {
  const device = named('Core switch');
  const { session, inUse, state } = await visit(device, false);
  await until(() => session.getState()?.details.isEnableLoop === false);
  device.sessions.clear();
  await antiLoop(inUse, session, false, false);
  expect(device.documents.switching.guard.enable).toBe(true);
  device.sessions.clear();
  await cutPower(inUse, state.shown.list[1] as ShownPort);
  await antiLoop(inUse, session, true, false);
});

test.each([
  [['Core switch'], 2],
  [['Core switch', 'Floor 2 switch'], 0],
])('unusual traffic in a network with %j gives %i rows of advice', (names, count) => {
  const exceptions = [
    { name: 'Gi1', exception: 'DOWN_NO_FLOW' },
    { name: 'Gi8', exception: 'UP_OVER_LIMIT,OTHER' },
    { name: 'Gi9', exception: 'OTHER' },
  ];
  const devices = names.map((hostName) => ({ hostName, commonType: 'SWITCH' }) as DeviceRecord);
  expect(trafficAdvice({ exceptions, devices }, [])).toHaveLength(count);
});
