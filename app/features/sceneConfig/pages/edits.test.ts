import * as navigation from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { portMarkOf, portsOf } from '#/model/scene/config/SceneSwitch';
import type { FlowItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem } from '#/model/scene/config/sceneDefaults';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import {
  putFlowControl,
  putLoopGuards,
  putSnooping,
  putWifi,
  putWifiTimes,
  putWiredNetwork,
  removeItem,
  withNeededFlowControl,
  withPolicies,
} from './edits';
import { loadScene } from './loadScene';
import { deleteHandlerFor, openItem, type SceneContext } from './openItem';
import { changesAddresses, hasRoom, problemOf } from './planChecks';
import type { SceneState } from './sceneState';

const sim = useSimulator({ speed: 20 });
const OFFICE = 'maplestreet001';
let scene: SceneState;

const load = async (hasScene: boolean) => {
  const network = networkOf(sim, OFFICE);
  await perpareCommonData(network, true, false);
  const source = { network, sceneSelected: 'office', masterType: 'ovra' as const, isFirstEnter: !hasScene, hasScene };
  return loadScene(source, () => {});
};

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  scene = await load(true);
}, 60000);

const business = (
  kind: SceneBusinessItem,
  vlan: string,
  change: Partial<SceneBusinessItem> = {},
): SceneBusinessItem => ({
  ...structuredClone(kind),
  keyId: Number(vlan),
  key: `own${vlan}`,
  workName: `Own ${vlan}`,
  vlan,
  isOpen: true,
  ipRange: { ipaddr: `192.168.${vlan}.1`, ipNum: '50', netMask: '255.255.255.0', vuMac: '' },
  ...change,
});

test('a scene begins with the present networks; a new scene proposes some, and keeps the password', async () => {
  expect(scene.wirelessList.filter(({ isOpen }) => isOpen).map(({ wireCfg }) => wireCfg.ssidName)).toEqual([
    'MapleStreet',
    'MapleStreet-Visitors',
  ]);
  expect(scene.loqDevList).toHaveLength(1);
  expect(scene.vuLinkTlDevPorts).toContain(1);
  const { wirelessList } = await load(false);
  expect(wirelessList[0]?.wireCfg).toEqual({ wlanId: 1, ssidName: 'Office_Wi-Fi', ssidPassword: 'Maple-2026' });
});

test('the last Wi-Fi besides the guests’ can’t be deleted', () => {
  for (const item of scene.wirelessList) deleteHandlerFor({ scene, change: () => {} }, item)({ goBack: () => {} });
  const questions = overlays.list().map(({ entry }) => 'message' in entry && entry.message);
  for (const { id } of overlays.list()) overlays.close(id);
  expect(questions).toEqual([
    I18n.t('netInfo.deleteAllNetTip'),
    expect.stringContaining(I18n.t('netInfo.deleteWifi', { name: 'MapleStreet-Visitors' })),
  ]);
});

test('a missing answer of the cloud is not taken for an empty scene', async () => {
  const network = { ...networkOf(sim, OFFICE), nimboGroupId: 1 };
  const source = { network, sceneSelected: 'office', masterType: 'ovra' as const, isFirstEnter: false, hasScene: true };
  await expect(loadScene(source, () => {})).rejects.toThrow();
});

test('a wired network takes its ports, and releases them when it is deleted', () => {
  const item = business(defaultLineNetItem, '40');
  const [device] = scene.loqDevList;
  if (!device) throw new Error('no switch');
  const ports = portsOf(device).map((port) => port.port);
  const loqDevList = [structuredClone(device)];
  for (const port of portsOf(loqDevList[0] ?? device).slice(0, 2)) port.portSelectStatus = portMarkOf(item);
  const marks = { loqDevList, vuPortSelected: [50, -1], lanPortIdList: scene.lanPortIdList };
  const chosen = { ...item, devSelected: [{ serialNumber: device.serialNumber }] };
  const takenScene = putWiredNetwork(scene, chosen, marks);
  expect(takenScene).toMatchObject({ lineNetList: [{ workName: item.workName }, ...scene.lineNetList], ...marks });
  expect(ports.length).toBeGreaterThan(2);

  const freed = removeItem(takenScene, item);
  expect(freed.lineNetList).toHaveLength(scene.lineNetList.length);
  expect(
    portsOf(freed.loqDevList[0] ?? device).some(({ portSelectStatus }) => portSelectStatus === portMarkOf(item)),
  ).toBe(false);
  expect(freed.vuPortSelected).toEqual([-1, -1]);
});

test('a Wi-Fi in the default VLAN ignores the addresses of the form', () => {
  const nextScene = putWifi(
    scene,
    business(defaultWireItem, '1', { ipRange: { ...defaultWireItem.ipRange, ipaddr: '10.1.1.1' } }),
  );
  expect(nextScene.wirelessList[0]?.ipRange).toMatchObject({ ipaddr: '192.168.10.1', netMask: '255.255.255.0' });
});

test('a Wi-Fi that leaves the default VLAN is offered free addresses', () => {
  const go = jest.spyOn(navigation, 'navigate').mockReturnValue();
  const [main] = scene.wirelessList as [SceneBusinessItem];
  openItem({ network: networkOf(sim, OFFICE), scene } as SceneContext, main);
  const [[, params]] = go.mock.calls as unknown as [[string, navigation.Routes['PageSceneWirelessItem']]];
  const { initState, before } = params;
  expect(before).toBe(main);
  expect(problemOf(putWifi(scene, { ...main, ...initState, vlan: '50' }))).toBeUndefined();
  go.mockRestore();
});

test('a Wi-Fi called IPTV is not mistaken for television', () => {
  const { wirelessList } = putWifi(scene, business(defaultWireItem, '41', { workName: 'IPTV' }));
  expect(wirelessList[0]?.workName).toBe('IPTV Wi-Fi');
});

test('a limit switches flow control on, and ends with it', () => {
  const limited = business(defaultWireItem, '41', { flowCfg: { ...defaultWireItem.flowCfg, isLimit: true } });
  const withLimit = withNeededFlowControl(putWifi(scene, limited));
  const row = withLimit.applicationList.find((item): item is FlowItem => item.key === 'flowCtrl');
  expect(row?.isOpen).toBe(true);
  const closed = putFlowControl(withLimit, { ...withPolicies(withLimit, row as FlowItem), isOpen: false });
  expect(closed.wirelessList.some(({ flowCfg }) => flowCfg.isLimit)).toBe(false);
});

test('Wi-Fi times go with the number of the Wi-Fi', () => {
  const tmngt = { tmngtName: 'Opening hours', tmmode: 'def', ssidTmngInfo: {} };
  const nextScene = putWifiTimes(scene, true, [{ wlanId: 1, tmngt }]);
  expect(nextScene.wirelessList.filter(({ isOpen }) => isOpen).map((item) => item.tmngt?.tmmode)).toEqual([
    'def',
    undefined,
  ]);
});

test('a switch that could not be read keeps its protections', () => {
  const both = ['G1', 'G2'].map((serialNumber) => ({ serialNumber, enable: true, isEnableDhcp: true }));
  const off = [{ serialNumber: 'G2', enable: false, isEnableDhcp: false }];
  const { applicationList } = putSnooping(putSnooping(putLoopGuards(putLoopGuards(scene, both), off), both), off);
  const guards = (field: string) =>
    expect.arrayContaining([
      expect.objectContaining({ serialNumber: 'G1', [field]: true }),
      expect.objectContaining({ serialNumber: 'G2', [field]: false }),
    ]);
  expect(applicationList).toContainEqual(
    expect.objectContaining({ key: 'LoopSwitch', isOpen: true, onlineLoqList: guards('isOpenLoop') }),
  );
  expect(applicationList).toContainEqual(
    expect.objectContaining({ key: 'DhcpSnooping', isOpen: true, enabledSwList: guards('isEnableDhcp') }),
  );
});

test('a scene with conflicts can’t be applied', () => {
  const many = Array.from({ length: 8 }, (_, i) => business(defaultLineNetItem, `${50 + i}`));
  const text = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);
  const emptyScene = { ...scene, applicationList: [], before: { ...scene.before, wirelessList: [] }, wirelessList: [] };
  expect(problemOf({ ...emptyScene, lineNetList: many.slice(0, 7) })).toBeUndefined();
  expect(hasRoom({ ...emptyScene, lineNetList: many.slice(0, 7) }, 'ovra', 'lineNet')).toBe(false);
  expect(problemOf({ ...emptyScene, lineNetList: many })).toBe(text('vlanOutOfRange'));
  expect(problemOf({ ...emptyScene, lineNetList: many }, 'knet')).toBeUndefined();
  const [firstBusiness] = many as [SceneBusinessItem];
  const twice = [firstBusiness, { ...firstBusiness, keyId: 99, workName: 'Other' }];
  const names = { name: 'Own 50', other: 'Other', vlan: '50' };
  expect(problemOf({ ...emptyScene, lineNetList: twice })).toBe(text('vlanIdCannotRepeated', names));
  const inside = { ...firstBusiness, ipRange: { ...firstBusiness.ipRange, ipaddr: '192.168.10.9' } };
  expect(problemOf({ ...emptyScene, lineNetList: [inside] })).toBe(
    text('hasRepeatWithDefault', { workName: 'Own 50' }),
  );
  expect(problemOf({ ...emptyScene, lineNetList: [{ ...inside, isOpen: false }] })).toBeUndefined();
  const ninth = Array.from({ length: 9 }, (_, i) => business(defaultWireItem, '1', { keyId: 70 + i }));
  expect(hasRoom({ ...emptyScene, wirelessList: ninth.slice(1) }, 'ovra', 'wireless')).toBe(false);
  expect(problemOf({ ...emptyScene, wirelessList: ninth })).toBe(I18n.t('wifi.maxNumber', { number: 8 }));
  const wifis = {
    ...scene.before,
    wirelessList: scene.wirelessList.map((wifi) => ({ ...wifi, isOpen: true })),
  };
  expect(problemOf({ ...emptyScene, before: wifis })).toBe(I18n.t('netInfo.deleteAllNetTip'));
});

test('conflicts that the network already had don’t stop a change', () => {
  const shared = ['50', '51'].map((vlan) => business(defaultLineNetItem, vlan, { vlan: '50' }));
  const many = Array.from({ length: 8 }, (_, i) => business(defaultLineNetItem, `${60 + i}`));
  const lineNetList = [...shared, ...many];
  const sceneWithConflicts = { ...scene, lineNetList, before: { ...scene.before, lineNetList } };
  const guests = scene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
  const wireCfg = { ...guests.wireCfg, ssidPassword: 'Welcome-2026' };
  expect(problemOf(putWifi(sceneWithConflicts, { ...guests, wireCfg }))).toBeUndefined();
  expect(problemOf(putWifi(sceneWithConflicts, { ...guests, vlan: '50' }))).toContain('Own 50');

  const [firstTwin, secondTwin] = ['50', '51'].map((vlan) => business(defaultLineNetItem, vlan)) as [
    SceneBusinessItem,
    SceneBusinessItem,
  ];
  const twins = [firstTwin, { ...secondTwin, ipRange: firstTwin.ipRange }];
  const withTwins = (change: Partial<SceneBusinessItem>) =>
    problemOf({
      ...scene,
      lineNetList: [{ ...firstTwin, ...change }, ...twins.slice(1)],
      before: { ...scene.before, lineNetList: twins },
    });
  expect(withTwins({ workName: 'Desks' })).toBeUndefined();
  expect(withTwins({ ipRange: { ...firstTwin.ipRange, ipNum: '60' } })).toContain('Own 51');
});

test('devices get other addresses only from a new network, or one that moves', () => {
  const guests = scene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
  const wireCfg = { ...guests.wireCfg, ssidPassword: 'Welcome-2026' };
  expect(changesAddresses(putWifi(scene, { ...guests, wireCfg }))).toBe(false);
  expect(changesAddresses(putWifi(scene, { ...guests, vlan: '31' }))).toBe(true);
  expect(changesAddresses({ ...scene, lineNetList: [business(defaultLineNetItem, '40')] })).toBe(true);
});

test('a Wi-Fi leaves its addresses to the cables in its VLAN', () => {
  const guests = scene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
  const withPorts = (list: number[]) => {
    const networkVlanDhcpList = scene.networkVlanDhcpList.map((row) =>
      `${row.vlanId}` === guests.vlan ? { ...row, swPortList: [{ sn: 'SW', list }] } : row,
    );
    return putWifi({ ...scene, networkVlanDhcpList }, { ...guests, vlan: '31' });
  };
  expect(problemOf(withPorts([]))).toBeUndefined();
  expect(problemOf(withPorts([3]))).toContain(`VLAN ${guests.vlan}`);
});
