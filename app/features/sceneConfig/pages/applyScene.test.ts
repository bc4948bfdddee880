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
import { atCloud } from '#/model/cloud/atCloud';
import { type Fault, type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { SceneAttempt } from '#/model/scene/config/attempts';
import { withBusyDevice } from '#/model/scene/config/busyDevice.fixture';
import { PlanConflict } from '#/model/scene/config/othersChanges';
import type { SceneDeviceConfig } from '#/model/scene/config/SceneCloudConfig';
import { portMarkOf, portsOf, withPorts } from '#/model/scene/config/SceneSwitch';
import type { IptvItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { inSceneTurn, waitForDevices, withSceneSettled } from '#/model/scene/config/waitForDevices';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { formOf } from '#/model/switch/portForm';
import { savePort } from '#/model/switch/savePort';
import { getSceneConfig2 } from '#/services/cloud/sceneConfig';
import type { Ssid } from '#/services/device/wireless';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import { withFreeAddresses } from '../editors/address/freeAddresses';
import { applyScene } from './applyScene';
import { putSnooping, putTelevision, putWifi, putWiredNetwork, removeItem, withNeededFlowControl } from './edits';
import { loadScene } from './loadScene';
import { newWired, newWireless } from './openItem';
import { portProblemOf, problemOf } from './planChecks';
import type { SceneState } from './sceneState';
import { useWaitForDevices } from './useWaitForDevices';

/** Returns the plan as the page shows it after a conflict. */
const withPresentPlan = (scene: SceneState, { plan }: PlanConflict): SceneState => ({ ...scene, ...plan });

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

  const wireless = sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless;
  wireless.ssidList = wireless.ssidList.slice(0, 2);
  let fullScene = await load();
  for (const item of fullScene.lineNetList.filter(({ isOpen }) => isOpen)) fullScene = removeItem(fullScene, item);
  await apply(fullScene);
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
  expect(replaced).toBeInstanceOf(PlanConflict);
  expect(replaced.message).toBe(I18n.t('NetSceneSmart.notDeleted', { name: 'Safes' }));
  await apply(withPresentPlan(sceneWithoutTills, replaced));
  expect(await names()).toEqual(expect.arrayContaining(['Printers', 'Safes']));
});

test('a port stays with the network to which a colleague has given it, if the user only frees it', async () => {
  const { load, apply } = await openOffice();
  const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
  await apply(withCables(await load(), 'Doors', '53', 9));
  const [ownScene, colleaguesScene] = [await load(), await load()];
  await apply(withCables(colleaguesScene, 'Bells', '54', 9));
  const doors = ownScene.lineNetList.find(({ workName }) => workName === 'Doors') as SceneBusinessItem;
  const told = await apply(removeItem(ownScene, doors)).catch((error) => error);
  expect(told.message).toBe(I18n.t('NetSceneSmart.notDeleted', { name: 'Doors' }));
  await apply(removeItem(withPresentPlan(ownScene, told), doors));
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
  expect(conflict).toBeInstanceOf(PlanConflict);
  const currentScene = withPresentPlan(withPassword(scene, 'Mine-2027'), conflict);
  expect(passwordIn(currentScene)).toBe('Theirs-2027');

  wireless.ssidList = wireless.ssidList.filter(({ ssidName }: Ssid) => ssidName !== 'Cellar');
  wireless.ssidList.push({ ...ssids[0], wlanId: '7', ssidName: 'Attic' });
  const { networks } = await apply(withPassword(currentScene, 'Mine-2027'));
  const names = networks.wirelessList.map(({ wireCfg }) => wireCfg.ssidName);
  expect(names).toEqual(wireless.ssidList.map(({ ssidName }: Ssid) => ssidName));
  expect(names).toContain('Attic');
  expect(passwordIn(await load())).toBe('Mine-2027');
});

test('a Wi-Fi whose VLAN a colleague has taken meanwhile gets another one', async () => {
  const { load, apply } = await openOffice();
  const [ownScene, colleaguesScene] = [await load(), await load()];
  const guestsIn = ({ wirelessList }: SceneState) =>
    wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
  const guests = guestsIn(ownScene);
  const plan = putWifi(ownScene, { ...guests, vlan: '55', ipRange: { ...guests.ipRange, ipaddr: '192.168.55.1' } });
  await apply(withCables(colleaguesScene, 'Lockers', '55', 5));
  const conflict = await apply(plan).catch((error) => error);
  expect(conflict.message).toContain('Lockers');
  const shown = withPresentPlan(plan, conflict);
  await apply(
    putWifi(shown, { ...guestsIn(shown), vlan: '56', ipRange: { ...guests.ipRange, ipaddr: '192.168.56.1' } }),
  );
});

test('a Wi-Fi can’t take its addresses along if a colleague has put a port into its old VLAN meanwhile', async () => {
  const { load, apply } = await openOffice();
  const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
  const port = access?.ports[4];
  if (!port) throw new Error('The switch is missing.');
  const scene = await load();
  const guests = scene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
  const plan = putWifi(scene, { ...guests, vlan: '59' });
  expect(problemOf(plan)).toBeUndefined();
  const oldVlan = port.vlan;
  port.vlan = Number(guests.vlan);
  const conflict = await apply(plan).catch((error) => error);
  expect(conflict.message).toContain(`VLAN ${guests.vlan}`);
  port.vlan = oldVlan;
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

describe('a colleague changes the same network while the page is open', () => {
  const office = () => sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless;
  const guestsIn = ({ wirelessList }: SceneState) =>
    wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
  const cablesIn = ({ lineNetList }: SceneState, name: string) =>
    lineNetList.find(({ workName, isOpen }) => isOpen && workName === name) as SceneBusinessItem;
  const vlanOf = (scene: SceneState, name: string) =>
    scene.networkVlanDhcpList.find(({ desc }) => desc === name)?.vlanId;
  const words = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);
  const withPassword = (scene: SceneState, ssidPassword: string) =>
    putWifi(scene, { ...guestsIn(scene), wireCfg: { ...guestsIn(scene).wireCfg, ssidPassword } });
  const edit = (scene: SceneState, name: string, change: Partial<SceneBusinessItem>) =>
    putWiredNetwork(scene, { ...cablesIn(scene, name), ...change }, scene);
  const markOf = ({ loqDevList }: SceneState, position: number) =>
    loqDevList.flatMap(portsOf).find(({ port }) => port === position)?.portSelectStatus;

  /** Each test starts from the same office: the page deletes what the tests before have added. */
  const open = async () => {
    const { load, apply } = await openOffice();
    /** Applies the plan as the page does. Returns what the user reads, and the plan that he sees then. */
    const press = async (scene: SceneState, attempts?: SceneAttempt[]) => {
      try {
        return { text: '', scene, result: await apply(scene, attempts) };
      } catch (error) {
        if (!(error instanceof PlanConflict)) throw error;
        return { text: error.message, scene: withPresentPlan(scene, error) };
      }
    };
    const names = async () => (await load()).networkVlanDhcpList.map(({ desc }) => desc);
    let scene = await load();
    for (const network of scene.lineNetList.filter(({ isOpen }) => isOpen)) scene = removeItem(scene, network);
    await apply(scene);
    return { load, apply, press, names };
  };

  /** Opens the page with a new Wi-Fi (`item`), for which the tests before may have left no room. */
  const wifiIn = ({ wirelessList }: SceneState, name: string) =>
    wirelessList.find(({ wireCfg }) => wireCfg.ssidName === name) as SceneBusinessItem;
  const openForWifi = async () => {
    const { ssidList } = office();
    office().ssidList = ssidList.slice(0, 2);
    const page = await open();
    const scene = await page.load();
    return { ...page, scene, item: newWireless(scene), restore: () => Object.assign(office(), { ssidList }) };
  };

  test('who puts cameras into the guests’ VLAN keeps it to himself', async () => {
    const { load, apply, press } = await open();
    const { ssidList } = office();
    const scene = withPassword(await load(), 'Mine-2028');
    const { vlan } = guestsIn(scene);
    const colleaguesScene = await load();
    await apply(removeItem(colleaguesScene, guestsIn(colleaguesScene)));
    await apply(withCables(await load(), 'Cams', vlan, 5));

    const gone = await press(scene);
    expect(gone.text).toBe(words('nowOff', { name: guestsIn(scene).workName }));
    expect(guestsIn(gone.scene).isOpen).toBe(false);
    expect(cablesIn(gone.scene, 'Cams').vlan).toBe(vlan);
    // The editor offers another VLAN then, and the page refuses the old one.
    const allItemList = [...gone.scene.wirelessList, ...gone.scene.lineNetList].filter(({ isOpen }) => isOpen);
    const offer = withFreeAddresses({ initState: guestsIn(gone.scene), allItemList }).initState;
    expect([offer.vlan, offer.ipRange?.ipaddr]).not.toContain(vlan);
    const joined = putWifi(gone.scene, { ...guestsIn(gone.scene), isOpen: true });
    expect(problemOf(joined)).toContain('Cams');
    await apply(putWifi(gone.scene, { ...guestsIn(gone.scene), ...offer, isOpen: true }));
    expect(vlanOf(await load(), 'Cams')).toBe(Number(vlan));
    office().ssidList = ssidList;
  });

  test('a wired network gets the changes of both, and the plan shows what both have changed', async () => {
    const { load, apply, press, names } = await open();
    await apply(withCables(await load(), 'Tills', '51', 6));
    const scene = await load();
    const address = (third: number) => ({
      ipRange: { ...cablesIn(scene, 'Tills').ipRange, first: undefined, ipaddr: `192.168.${third}.1` },
    });

    // Different settings.
    await apply(edit(await load(), 'Tills', { workName: 'Cash desks' }));
    const both = await press(edit(scene, 'Tills', address(151)));
    expect(both.text).toBe(words('changedMeanwhile', { name: 'Cash desks' }));
    expect((await press(edit(both.scene, 'Cash desks', address(151)))).text).toBe('');
    const { lineNetList, networkVlanDhcpList } = await load();
    expect(lineNetList.filter(({ isOpen }) => isOpen)).toMatchObject([
      { workName: 'Cash desks', ipRange: { ipaddr: '192.168.151.1' } },
    ]);
    expect(networkVlanDhcpList.some(({ desc }) => desc === 'Tills')).toBe(false);

    // The same setting.
    const late = await load();
    await apply(edit(await load(), 'Cash desks', address(152)));
    const changed = words('changedMeanwhile', { name: 'Cash desks' });
    const contested = await press(edit(late, 'Cash desks', address(153)));
    expect([contested.text, cablesIn(contested.scene, 'Cash desks').ipRange.ipaddr]).toEqual([
      changed,
      '192.168.152.1',
    ]);
    // A deleted one is back in the plan. Deleted again, it goes.
    const deleted = await press(removeItem(late, cablesIn(late, 'Cash desks')));
    const kept = words('notDeleted', { name: 'Cash desks' });
    expect([deleted.text, !!cablesIn(deleted.scene, 'Cash desks')]).toEqual([kept, true]);
    expect((await press(edit(contested.scene, 'Cash desks', address(153)))).text).toBe('');

    // It moves to another VLAN, and is then deleted.
    const beforeMove = await load();
    await apply(edit(await load(), 'Cash desks', { ...address(157), vlan: '57' }));
    const moved = await press(edit(beforeMove, 'Cash desks', { ...address(158), vlan: '58' }));
    expect([moved.text, cablesIn(moved.scene, 'Cash desks').vlan]).toEqual([changed, '57']);
    const beforeEnd = await load();
    await apply(removeItem(beforeEnd, cablesIn(beforeEnd, 'Cash desks')));
    const ended = await press(edit(moved.scene, 'Cash desks', { canGotoExtNet: false }));
    expect(ended.text).toBe(words('wifiGone', { ssid: 'Cash desks' }));
    expect(cablesIn(ended.scene, 'Cash desks')).toBeUndefined();
    expect((await press(ended.scene)).text).toBe('');
    expect(await names()).not.toContain('Cash desks');
  });

  test('a port that he has taken is taken in the plan, too', async () => {
    const { load, apply, press } = await open();
    const scene = withCables(await load(), 'Printers', '52', 8);
    await apply(withCables(await load(), 'Tills', '51', 8));
    const taken = await press(scene);
    expect(taken.text).toBe(words('portTaken', { port: 9, vlan: 51 }));
    expect(markOf(taken.scene, 8)).toBe(portMarkOf(cablesIn(taken.scene, 'Tills')));
    const printers = cablesIn(taken.scene, 'Printers');
    expect(portProblemOf(taken.scene)).toContain('Printers');
    const loqDevList = taken.scene.loqDevList.map((device) =>
      withPorts(device, (port) => (port.port === 9 ? { ...port, portSelectStatus: portMarkOf(printers) } : port)),
    );
    expect((await press(putWiredNetwork(taken.scene, printers, { ...taken.scene, loqDevList }))).text).toBe('');
    const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
    expect([8, 9].map((position) => access?.ports[position]?.vlan)).toEqual([51, 52]);
  });

  test('new wired networks of both with the same VLAN and port', async () => {
    const { load, apply, press } = await open();
    const scene = withCables(await load(), 'Printers', '52', 6);
    const { keyId } = cablesIn(scene, 'Printers');
    const loqDevList = scene.loqDevList.map((device) =>
      withPorts(device, (port) => (port.port === 7 ? { ...port, portSelectStatus: portMarkOf({ keyId }) } : port)),
    );
    const plan = putWiredNetwork(scene, cablesIn(scene, 'Printers'), { ...scene, loqDevList });
    await apply(withCables(await load(), 'Tills', '52', 6));
    const taken = await press(plan);
    expect(taken.text).toContain(words('portTaken', { port: 7, vlan: 52 }));
    expect(taken.text).toContain('Tills');
    expect([6, 7].map((position) => markOf(taken.scene, position))).toEqual([
      portMarkOf(cablesIn(taken.scene, 'Tills')),
      portMarkOf(cablesIn(taken.scene, 'Printers')),
    ]);
    // The user's own plan, whose answer is lost, takes neither the VLAN nor the port.
    const attempts: SceneAttempt[] = [];
    const ipRange = { ...cablesIn(taken.scene, 'Printers').ipRange, ipaddr: '192.168.53.1' };
    const settledPlan = edit(taken.scene, 'Printers', { vlan: '53', ipRange });
    await loseAnswer(() => apply(settledPlan, attempts));
    expect((await press(settledPlan, attempts)).text).toBe('');
  });

  test('a port that he has just added to a wired network moves along with it, and keeps the network from being deleted', async () => {
    const { load, apply, press } = await open();
    await apply(withCables(await load(), 'Tills', '51', 6));
    const scene = await load();
    const late = await load();
    const { keyId } = cablesIn(late, 'Tills');
    const loqDevList = late.loqDevList.map((device) =>
      withPorts(device, (port) => (port.port === 7 ? { ...port, portSelectStatus: portMarkOf({ keyId }) } : port)),
    );
    await apply(putWiredNetwork(late, cablesIn(late, 'Tills'), { ...late, loqDevList }));
    const deleted = await press(removeItem(scene, cablesIn(scene, 'Tills')));
    expect(deleted.text).toBe(words('notDeleted', { name: 'Tills' }));
    expect(markOf(deleted.scene, 7)).toBe(portMarkOf(cablesIn(deleted.scene, 'Tills')));
    const moved = await press(edit(scene, 'Tills', { vlan: '58' }));
    expect(moved.text).toBe(words('changedMeanwhile', { name: 'Tills' }));
    expect((await press(edit(moved.scene, 'Tills', { vlan: '58' }))).text).toBe('');
    const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
    expect([6, 7].map((position) => access?.ports[position]?.vlan)).toEqual([58, 58]);
  });

  test('two Wi-Fis never get the same name, and a changed one isn’t deleted unseen', async () => {
    const { load, press } = await open();
    // The tests before may have used the colleague's number.
    const ssidList = office().ssidList.filter(({ wlanId }: Ssid) => wlanId !== '6');
    office().ssidList = ssidList;
    const scene = await load();
    const guests = guestsIn(scene);
    office().ssidList = [...ssidList, { ...ssidList[0], wlanId: '6', ssidName: 'Terrace' }];
    const renamed = await press(putWifi(scene, { ...guests, wireCfg: { ...guests.wireCfg, ssidName: 'Terrace' } }));
    expect(problemOf(renamed.scene)).toContain(I18n.t('sceneConfig.sameSsidName'));

    office().ssidList = ssidList.map((ssid: Ssid) => (ssid.wlanId === '8' ? { ...ssid, password: 'Theirs-28' } : ssid));
    const deleted = await press(removeItem(scene, guests));
    expect(deleted.text).toBe(words('notDeleted', { name: guests.wireCfg.ssidName }));
    expect(guestsIn(deleted.scene).wireCfg.ssidPassword).toBe('Theirs-28');
    const switchedOff = await press(putWifi(scene, { ...guests, isOpen: false }));
    expect([switchedOff.text, guestsIn(switchedOff.scene).isOpen]).toEqual([deleted.text, true]);
    expect((await press(removeItem(deleted.scene, guests))).text).toBe('');
    expect(office().ssidList.map(({ wlanId }: Ssid) => wlanId)).not.toContain('8');
    office().ssidList = ssidList;
  });

  test('new Wi-Fis of both never share a VLAN or a name', async () => {
    const { load, apply, press, scene, item, restore } = await openForWifi();
    const named = (ssidName: string, vlan = item.vlan) => ({ ...item, vlan, wireCfg: { ...item.wireCfg, ssidName } });
    await apply(putWifi(await load(), named('Theirs')));
    const theirs = wifiIn(await load(), 'Theirs');

    const taken = await press(putWifi(scene, named('Mine')));
    expect(taken.text).toContain('Theirs');
    const sameName = await press(putWifi(scene, named('Theirs')));
    expect(sameName.text).not.toBe('');
    const namesakes = sameName.scene.wirelessList.filter(({ wireCfg }) => wireCfg.ssidName === 'Theirs');
    expect(namesakes.map(({ keyId }) => keyId === item.keyId)).toEqual([true, false]);
    expect(problemOf(sameName.scene)).toContain('Theirs');
    const mine = { ...wifiIn(taken.scene, 'Mine'), vlan: '79' };
    const apart = putWifi(taken.scene, { ...mine, ipRange: { ...mine.ipRange, ipaddr: '192.168.79.1' } });
    expect(problemOf(apart)).toBeUndefined();
    expect((await press(apart)).text).toBe('');
    const { vlan, ipRange } = wifiIn(await load(), 'Theirs');
    expect({ vlan, ipRange }).toEqual({ vlan: theirs.vlan, ipRange: theirs.ipRange });
    restore();
  });

  test('a new Wi-Fi gets other addresses if he has used the proposed ones, too', async () => {
    const { load, apply, press, scene, item, restore } = await openForWifi();
    await apply(putWifi(await load(), { ...item, wireCfg: { ...item.wireCfg, ssidName: 'Theirs' } }));
    const taken = await press(putWifi(scene, { ...item, vlan: '77' }));
    expect(taken.text).toContain('Theirs');
    const other = { ...item, vlan: '77', ipRange: { ...item.ipRange, ipaddr: '192.168.77.1' } };
    expect((await press(putWifi(taken.scene, other))).text).toBe('');
    restore();
  });

  test('both switch on the same wired network of the scene', async () => {
    const { load, press, apply } = await open();
    const switchOn = (scene: SceneState, position: number) => {
      const preset = scene.lineNetList.find(({ isOpen }) => !isOpen) as SceneBusinessItem;
      const loqDevList = scene.loqDevList.map((device) =>
        withPorts(device, (port) =>
          port.port === position ? { ...port, portSelectStatus: portMarkOf(preset) } : port,
        ),
      );
      return putWiredNetwork(scene, { ...preset, isOpen: true, devSelected: loqDevList }, { ...scene, loqDevList });
    };
    const plan = switchOn(await load(), 8);
    await apply(switchOn(await load(), 9));
    const [{ workName: name, vlan }] = plan.lineNetList.filter(({ isOpen }) => isOpen) as [SceneBusinessItem];
    const both = await press(plan);
    expect(both.text).toBe(words('changedMeanwhile', { name }));
    expect((await press(both.scene)).text).toBe('');
    const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
    expect([8, 9].map((position) => access?.ports[position]?.vlan)).toEqual([1, Number(vlan)]);
  });

  test('a wired network that comes back into the plan has its ports', async () => {
    const { load, apply, press } = await open();
    await apply(withCables(await load(), 'Tills', '51', 6));
    const scene = await load();
    await apply(edit(await load(), 'Tills', { workName: 'Cash desks' }));
    const tills = cablesIn(scene, 'Tills');
    for (const plan of [removeItem(scene, tills), putWiredNetwork(scene, { ...tills, isOpen: false }, scene)]) {
      const returned = await press(plan);
      expect(returned.text).toBe(words('notDeleted', { name: 'Cash desks' }));
      expect(markOf(returned.scene, 6)).toBe(portMarkOf(cablesIn(returned.scene, 'Cash desks')));
      expect((await press(returned.scene)).text).toBe('');
      const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
      expect(access?.ports[6]?.vlan).toBe(51);
    }
  });

  test('a wired network that moves leaves the port that he has given to another one', async () => {
    const { load, apply, press } = await open();
    await apply(withCables(withCables(await load(), 'Tills', '51', 6), 'Doors', '53', 7));
    const scene = await load();
    const late = await load();
    const doors = cablesIn(late, 'Doors');
    const loqDevList = late.loqDevList.map((device) =>
      withPorts(device, (port) => (port.port === 6 ? { ...port, portSelectStatus: portMarkOf(doors) } : port)),
    );
    await apply(putWiredNetwork(late, doors, { ...late, loqDevList }));
    expect((await press(edit(scene, 'Tills', { vlan: '58' }))).text).toBe(words('changedMeanwhile', { name: 'Tills' }));
    const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
    expect(access?.ports[6]?.vlan).toBe(53);
  });

  test('both switch television on at the same port, or he has taken the port for something else', async () => {
    const { load, apply, press } = await open();
    const withTelevision = (scene: SceneState) => {
      const television = scene.applicationList.find((item): item is IptvItem => item.key === 'iptv') as IptvItem;
      const loqDevList = scene.loqDevList.map((device) =>
        withPorts(device, (port) => (port.port === 8 ? { ...port, portSelectStatus: portMarkOf(television) } : port)),
      );
      return putTelevision(scene, { ...television, isOpen: true, devSelected: loqDevList }, loqDevList);
    };
    const scene = await load();
    await apply(withCables(await load(), 'Doors', '53', 8));
    const taken = await press(withTelevision(scene));
    expect(taken.text).toBe(words('portTaken', { port: 9, vlan: 53 }));
    expect(portProblemOf(taken.scene)).toContain(I18n.t('pageSceneLineNetItem.atLeastOnePort'));

    const late = await load();
    await apply(removeItem(late, cablesIn(late, 'Doors')));
    const [ownScene, colleaguesScene] = [await load(), await load()];
    await apply(withTelevision(colleaguesScene));
    expect((await press(withTelevision(ownScene))).text).toBe('');
    const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
    expect(access?.ports[8]?.vlan).toBe(244);

    // Both move it.
    const move = (scene: SceneState, vlan: string) => {
      const applicationList = scene.applicationList.map((item) => (item.key === 'iptv' ? { ...item, vlan } : item));
      return { ...scene, applicationList };
    };
    const beforeMove = await load();
    await apply(move(await load(), '61'));
    const moved = await press(move(beforeMove, '60'));
    expect(moved.text).toBe(words('changedMeanwhile', { name: 'IPTV' }));
    expect((await press(moved.scene)).text).toBe('');
    const listVlans = async () => {
      const { networkVlanDhcpList } = await load();
      return networkVlanDhcpList.flatMap(({ vlanId, desc }) => (desc === 'IPTV' ? vlanId : []));
    };
    expect(await listVlans()).toEqual([61]);

    // Only he moves it, and the user has to look at something else first.
    const unmoved = withCables(await load(), 'Lifts', '57', 10);
    await apply(withCables(move(await load(), '62'), 'Bells', '57', 11));
    const settled = await press(unmoved);
    expect(settled.text).not.toBe('');
    const ipRange = { ...cablesIn(settled.scene, 'Lifts').ipRange, ipaddr: '192.168.63.1' };
    expect((await press(edit(settled.scene, 'Lifts', { vlan: '63', ipRange }))).text).toBe('');
    expect(await listVlans()).toEqual([62]);
  });

  /** Applies a plan whose answer is lost. The phone can't find out then whether it has arrived. */
  const loseAnswer = async (applyPlan: () => Promise<unknown>) => {
    let isLost = false;
    line.fault = ({ method, route }) => {
      if (isLost) return 'cut';
      isLost = method !== 'GET' && /sceneconf\/quick/.test(route);
      return isLost ? 'lost' : undefined;
    };
    await expect(applyPlan()).rejects.toThrow();
    line.mend();
    await openOffice();
  };

  test('after two lost answers, the user’s new Wi-Fi isn’t taken for a colleague’s', async () => {
    const { apply, press, scene, item, restore } = await openForWifi();
    const attempts: SceneAttempt[] = [];
    const plan = putWifi(scene, item);
    await loseAnswer(() => apply(plan, attempts));
    await loseAnswer(() => apply(plan, attempts));
    const renamed = putWifi(plan, { ...item, wireCfg: { ...item.wireCfg, ssidName: 'Roof' } });
    expect((await press(renamed, attempts)).text).toBe('');
    const names = office().ssidList.map(({ ssidName }: Ssid) => ssidName);
    expect([names.includes('Roof'), names.includes(item.wireCfg.ssidName)]).toEqual([true, false]);
    // The next one is offered the same VLAN.
    const replaced = removeItem(renamed, item);
    const bar = newWireless(replaced);
    await loseAnswer(() => apply(putWifi(replaced, { ...bar, vlan: item.vlan }), attempts));
    expect((await press(replaced, attempts)).text).toBe('');
    expect(office().ssidList).toHaveLength(2);
    restore();
  });

  test('a speed limit that he has set after a lost answer stays', async () => {
    const { load, apply, press } = await open();
    const limited = (scene: SceneState, name: string, downRate: string) => {
      const flowCfg = { ...cablesIn(scene, name).flowCfg, enable: true, isLimit: true, downRate, upRate: downRate };
      return withNeededFlowControl(edit(scene, name, { flowCfg }));
    };
    await apply(withCables(withCables(await load(), 'Tills', '51', 6), 'Desks', '52', 7));
    const attempts: SceneAttempt[] = [];
    const plan = limited(await load(), 'Tills', '10');
    await loseAnswer(() => apply(plan, attempts));
    await apply(limited(await load(), 'Desks', '20'));
    expect((await press(plan, attempts)).text).toBe('');
    const scene = await load();
    expect(['Tills', 'Desks'].map((name) => cablesIn(scene, name).flowCfg)).toMatchObject([
      { isLimit: true, downRate: '10' },
      { isLimit: true, downRate: '20' },
    ]);
  });

  test('a Wi-Fi whose password can’t be read isn’t opened', async () => {
    const { load, apply } = await open();
    const scene = await load();
    const guests = guestsIn(scene);
    const data = await atCloud(networkOf(sim, 'maplestreet001'), getSceneConfig2);
    const list = (data.list as SceneDeviceConfig[]).map((row) => ({
      ...row,
      nimboApSsidReqs: row.nimboApSsidReqs?.map((ssid) => ({ ...ssid, password: '', isOpen: false })),
    }));
    line.fault = ({ route }) => (/conf_detail/.test(route) ? { ...data, code: 0, list } : undefined);
    const { ssidList } = office();
    const plan = putWifi(scene, { ...guests, wireCfg: { ...guests.wireCfg, ssidName: 'Lobby' } });
    const [{ ssidName: name }] = ssidList;
    await expect(apply(plan)).rejects.toThrow(I18n.t('pageSceneConfig.passwordUnread', { name }));
    expect(office().ssidList).toBe(ssidList);
  });

  test('he switches off a protection that this user has just switched on at once', async () => {
    const { load, apply } = await open();
    const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch');
    if (!access) throw new Error('The switch is missing.');
    const { serialNumber } = access;
    const scene = putSnooping(await load(), [{ serialNumber, isEnableDhcp: true }]);
    const { snooping } = switchSettingsOf(access);
    snooping.enable = false;
    await apply(withPassword(scene, 'Mine-2029'));
    expect(snooping.enable).toBe(false);
  });

  test('a plan that has arrived isn’t sent again if a later step fails', async () => {
    const { load, apply } = await open();
    const { documents } = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001') ?? {};
    const scene = await load();
    const { ipRange, vlan } = guestsIn(scene);
    Object.assign(documents ?? {}, {
      policyRoutes: [{ wanAlias: 'WAN1', wanIp: '10.1.1.2', lanIp: ipRange.ipaddr, lanMask: '255.255.255.0' }],
    });
    const plan = putWifi(scene, { ...guestsIn(scene), vlan, ipRange: { ...ipRange, ipaddr: '192.168.173.1' } });
    const attempts: SceneAttempt[] = [];
    line.fault = ({ method, route }) =>
      method !== 'GET' && /routemap/.test(route) ? { code: 9, msg: 'busy' } : undefined;
    await expect(apply(plan, attempts)).rejects.toThrow();
    line.mend();
    await apply(plan, attempts);
    expect(line.requests.filter(({ method, route }) => method !== 'GET' && /sceneconf\/quick/.test(route))).toEqual([]);
    expect(documents?.policyRoutes).toMatchObject([{ lanIp: '192.168.173.1' }]);
  });
});
