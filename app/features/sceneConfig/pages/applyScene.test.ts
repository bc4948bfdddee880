import { act, renderHook, waitFor } from '@testing-library/react-native';
import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { changeWifis } from '#/features/netSettings/wifi/changeWifis';
import { endFlowControl } from '#/features/sceneApps/lines/flowControl';
import { changeSwitch } from '#/features/switchTools/device/changeSwitch';
import { removeVlan } from '#/features/switchTools/device/vlanMembers';
import { changeEachSwitch } from '#/features/switchTools/network/listedSwitch';
import { findLoopSwitches, readSwitch, setLoop } from '#/features/switchTools/network/loops';
import { type Fault, type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { withBusyDevice } from '#/model/scene/config/busyDevice.fixture';
import { ReplacedNetwork, VlanConflict, WifiConflict } from '#/model/scene/config/meanwhile';
import { portMarkOf, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { inSceneTurn, waitForDevices, withSceneSettled } from '#/model/scene/config/waitForDevices';
import type { SceneAttempt } from '#/model/scene/config/withoutAttempts';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { formOf } from '#/model/switch/portForm';
import { savePort } from '#/model/switch/savePort';
import type { Ssid } from '#/services/device/wireless';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import { applyScene } from './applyScene';
import { withCurrentWifis } from './currentWifis';
import { keepReplaced, putWifi, putWiredNetwork, removeItem } from './edits';
import { loadScene } from './loadScene';
import { newWired, newWireless } from './openItem';
import type { SceneState } from './sceneState';
import { withoutTakenAddresses } from './takenVlans';
import { useWaitForDevices } from './useWaitForDevices';

const sim = useSimulator({ speed: 20 });
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());

test('applying a scene while the devices still apply a colleague’s keeps both', async () => {
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  const options = { network, sceneSelected: 'office', opsid: -1, isFirstEnter: false };
  const source = { network, sceneSelected: 'office', masterType: 'ovra', isFirstEnter: false, hasScene: true } as const;
  const open = async (ssidName: string, vlan: string) => {
    const scene = await loadScene(source, () => {});
    const item = newWireless(scene);
    const ipRange = { ...item.ipRange, ipaddr: `192.168.${vlan}.1` };
    const wireCfg = { ...item.wireCfg, ssidName, ssidPassword: 'Maple-2026' };
    return putWifi(scene, { ...item, vlan, ipRange, wireCfg });
  };
  const [colleaguesScene, ownScene, nextScene] = [
    await open('Terrace', '41'),
    await open('Bar', '42'),
    await open('Roof', '43'),
  ];
  const names = () => {
    const office = sim.world.lans.find(({ id }) => id === 'office');
    return office?.documents.wireless.ssidList.map(({ ssidName }: { ssidName: string }) => ssidName);
  };
  await applyScene(options, colleaguesScene);
  // The phone also loses its connection for a moment.
  let looks = 0;
  line.fault = ({ route }) => (/exec_device_log/.test(route) && ++looks === 2 ? 'cut' : undefined);
  await withShortTimeouts(() => Promise.all([ownScene, nextScene].map((scene) => applyScene(options, scene))));
  while (!names().includes('Roof')) await new Promise((resolve) => setTimeout(resolve, 100));
  expect(names()).toEqual(expect.arrayContaining(['Terrace', 'Bar']));
});

const rename = (currentSsids: Ssid[]) =>
  currentSsids.map((ssid, index) => (index ? ssid : { ...ssid, ssidName: 'Maple' }));

const guardSwitches = async (network: NetworkRecord) => {
  const target = { network, fromNimbo: true };
  const switches = (await findLoopSwitches(target)).map((device) => readSwitch(target, device));
  await changeEachSwitch(target, await Promise.all(switches), (device) => setLoop(target, device, true));
};

/** Returns the office's switch with an additional VLAN without ports. */
const officeSwitch = (network: NetworkRecord) => {
  const foundDevice = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
  if (!foundDevice) throw new Error('The switch is missing.');
  switchSettingsOf(foundDevice).vlans = [1, 20];
  const { serialNumber, productType, productClass } = foundDevice;
  const item = { serialNumber, productType, productClass, devMode: 'SWITCH', onlineStatus: 'ON' };
  return { network, item, fromNimbo: true, isLoq: true, isFep: false, portList: [] };
};

const movePort = (network: NetworkRecord) => {
  const before = formOf({});
  return savePort(officeSwitch(network), { port: 2 } as SwitchPort, before, { ...before, vlan: 20 });
};

const endVlan = async (network: NetworkRecord) => {
  const device = officeSwitch(network);
  await changeSwitch(device, 'vlanDel', () => removeVlan(device, 20, []));
};

test.each<[string, (network: NetworkRecord) => Promise<void>]>([
  ['a Wi-Fi', (network) => changeWifis(network, true, rename)],
  ['the bandwidth', endFlowControl],
  ['the loop protection of the switches', guardSwitches],
  ['the VLAN of a port', movePort],
  ['the VLANs of a switch', endVlan],
])('a change from afar of %s waits for the devices, and for this phone’s scene change', async (_, change) => {
  const office = networkOf(sim, 'maplestreet001');
  await perpareCommonData(office, true, false);
  const requests = withBusyDevice(line);
  let end = () => {};
  void inSceneTurn(office, () => new Promise<void>((resolve) => (end = resolve)));
  const changing = withShortTimeouts(() => change(office));
  await commonDelay(300);
  expect(requests).toEqual([]);
  end();
  await changing;
  expect(requests.slice(0, 3)).toEqual(['look', 'look', 'write']);
});

/** Adds a wired network at one port of the office's switch. */
const withCables = (scene: SceneState, workName: string, vlan: string, position: number): SceneState => {
  const proposed = newWired(scene);
  const item = { ...proposed, workName, vlan, ipRange: { ...proposed.ipRange, ipaddr: `192.168.${vlan}.1` } };
  const loqDevList = scene.loqDevList.map((device) =>
    withPorts(device, (port) => (port.port === position ? { ...port, portSelectStatus: portMarkOf(item) } : port)),
  );
  return putWiredNetwork(scene, { ...item, devSelected: loqDevList }, { ...scene, loqDevList });
};

const openOffice = async () => {
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  const options = { network, sceneSelected: 'office', opsid: -1, isFirstEnter: false };
  const load = () =>
    loadScene({ network, sceneSelected: 'office', masterType: 'ovra', isFirstEnter: false, hasScene: true }, () => {});
  const apply = (scene: SceneState, tried?: SceneAttempt[]) =>
    withShortTimeouts(async () => {
      const result = await applyScene(options, scene, tried);
      await waitForDevices(network);
      return result;
    });
  await withShortTimeouts(() => waitForDevices(network));
  return { load, apply };
};

test('a plan keeps the scene that another user has chosen, until this one chooses', async () => {
  const network = { ...networkOf(sim, 'maplestreet001'), networkScene: 'office' };
  const office = sim.world.networks.find(({ lnid }) => lnid === network.lnid);
  if (!office) throw new Error('There is no office.');
  await perpareCommonData(network, true, false);
  const open = (hasScene: boolean) =>
    loadScene({ network, sceneSelected: 'office', masterType: 'ovra', isFirstEnter: false, hasScene }, () => {});
  const apply = async (scene: SceneState, hasScene: boolean) => {
    await applyScene({ network, sceneSelected: 'office', hasScene, opsid: -1, isFirstEnter: false }, scene);
    return [office.sceneType, office.keyValues.networkScene, network.networkScene];
  };
  office.sceneType = 'STORE';
  const scene = await open(true);
  expect(scene.sceneKey).toBe('store');
  office.sceneType = 'HOTEL';
  expect(await apply(scene, true)).toEqual(['HOTEL', 'hotel', 'hotel']);
  expect(await apply(await open(false), false)).toEqual(['SMB', 'office', 'office']);
});

test('a Wi-Fi that replaces a deleted one gets none of its settings', async () => {
  const { load, apply } = await openOffice();
  const wifis = () => sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless.ssidList;
  wifis().push({ ...wifis()[0], ssidName: 'Staff', wlanId: '7', ishidden: 'true' });
  const scene = await load();
  const staff = scene.wirelessList.find(({ wireCfg }) => wireCfg.ssidName === 'Staff');
  if (!staff) throw new Error('There is no Wi-Fi for the staff.');
  const sceneWithoutStaff = removeItem(scene, staff);
  const item = newWireless(sceneWithoutStaff);
  await apply(putWifi(sceneWithoutStaff, item));
  const { ssidName } = item.wireCfg;
  const newSsid = wifis().find((ssid: Ssid) => ssid.ssidName === ssidName);
  expect(newSsid).toMatchObject({ ssidName });
  expect(newSsid.ishidden).not.toBe('true');
});

test('a new Wi-Fi passes a switch that has got its first cables since the page opened', async () => {
  const { load, apply } = await openOffice();
  const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
  if (!access) throw new Error('The switch is missing.');
  Object.assign(switchSettingsOf(access), { vlanMode: 'FOOL', vlans: [1] });
  for (const port of access.ports) Object.assign(port, { vlan: 1, tagged: [] });
  const [earlyScene, colleaguesScene] = [await load(), await load()];
  await apply(withCables(colleaguesScene, 'Doors', '53', 9));
  const item = { ...newWireless(earlyScene), vlan: '54' };
  await apply(putWifi(earlyScene, { ...item, ipRange: { ...item.ipRange, ipaddr: '192.168.54.1' } }));
  expect(access.ports[0]?.tagged).toContain(54);
});

test('cables stay as a colleague has plugged them in, or deleted them, since the page opened', async () => {
  const { load, apply } = await openOffice();
  const tillsIn = ({ lineNetList }: SceneState) => {
    const foundBusiness = lineNetList.find(({ workName }) => workName === 'Tills');
    if (!foundBusiness) throw new Error('There are no tills.');
    return foundBusiness;
  };

  const earlyScene = await load();
  await apply(withCables(earlyScene, 'Tills', '51', 6));
  const takenMessage = I18n.t('NetSceneSmart.portTaken', { port: 7, vlan: 51 });
  await expect(apply(withCables(earlyScene, 'Printers', '52', 6))).rejects.toThrow(takenMessage);

  const lateScene = await load();
  await apply(removeItem(lateScene, tillsIn(lateScene)));
  const goneMessage = I18n.t('NetSceneSmart.wifiGone', { ssid: 'Tills' });
  await expect(
    apply(putWiredNetwork(lateScene, { ...tillsIn(lateScene), canGotoExtNet: false }, lateScene)),
  ).rejects.toThrow(goneMessage);
  await apply(withCables(lateScene, 'Printers', '52', 7));
  const names = async () => (await load()).networkVlanDhcpList.map(({ desc }) => desc);
  expect(await names()).not.toContain('Tills');

  await apply(withCables(await load(), 'Safes', '51', 8));
  const sceneWithoutTills = removeItem(lateScene, tillsIn(lateScene));
  const replaced = await apply(sceneWithoutTills).catch((error) => error);
  expect(replaced).toBeInstanceOf(ReplacedNetwork);
  expect(replaced.message).toBe(goneMessage);
  await apply(keepReplaced(sceneWithoutTills, replaced.oldNetwork));
  expect(await names()).toEqual(expect.arrayContaining(['Printers', 'Safes']));
});

test('a port stays with the network to which a colleague has given it, if the user only frees it', async () => {
  const { load, apply } = await openOffice();
  const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
  await apply(withCables(await load(), 'Doors', '53', 9));
  const [ownScene, colleaguesScene] = [await load(), await load()];
  await apply(withCables(colleaguesScene, 'Bells', '54', 9));
  const doors = ownScene.lineNetList.find(({ workName }) => workName === 'Doors') as SceneBusinessItem;
  await apply(removeItem(ownScene, doors));
  expect(access?.ports[9]?.vlan).toBe(54);
  expect((await load()).networkVlanDhcpList.map(({ desc }) => desc)).not.toContain('Doors');
});

test('a plan gets the password that a colleague has just set, can then be applied, and tells what the devices got', async () => {
  const { load, apply } = await openOffice();
  const wireless = sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless;
  const ssids: Ssid[] = wireless.ssidList;
  const scene = await load();
  const withPassword = (currentScene: SceneState, ssidPassword: string) => {
    const guests = currentScene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8);
    if (!guests) throw new Error('There are no guests.');
    return putWifi(currentScene, { ...guests, wireCfg: { ...guests.wireCfg, ssidPassword } });
  };
  const passwordIn = ({ wirelessList }: SceneState) =>
    wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8)?.wireCfg.ssidPassword;

  wireless.ssidList = [
    ...ssids.map((ssid) => (ssid.wlanId === '8' ? { ...ssid, password: 'Theirs-2027' } : ssid)),
    { ...ssids[0], wlanId: '6', ssidName: 'Cellar' },
  ];
  const conflict = await apply(withPassword(scene, 'Mine-2027')).catch((error) => error);
  expect(conflict).toBeInstanceOf(WifiConflict);
  const currentScene = withCurrentWifis(withPassword(scene, 'Mine-2027'), conflict.currentWifis);
  expect(passwordIn(currentScene)).toBe('Theirs-2027');

  wireless.ssidList = wireless.ssidList.filter(({ ssidName }: Ssid) => ssidName !== 'Cellar');
  wireless.ssidList.push({ ...ssids[0], wlanId: '7', ssidName: 'Attic' });
  const { networks } = await apply(withPassword(currentScene, 'Mine-2027'));
  const names = networks.wirelessList.map(({ wireCfg }) => wireCfg.ssidName);
  expect(names).toEqual(wireless.ssidList.map(({ ssidName }: Ssid) => ssidName));
  expect(names).toContain('Attic');
  expect(passwordIn(await load())).toBe('Mine-2027');
});

test('a Wi-Fi whose VLAN a colleague has taken meanwhile only needs another number', async () => {
  const { load, apply } = await openOffice();
  const [ownScene, colleaguesScene] = [await load(), await load()];
  const guestsIn = ({ wirelessList }: SceneState) =>
    wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
  const guests = guestsIn(ownScene);
  const plan = putWifi(ownScene, { ...guests, vlan: '55', ipRange: { ...guests.ipRange, ipaddr: '192.168.55.1' } });
  await apply(withCables(colleaguesScene, 'Lockers', '55', 5));
  const conflict = await apply(plan).catch((error) => error);
  expect(conflict).toBeInstanceOf(VlanConflict);
  const settledPlan = withoutTakenAddresses(plan, conflict.currentVlans);
  expect(guestsIn(settledPlan)).toMatchObject({ vlan: '55', ipRange: { ipaddr: expect.not.stringMatching(/\.55\./) } });
  await apply(putWifi(settledPlan, { ...guestsIn(settledPlan), vlan: '56' }));
});

test('after a failed first press, the second one updates the Internet line of a Wi-Fi with new addresses', async () => {
  const { load, apply } = await openOffice();
  const { documents } = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001') ?? {};
  if (!documents) throw new Error('There is no office.');
  /**
   * Moves the guests to another VLAN in two presses. In the first one, a write whose address matches `failingRoute`
   * fails with `fault`, and all later requests with `laterFault`.
   */
  const moveGuests = async (vlan: string, failingRoute: RegExp, fault: Fault, laterFault?: Fault) => {
    const scene = await load();
    const guests = scene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8);
    if (!guests) throw new Error('There are no guests.');
    const lineFor = (lanIp: string) => ({ wanAlias: 'WAN1', wanIp: '10.1.1.2', lanIp, lanMask: '255.255.255.0' });
    documents.policyRoutes = [lineFor(guests.ipRange.ipaddr)];
    const ipRange = { ...guests.ipRange, ipaddr: `192.168.${vlan}.1` };
    const nextScene = putWifi(scene, { ...guests, vlan, ipRange });
    const attempts: SceneAttempt[] = [];
    let hasFailed = false;
    line.fault = ({ method, route }) => {
      if (hasFailed) return laterFault;
      hasFailed = method !== 'GET' && failingRoute.test(route);
      return hasFailed ? fault : undefined;
    };
    await expect(apply(nextScene, attempts)).rejects.toThrow();
    line.mend();
    await apply(nextScene, attempts);
    expect(documents.policyRoutes).toMatchObject([lineFor(`192.168.${vlan}.1`)]);
  };
  await moveGuests('71', /sceneconf\/quick/, 'lost', 'cut');
  await moveGuests('72', /routemap/, { code: 9, msg: 'busy' });
});

test('signing out ends the wait for the devices at once, and the change that waited is not made', async () => {
  const running = { id: 1, devSn: 'QKVUX', status: 'RUNNING', createTime: Date.now() };
  line.fault = ({ route }) => (/exec_device_log/.test(route) ? { code: 0, execDevLogs: [running] } : undefined);
  const change = jest.fn();
  const waiting = withSceneSettled(networkOf(sim, 'harborview0001'), true, change);
  while (!overlays.list().length) await commonDelay(20);
  const { nimboAuth } = store.getState().app;
  store.dispatch(appActions.setNimboAuth({ account: '' } as NimboAuth));
  await expect(waiting).rejects.toThrow(I18n.t('cloudCommon.sessionNotValid'));
  expect(change).not.toHaveBeenCalled();
  expect(overlays.list()).toEqual([]);
  store.dispatch(appActions.setNimboAuth(nimboAuth as NimboAuth));
});

test('a scene is applied after an earlier change, and the user can go on until then', async () => {
  const network = networkOf(sim, 'harborview0001');
  const apply = jest.fn();
  const { result } = renderHook(() => useWaitForDevices(network, { key: 'page' }, apply));
  let end = () => {};
  void inSceneTurn(network, () => new Promise<void>((resolve) => (end = resolve)));
  act(() => result.current.run());
  await act(() => commonDelay(500));
  expect(apply).not.toHaveBeenCalled();
  expect(overlays.list()).toMatchObject([{ entry: { text: I18n.t('NetSceneSmart.devicesBusy') } }]);
  end();
  await waitFor(() => expect(apply).toHaveBeenCalled());
});

test('an offline device with a queued command is not waited for', async () => {
  const hotel = networkOf(sim, 'harborview0001');
  const device = sim.world.devices.find(({ networkId, status }) => networkId === hotel.lnid && status === 'OFF');
  const queued = { id: 1, devSn: device?.serialNumber, status: 'QUEUE', createTime: Date.now() - 60000 };
  const isLook = ({ route }: SentRequest) => /exec_device_log/.test(route);
  line.fault = (request) => (isLook(request) ? { code: 0, count: 1, execDevLogs: [queued] } : undefined);
  await waitForDevices(hotel);
  expect(line.requests.filter(isLook)).toHaveLength(1);
});
