import { CompareTwoObj } from '#/core/helpers/data';
import { cacuIpNum, isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { allOf, applicationOf, cablesBeside, type SceneView } from '#/model/scene/config/buildScenePush';
import { cacuVlanList, checkItemParams, keepsAddresses } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import { clearLoqPortSelectStatus, clearVuPortSelectStatus } from '#/model/scene/config/portMarks';
import type {
  FlowCfg,
  FlowItem,
  IptvItem,
  SceneApplicationItem,
  SceneBusinessItem,
  SelectedDevice,
  SsidSchedule,
} from '#/model/scene/config/SceneWorkConfig';
import { wifiVlanName } from '#/model/scene/config/sceneDefaults';
import { checkUnusedVlan } from '#/model/scene/smart/checks';
import type { PortMarks, SwitchRecord } from '../editors/ports/portChoice';
import type { SceneState } from './sceneState';

// Put the results of the editors into the scene. Each function returns a new state, and leaves the old one as it was.

type Item = SceneBusinessItem | SceneApplicationItem;

export const inUse = <T extends Pick<Item, 'enable' | 'isOpen'>>(items: T[]): T[] =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

/** Replaces an item's devices by the full records of the switches, so that its editor can show their ports. */
const withSwitches = (devices: SelectedDevice[], switches: SwitchRecord[]): SelectedDevice[] =>
  devices.map((device) => {
    const foundDevice = switches.find(({ serialNumber }) => serialNumber === device.serialNumber);
    return foundDevice ? { ...device, ...foundDevice } : device;
  });

/** Replaces the item in the list, or puts a new one first. */
const withItem = (list: SceneBusinessItem[], item: SceneBusinessItem): SceneBusinessItem[] =>
  list.some(({ keyId }) => keyId === item.keyId)
    ? list.map((business) => (business.keyId === item.keyId ? { ...business, ...item } : business))
    : [item, ...list];

const changeApplication = <K extends SceneApplicationItem['key']>(
  scene: SceneState,
  key: K,
  change: (item: Extract<SceneApplicationItem, { key: K }>) => Partial<Extract<SceneApplicationItem, { key: K }>>,
): SceneState => ({
  ...scene,
  applicationList: scene.applicationList.map((item) =>
    item.key === key ? { ...item, ...change(item as Extract<SceneApplicationItem, { key: K }>) } : item,
  ),
});

const defaultNetworkOf = ({ networkVlanDhcpList }: SceneState) =>
  networkVlanDhcpList.find(({ vlanId }) => isDefaultVlan(vlanId));

/** Puts a Wi-Fi into the scene. In the default VLAN, Wi-Fis have its addresses, whatever the form says. */
export const takeWireless = (scene: SceneState, item: SceneBusinessItem): SceneState => {
  const { gwSviIpAddr: ipaddr, gwSviMask: netMask } = defaultNetworkOf(scene) ?? {};
  const settle = (business: SceneBusinessItem): SceneBusinessItem =>
    business.vlan === '1' && ipaddr && netMask
      ? { ...business, ipRange: { ...business.ipRange, ipaddr, netMask, ipNum: `${cacuIpNum(netMask)}` } }
      : business;
  const named = { ...item, workName: wifiVlanName(item.workName) };
  return { ...scene, wirelessList: withItem(scene.wirelessList, named).map(settle) };
};

/** `ports`: all ports as the editor has left them. */
export const takeWired = (scene: SceneState, item: SceneBusinessItem, ports: PortMarks): SceneState => {
  const refreshed = <T extends { devSelected: SelectedDevice[] }>(otherItem: T): T => ({
    ...otherItem,
    devSelected: withSwitches(otherItem.devSelected, ports.loqDevList),
  });
  const next = { ...scene, ...ports, lineNetList: withItem(scene.lineNetList, item).map(refreshed) };
  return changeApplication(next, 'iptv', refreshed);
};

export const removeItem = (scene: SceneState, { keyId, workType }: SceneBusinessItem): SceneState => {
  const others = (list: SceneBusinessItem[]) => list.filter((business) => business.keyId !== keyId);
  if (workType === 'wireless') return { ...scene, wirelessList: others(scene.wirelessList) };
  const removed = scene.lineNetList.find((business) => business.keyId === keyId);
  const serials = removed?.devSelected.map(({ serialNumber }) => serialNumber) ?? [];
  return {
    ...scene,
    lineNetList: others(scene.lineNetList),
    loqDevList: clearLoqPortSelectStatus(scene.loqDevList, serials, keyId),
    vuPortSelected: clearVuPortSelectStatus(scene.vuPortSelected, keyId),
  };
};

/** Returns an item for its editor. */
export const opened = <T extends { devSelected: SelectedDevice[] }>(scene: SceneState, item: T): T => ({
  ...item,
  devSelected: withSwitches(item.devSelected, scene.loqDevList),
});

const asShown = ({ serialNumber, productClass, productType, softwareVersion }: SwitchRecord) => ({
  serialNumber,
  productClass,
  productType,
  softwareVersion,
});

const rowOf = <K extends SceneApplicationItem['key']>({ applicationList }: SceneState, key: K) =>
  applicationList.find((item): item is Extract<SceneApplicationItem, { key: K }> => item.key === key);

/** Returns the reported switches that have changed. Their pages report at each drawing, even without a change. */
const changedSwitches = <T extends { serialNumber: string }>(knownItems: T[], reported: T[], field: keyof T): T[] =>
  reported.filter((item) => {
    const before = knownItems.find(({ serialNumber }) => serialNumber === item.serialNumber);
    return !!before?.[field] !== !!item[field];
  });

/** Puts the changed switches into the list. The others stay as they are. */
const withChangedSwitches = <T extends { serialNumber: string }>(knownItems: T[], news: T[]): T[] => [
  ...knownItems.filter(({ serialNumber }) => news.every((item) => item.serialNumber !== serialNumber)),
  ...news,
];

export const takeLoops = (scene: SceneState, switches: (SwitchRecord & { enable: boolean })[]): SceneState => {
  const known = rowOf(scene, 'LoopSwitch')?.onlineLoqList ?? [];
  const reported = switches.map((device) => ({ ...asShown(device), isOpenLoop: device.enable, isChosen: true }));
  const news = changedSwitches(known, reported, 'isOpenLoop');
  if (!news.length) return scene;
  const onlineLoqList = withChangedSwitches(known, news);
  const isOpen = onlineLoqList.some(({ isOpenLoop }) => isOpenLoop);
  return changeApplication(scene, 'LoopSwitch', () => ({ onlineLoqList, isOpen }));
};

export const takeSnooping = (scene: SceneState, switches: (SwitchRecord & { isEnableDhcp: boolean })[]): SceneState => {
  const known = rowOf(scene, 'DhcpSnooping')?.enabledSwList ?? [];
  const reported = switches.map((device) => ({ ...asShown(device), isEnableDhcp: device.isEnableDhcp }));
  const news = changedSwitches(known, reported, 'isEnableDhcp');
  if (!news.length) return scene;
  const enabledSwList = withChangedSwitches(known, news);
  const isOpen = enabledSwList.some(({ isEnableDhcp }) => isEnableDhcp);
  return changeApplication(scene, 'DhcpSnooping', () => ({ enabledSwList, isOpen }));
};

/** Adds the businesses that flow control can limit. */
export const withPolicies = ({ wirelessList, lineNetList }: SceneState, item: FlowItem): FlowItem => {
  const list = inUse([...wirelessList, ...lineNetList]).map(({ key, keyId, workName, workType, flowCfg, ipRange }) => ({
    key,
    keyId,
    workName,
    workType,
    flowCfg,
    ipRange,
  }));
  return { ...item, flowCfg: { ...item.flowCfg, flowUdp: { ...item.flowCfg.flowUdp, list } } };
};

/** Puts flow control into the scene. If it is off, no business has a limit. */
export const takeFlow = (scene: SceneState, row: FlowItem): SceneState => {
  const limits = new Map<string, FlowCfg>(row.flowCfg.flowUdp?.list?.map(({ key, flowCfg }) => [key, flowCfg]));
  const limited = (item: SceneBusinessItem): SceneBusinessItem => {
    const limit = limits.get(item.key);
    if (!limit) return item;
    return { ...item, flowCfg: { ...item.flowCfg, ...limit, isLimit: row.isOpen && limit.isLimit } };
  };
  const nextScene = changeApplication(scene, 'flowCtrl', () => row);
  return { ...nextScene, wirelessList: scene.wirelessList.map(limited), lineNetList: scene.lineNetList.map(limited) };
};

/** `times`: the hours of each Wi-Fi that has some. */
export const takeTimes = (
  scene: SceneState,
  isOpen: boolean,
  times: { wlanId?: number; tmngt: SsidSchedule }[],
): SceneState => ({
  ...changeApplication(scene, 'SsidTimeMng', () => ({ isOpen })),
  wirelessList: scene.wirelessList.map((item) => {
    if (!item.enable || !item.isOpen) return item;
    return { ...item, tmngt: times.find(({ wlanId }) => Number(wlanId) === Number(item.wireCfg.wlanId))?.tmngt };
  }),
});

type ReturnedIptv = IptvItem & { hasVu?: boolean; vuPortSelected?: number[] };

/** `hasVu`: television uses the gateway's own ports. */
export const takeIptv = (
  scene: SceneState,
  { hasVu, vuPortSelected = scene.vuPortSelected, ...row }: ReturnedIptv,
  loqDevList: SwitchRecord[],
): SceneState => {
  const nextScene = changeApplication({ ...scene, vuPortSelected, loqDevList }, 'iptv', () => row);
  if (hasVu) return nextScene;
  return {
    ...nextScene,
    lineNetList: scene.lineNetList.map((item) => ({
      ...item,
      devSelected: withSwitches(item.devSelected, loqDevList),
    })),
  };
};

const isLimited = ({ wirelessList, lineNetList }: SceneState) =>
  inUse([...wirelessList, ...lineNetList]).some(({ flowCfg }) => flowCfg.isLimit);

/** Switches flow control on if a business has a limit. */
export const openFlowControl = (scene: SceneState): SceneState => {
  const isDue = isLimited(scene) && applicationOf(scene, 'flowCtrl')?.isOpen === false;
  return isDue ? changeApplication(scene, 'flowCtrl', () => ({ isOpen: true })) : scene;
};

/** Tells whether a limit switches flow control on. The user may never have seen its speeds for the whole line. */
export const needsLineSpeed = (scene: SceneState): boolean =>
  isLimited(scene) && !applicationOf(scene.before, 'flowCtrl')?.isOpen;

const MAX_VLANS = { ovra: 7, knet: 4000 };

/** Counts the VLANs besides the default one. Businesses may share them. */
const countVlans = ({ wirelessList, lineNetList, applicationList }: SceneView) =>
  new Set(cacuVlanList(wirelessList, lineNetList, applicationList)).size;

/** Tells whether the network can have another Wi-Fi or wired network. */
export const hasRoom = (
  scene: SceneState,
  type: NetworkType = 'ovra',
  workType: SceneBusinessItem['workType'],
): boolean => {
  const mayAdd = workType === 'wireless' ? scene.canAddSsid : scene.canAddLineNet;
  const hasSsid = workType === 'lineNet' || inUse(scene.wirelessList).length < scene.mostSsids;
  return mayAdd && hasSsid && countVlans(scene) < MAX_VLANS[type];
};

/** Returns the business as the network has it, or undefined if it is new or was off. */
export const presentOf = ({ before }: SceneState, { keyId }: SceneBusinessItem) =>
  inUse([...before.wirelessList, ...before.lineNetList]).find((business) => business.keyId === keyId);

/** Tells whether a business is unchanged. Conflicts that it already had don't stop the user. */
const isAsBefore = (scene: SceneState, item: SceneBusinessItem) => {
  const currentBusiness = presentOf(scene, item);
  return !!currentBusiness && CompareTwoObj(currentBusiness, item);
};

/** Tells whether devices get other addresses than before. */
export const givesAddresses = (scene: SceneState): boolean => {
  // In the default VLAN, the addresses of the form don't count.
  const placeOf = ({ keyId, vlan, ipRange }: SceneBusinessItem) =>
    JSON.stringify([keyId, `${vlan}`, `${vlan}` !== '1' && [ipRange.ipaddr, ipRange.netMask, ipRange.ipNum]]);
  const placesIn = ({ wirelessList, lineNetList }: SceneView) => inUse([...wirelessList, ...lineNetList]).map(placeOf);
  const before = placesIn(scene.before);
  return placesIn(scene).some((place) => !before.includes(place));
};

/** Returns two businesses that the user has put into the same VLAN. */
const businessesJoined = (scene: SceneState) => {
  const former = new Map(allOf(scene.before).map(({ keyId, vlan }) => [keyId, vlan]));
  const allBusinesses = allOf(scene).filter(({ vlan }) => vlan !== '1');
  return allBusinesses
    .flatMap((business, i) =>
      allBusinesses.slice(i + 1).map((otherBusiness) => ({ one: business, other: otherBusiness })),
    )
    .find(({ one, other }) => one.vlan === other.vlan && [one, other].some((it) => former.get(it.keyId) !== it.vlan));
};

const itemProblem = (scene: SceneState): string | undefined => {
  const items = inUse([...scene.wirelessList, ...scene.lineNetList]);
  const { gwSviIpAddr = '', gwSviMask = '', dhcpPoolEnable } = defaultNetworkOf(scene) ?? {};
  // Businesses that are off are not sent, so their proposed addresses may be in use.
  const changed = items.filter((item) => !isAsBefore(scene, item));
  const cables = cablesBeside(scene.before, scene.networkVlanDhcpList).map((business) => ({
    ...business,
    workName: `VLAN ${business.vlan}`,
  }));
  const shown = [...allOf(scene.before), ...cables].map(({ vlan }) => vlan);
  const unshown = scene.networkVlanDhcpList.filter(
    ({ vlanId }) => !isDefaultVlan(vlanId) && !shown.includes(`${vlanId}`),
  );
  for (const item of changed) {
    const { vlan, workName, ipRange } = item;
    const oldBusiness = presentOf(scene, item);
    const hasOld = vlan === '1' || keepsAddresses(item, oldBusiness);
    const taken = checkUnusedVlan(item, hasOld ? [] : unshown);
    if (taken.code) return labelled(workName, taken.msg);
    const isClashing = isRepeatIPAddress(ipRange.ipaddr, ipRange.netMask, gwSviIpAddr, gwSviMask);
    if (dhcpPoolEnable && !hasOld && isClashing) {
      return I18n.t('pageSceneConfig.hasRepeatWithDefault', { workName });
    }
    const otherBusinesses = [...items.filter((business) => business !== item), ...cables];
    const options = { canSameVlan: true, canSetVlan1: true, wanVlanList: scene.wanVlanList, oldBusiness };
    const { success, msg } = checkItemParams(item, otherBusinesses, options);
    if (!success) return labelled(workName, msg);
  }
  return undefined;
};

/** Returns why the scene can't be applied, or undefined. */
export const problemOf = (scene: SceneState, type: NetworkType = 'ovra'): string | undefined => {
  const most = Math.max(MAX_VLANS[type], countVlans(scene.before));
  if (countVlans(scene) > most) return I18n.t('pageSceneConfig.vlanOutOfRange');
  const [ssids, former] = [scene, scene.before].map(({ wirelessList }) => inUse(wirelessList).length) as [
    number,
    number,
  ];
  if (ssids > Math.max(scene.mostSsids, former)) return I18n.t('wifi.maxNumber', { number: scene.mostSsids });
  const { one, other } = businessesJoined(scene) ?? {};
  if (one && other) {
    const names = { name: one.workName, other: other.workName, vlan: one.vlan };
    return I18n.t('pageSceneConfig.vlanIdCannotRepeated', names);
  }
  // Without any Wi-Fi in the scene, the devices would keep theirs.
  if (inUse(scene.before.wirelessList).length && !inUse(scene.wirelessList).length) {
    return I18n.t('netInfo.deleteAllNetTip');
  }
  return itemProblem(scene);
};
