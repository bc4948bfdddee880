import { CompareTwoObj } from '#/core/helpers/data';
import { cacuIpNum, isRepeatIPAddress } from '#/core/helpers/ipv4';
import { createRandomMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { cacuVlanList, checkItemParams, keepsAddresses } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import { hiddenWiredNetworksOf } from '#/model/scene/config/hiddenWiredNetworks';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import { clearLoqPortSelectStatus, clearVuPortSelectStatus } from '#/model/scene/config/portMarks';
import {
  allBusinessesOf,
  applicationOf,
  type Business,
  IPTV_MARK,
  type SceneView,
  wiredNetworksAndTelevisionOf,
} from '#/model/scene/config/SceneChange';
import { portMarkOf, portsOf } from '#/model/scene/config/SceneSwitch';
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
import { MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import type { PortMarks, SwitchRecord } from '../editors/ports/portChoice';
import type { SceneState } from './sceneState';

// Puts the results of the editors into the scene. Each function returns a new state, and leaves the old one as it was.

type Item = SceneBusinessItem | SceneApplicationItem;

export const inUse = <T extends Pick<Item, 'enable' | 'isOpen'>>(items: T[]): T[] =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

/** Returns an item with the current records of its switches, so that its editor can show their ports. */
export const withCurrentPorts = <T extends { devSelected: SelectedDevice[] }>(scene: SceneState, item: T): T => ({
  ...item,
  devSelected: item.devSelected.map((device) => ({
    ...device,
    ...scene.loqDevList.find(({ serialNumber }) => serialNumber === device.serialNumber),
  })),
});

/** Replaces the item in the list, or puts a new one first. */
const withItem = (list: SceneBusinessItem[], item: SceneBusinessItem): SceneBusinessItem[] =>
  list.some(({ keyId }) => keyId === item.keyId)
    ? list.map((business) => (business.keyId === item.keyId ? { ...business, ...item } : business))
    : [item, ...list];

/** Returns the business as the network has it, or undefined if it is new or was off. */
export const oldBusinessOf = ({ before }: SceneState, { keyId }: SceneBusinessItem) =>
  inUse([...before.wirelessList, ...before.lineNetList]).find((business) => business.keyId === keyId);

/**
 * Gives a Wi-Fi or wired network that is new, or moves to another VLAN, a MAC for the interface there. It stays the same
 * however often the plan is sent, and so shows whether the plan has arrived.
 */
const withMac = (scene: SceneState, item: SceneBusinessItem): SceneBusinessItem => {
  if (item.vlan === '1') return item;
  const { vlan, ipRange } = oldBusinessOf(scene, item) ?? {};
  const { vuMac } = item.ipRange;
  const newMac = vuMac && vuMac !== ipRange?.vuMac ? vuMac : createRandomMac();
  return { ...item, ipRange: { ...item.ipRange, vuMac: ipRange && vlan === item.vlan ? ipRange.vuMac : newMac } };
};

const changeApplication = <K extends SceneApplicationItem['key'], S extends Pick<SceneState, 'applicationList'>>(
  scene: S,
  key: K,
  change: (item: Extract<SceneApplicationItem, { key: K }>) => Partial<Extract<SceneApplicationItem, { key: K }>>,
): S => ({
  ...scene,
  applicationList: scene.applicationList.map((item) =>
    item.key === key ? { ...item, ...change(item as Extract<SceneApplicationItem, { key: K }>) } : item,
  ),
});

const defaultNetworkOf = ({ networkVlanDhcpList }: SceneState) =>
  networkVlanDhcpList.find(({ vlanId }) => isDefaultVlan(vlanId));

/** Puts a Wi-Fi into the scene. In the default VLAN, Wi-Fis have its addresses, whatever the form says. */
export const putWifi = (scene: SceneState, wifi: SceneBusinessItem): SceneState => {
  const { gwSviIpAddr: ipaddr, gwSviMask: netMask } = defaultNetworkOf(scene) ?? {};
  const withVlanAddresses = (business: SceneBusinessItem): SceneBusinessItem =>
    business.vlan === '1' && ipaddr && netMask
      ? { ...business, ipRange: { ...business.ipRange, ipaddr, netMask, ipNum: `${cacuIpNum(netMask)}` } }
      : business;
  const namedWifi: SceneBusinessItem = { ...withMac(scene, wifi), workName: wifiVlanName(wifi.workName) };
  return { ...scene, wirelessList: withItem(scene.wirelessList, namedWifi).map(withVlanAddresses) };
};

/** Gives wired networks and television the current records of their switches. */
const withFreshPorts = (scene: SceneState): SceneState => {
  const refresh = <T extends { devSelected: SelectedDevice[] }>(item: T) => withCurrentPorts(scene, item);
  return changeApplication({ ...scene, lineNetList: scene.lineNetList.map(refresh) }, 'iptv', refresh);
};

/** Puts a wired network into the scene. `ports`: all ports as the editor has left them. */
export const putWiredNetwork = (scene: SceneState, item: SceneBusinessItem, ports: PortMarks): SceneState => {
  return withFreshPorts({ ...scene, ...ports, lineNetList: withItem(scene.lineNetList, withMac(scene, item)) });
};

/** Frees all ports of a wired network in the scene. */
const withoutPortsOf = (scene: SceneState, { keyId }: SceneBusinessItem): SceneState => {
  const serials = scene.loqDevList.map(({ serialNumber }) => serialNumber);
  return {
    ...scene,
    loqDevList: clearLoqPortSelectStatus(scene.loqDevList, serials, keyId),
    vuPortSelected: clearVuPortSelectStatus(scene.vuPortSelected, keyId),
  };
};

/** Removes a Wi-Fi or a wired network from the scene. Its ports become free. */
export const removeItem = (scene: SceneState, item: SceneBusinessItem): SceneState => {
  const { keyId, workType } = item;
  const withoutItem = (list: SceneBusinessItem[]) => list.filter((business) => business.keyId !== keyId);
  if (workType === 'wireless') return { ...scene, wirelessList: withoutItem(scene.wirelessList) };
  return { ...withoutPortsOf(scene, item), lineNetList: withoutItem(scene.lineNetList) };
};

const deviceFieldsOf = ({ serialNumber, productClass, productType, softwareVersion }: SwitchRecord) => ({
  serialNumber,
  productClass,
  productType,
  softwareVersion,
});

/** Returns an application of the scene, even if the network can't have it. */
const findApplication = <K extends SceneApplicationItem['key']>(
  { applicationList }: Pick<SceneState, 'applicationList'>,
  key: K,
) => applicationList.find((item): item is Extract<SceneApplicationItem, { key: K }> => item.key === key);

/**
 * Returns the reported switches whose `field` has changed. Their pages report at each drawing, even without a change.
 */
const changedSwitches = <T extends { serialNumber: string }>(
  currentSwitches: T[],
  reportedSwitches: T[],
  field: keyof T,
): T[] =>
  reportedSwitches.filter((device) => {
    const current = currentSwitches.find(({ serialNumber }) => serialNumber === device.serialNumber);
    return !!current?.[field] !== !!device[field];
  });

/** Puts the changed switches into the list. The others stay as they are. */
const withChangedSwitches = <T extends { serialNumber: string }>(switches: T[], changed: T[]): T[] => [
  ...switches.filter(({ serialNumber }) => changed.every((device) => device.serialNumber !== serialNumber)),
  ...changed,
];

/** Puts into the scene which switches protect against loops. */
export const putLoopGuards = (scene: SceneState, switches: (SwitchRecord & { enable: boolean })[]): SceneState => {
  const currentSwitches = findApplication(scene, 'LoopSwitch')?.onlineLoqList ?? [];
  const reportedSwitches = switches.map((device) => ({
    ...deviceFieldsOf(device),
    isOpenLoop: device.enable,
    isChosen: true,
  }));
  const changed = changedSwitches(currentSwitches, reportedSwitches, 'isOpenLoop');
  if (!changed.length) return scene;
  const onlineLoqList = withChangedSwitches(currentSwitches, changed);
  const isOpen = onlineLoqList.some(({ isOpenLoop }) => isOpenLoop);
  return changeApplication(scene, 'LoopSwitch', () => ({ onlineLoqList, isOpen }));
};

type GuardedSwitch = SwitchRecord & { isEnableDhcp: boolean };

const withSnooping = <S extends Pick<SceneState, 'applicationList'>>(view: S, switches: GuardedSwitch[]): S => {
  const currentSwitches = findApplication(view, 'DhcpSnooping')?.enabledSwList ?? [];
  const reportedSwitches = switches.map((device) => ({
    ...deviceFieldsOf(device),
    isEnableDhcp: device.isEnableDhcp,
  }));
  const changed = changedSwitches(currentSwitches, reportedSwitches, 'isEnableDhcp');
  if (!changed.length) return view;
  const enabledSwList = withChangedSwitches(currentSwitches, changed);
  const isOpen = enabledSwList.some(({ isEnableDhcp }) => isEnableDhcp);
  return changeApplication(view, 'DhcpSnooping', () => ({ enabledSwList, isOpen }));
};

/**
 * Puts into the scene which switches protect against foreign DHCP servers. They do so already, so it isn't sent again:
 * another user may have changed it by then.
 */
export const putSnooping = (scene: SceneState, switches: GuardedSwitch[]): SceneState => {
  const nextScene = withSnooping(scene, switches);
  const before = withSnooping(scene.before, switches);
  return nextScene === scene && before === scene.before ? scene : { ...nextScene, before };
};

/** Returns flow control with the businesses that it can limit. */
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
export const putFlowControl = (scene: SceneState, flowControl: FlowItem): SceneState => {
  const policies = flowControl.flowCfg.flowUdp?.list;
  const limits = new Map<string, FlowCfg>(policies?.map(({ key, flowCfg }) => [key, flowCfg]));
  const withLimit = (item: SceneBusinessItem): SceneBusinessItem => {
    const limit = limits.get(item.key);
    if (!limit) return item;
    return { ...item, flowCfg: { ...item.flowCfg, ...limit, isLimit: flowControl.isOpen && limit.isLimit } };
  };
  return {
    ...changeApplication(scene, 'flowCtrl', () => flowControl),
    wirelessList: scene.wirelessList.map(withLimit),
    lineNetList: scene.lineNetList.map(withLimit),
  };
};

/** Puts into the scene when its Wi-Fis are on. `times`: the hours of each Wi-Fi that has some. */
export const putWifiTimes = (
  scene: SceneState,
  isOpen: boolean,
  times: { wlanId?: number; tmngt: SsidSchedule }[],
): SceneState => ({
  ...changeApplication(scene, 'SsidTimeMng', () => ({ isOpen })),
  wirelessList: scene.wirelessList.map((item): SceneBusinessItem => {
    if (!item.enable || !item.isOpen) return item;
    return { ...item, tmngt: times.find(({ wlanId }) => Number(wlanId) === Number(item.wireCfg.wlanId))?.tmngt };
  }),
});

type ReturnedIptv = IptvItem & { hasVu?: boolean; vuPortSelected?: number[] };

/** Puts television into the scene. `hasVu`: it uses the gateway's own ports. */
export const putTelevision = (
  scene: SceneState,
  { hasVu, vuPortSelected = scene.vuPortSelected, ...television }: ReturnedIptv,
  loqDevList: SwitchRecord[],
): SceneState => {
  const nextScene = changeApplication({ ...scene, vuPortSelected, loqDevList }, 'iptv', () => television);
  if (hasVu) return nextScene;
  return { ...nextScene, lineNetList: scene.lineNetList.map((item) => withCurrentPorts(nextScene, item)) };
};

const hasLimits = ({ wirelessList, lineNetList }: SceneState) =>
  inUse([...wirelessList, ...lineNetList]).some(({ flowCfg }) => flowCfg.isLimit);

/** Returns the scene with flow control switched on if a business has a limit. */
export const withNeededFlowControl = (scene: SceneState): SceneState => {
  const isDue = hasLimits(scene) && applicationOf(scene, 'flowCtrl')?.isOpen === false;
  return isDue ? changeApplication(scene, 'flowCtrl', () => ({ isOpen: true })) : scene;
};

/** Tells whether a limit switches flow control on. The user may never have seen its speeds for the whole line. */
export const needsLineSpeed = (scene: SceneState): boolean =>
  hasLimits(scene) && !applicationOf(scene.before, 'flowCtrl')?.isOpen;

const MAX_VLANS = { ovra: 7, knet: 4000 };

/** Counts the VLANs besides the default one. Businesses may share them. */
const countVlans = ({ wirelessList, lineNetList, applicationList }: SceneView) =>
  new Set(cacuVlanList(wirelessList, lineNetList, applicationList)).size;

/** Tells whether the network can have another Wi-Fi or wired network. */
export const hasRoom = (
  scene: SceneState,
  networkType: NetworkType = 'ovra',
  workType: SceneBusinessItem['workType'],
): boolean => {
  if (countVlans(scene) >= MAX_VLANS[networkType]) return false;
  if (workType === 'lineNet') return scene.canAddLineNet;
  return scene.canAddSsid && inUse(scene.wirelessList).length < MOST_PLANNED_SSIDS;
};

const isUnchanged = (scene: SceneState, item: SceneBusinessItem) => {
  const oldBusiness = oldBusinessOf(scene, item);
  return !!oldBusiness && CompareTwoObj(oldBusiness, item);
};

/** Tells whether devices get other addresses than before. */
export const changesAddresses = (scene: SceneState): boolean => {
  const signatureOf = ({ keyId, vlan, ipRange }: SceneBusinessItem) => {
    // In the default VLAN, the addresses of the form don't count.
    const addresses = `${vlan}` !== '1' && [ipRange.ipaddr, ipRange.netMask, ipRange.ipNum];
    return JSON.stringify([keyId, `${vlan}`, addresses]);
  };
  const signaturesOf = ({ wirelessList, lineNetList }: SceneView) =>
    inUse([...wirelessList, ...lineNetList]).map(signatureOf);
  const signaturesBefore = signaturesOf(scene.before);
  return signaturesOf(scene).some((signature) => !signaturesBefore.includes(signature));
};

/** Returns two Wi-Fis or wired networks that the user has put into the same VLAN, or undefined. */
const findJoinedBusinesses = (scene: SceneState) => {
  const oldVlans = new Map(allBusinessesOf(scene.before).map(({ keyId, vlan }) => [keyId, vlan]));
  const hasMoved = ({ keyId, vlan }: Pick<SceneBusinessItem, 'keyId' | 'vlan'>) => oldVlans.get(keyId) !== vlan;
  const businesses = allBusinessesOf(scene).filter(({ vlan }) => vlan !== '1');
  for (const [index, business] of businesses.entries()) {
    for (const otherBusiness of businesses.slice(index + 1)) {
      const isSameVlan = business.vlan === otherBusiness.vlan;
      if (isSameVlan && (hasMoved(business) || hasMoved(otherBusiness))) return { business, otherBusiness };
    }
  }
  return undefined;
};

/**
 * Returns why a Wi-Fi or wired network conflicts with the others, or undefined. `unlistedVlans`: VLANs that none of
 * them has.
 */
const conflictOf = (
  scene: SceneState,
  business: SceneBusinessItem,
  otherBusinesses: SceneBusinessItem[],
  unlistedVlans: SceneState['networkVlanDhcpList'],
): string | undefined => {
  const { vlan, ipRange } = business;
  const workName = nameOfBusiness(business);
  const oldBusiness = oldBusinessOf(scene, business);
  const hasNewAddresses = vlan !== '1' && !keepsAddresses(business, oldBusiness);

  // Addresses that the network had before may stay, even if they overlap those of an unlisted VLAN.
  const vlanCheck = checkUnusedVlan(business, hasNewAddresses ? unlistedVlans : []);
  if (vlanCheck.code) return labelled(workName, vlanCheck.msg);

  const { gwSviIpAddr = '', gwSviMask = '', dhcpPoolEnable } = defaultNetworkOf(scene) ?? {};
  const overlapsDefault = isRepeatIPAddress(ipRange.ipaddr, ipRange.netMask, gwSviIpAddr, gwSviMask);
  if (dhcpPoolEnable && hasNewAddresses && overlapsDefault) {
    return I18n.t('pageSceneConfig.hasRepeatWithDefault', { workName });
  }

  const options = { canSameVlan: true, canSetVlan1: true, wanVlanList: scene.wanVlanList, oldBusiness };
  const { success, msg } = checkItemParams(business, otherBusinesses, options);
  return success ? undefined : labelled(workName, msg);
};

/**
 * Checks the Wi-Fis and wired networks ("businesses") that the user has changed. Returns what is wrong with the first
 * one that conflicts with another or with a VLAN of the network, or undefined if none does.
 */
const businessProblemOf = (scene: SceneState): string | undefined => {
  // Businesses that are off are not sent, so their proposed addresses may be in use.
  const businesses = inUse([...scene.wirelessList, ...scene.lineNetList]);
  // The page doesn't show wired networks that share a VLAN with a Wi-Fi. Messages name them by their VLAN.
  const hiddenWiredNetworks = hiddenWiredNetworksOf(scene.before, scene.networkVlanDhcpList).map((business) => ({
    ...business,
    workName: `VLAN ${business.vlan}`,
  }));
  const listedVlans = [...allBusinessesOf(scene.before), ...hiddenWiredNetworks].map(({ vlan }) => vlan);
  const unlistedVlans = scene.networkVlanDhcpList.filter(
    ({ vlanId }) => !isDefaultVlan(vlanId) && !listedVlans.includes(`${vlanId}`),
  );

  // Conflicts that the network already had don't stop the user.
  for (const business of businesses.filter((item) => !isUnchanged(scene, item))) {
    const otherBusinesses = [...businesses.filter((item) => item !== business), ...hiddenWiredNetworks];
    const conflict = conflictOf(scene, business, otherBusinesses, unlistedVlans);
    if (conflict) return conflict;
  }
  return undefined;
};

/** Returns a text if a new wired network or television has no port: another user may just have taken it. */
export const portProblemOf = (scene: SceneState): string | undefined => {
  const { before, loqDevList, vuPortSelected } = scene;
  const marks = [...loqDevList.flatMap(portsOf).map(({ portSelectStatus }) => portSelectStatus), ...vuPortSelected];
  const hasPort = (business: Business) =>
    marks.includes(portMarkOf(business)) || (business.key === 'iptv' && vuPortSelected.includes(IPTV_MARK));
  const oldIds = wiredNetworksAndTelevisionOf(before).map(({ keyId }) => keyId);
  const business = wiredNetworksAndTelevisionOf(scene).find((item) => !oldIds.includes(item.keyId) && !hasPort(item));
  return business && labelled(business.workName, I18n.t('pageSceneLineNetItem.atLeastOnePort'));
};

/**
 * Returns why the user's settings can't be applied: too many VLANs or Wi-Fis, two networks that he has put into one
 * VLAN, no Wi-Fi left, or conflicting addresses. Returns undefined if they can be applied.
 */
export const problemOf = (scene: SceneState, networkType: NetworkType = 'ovra'): string | undefined => {
  const maxVlans = Math.max(MAX_VLANS[networkType], countVlans(scene.before));
  if (countVlans(scene) > maxVlans) return I18n.t('pageSceneConfig.vlanOutOfRange');

  const wifiCount = inUse(scene.wirelessList).length;
  const oldWifiCount = inUse(scene.before.wirelessList).length;
  if (wifiCount > Math.max(MOST_PLANNED_SSIDS, oldWifiCount)) {
    return I18n.t('wifi.maxNumber', { number: MOST_PLANNED_SSIDS });
  }

  const joined = findJoinedBusinesses(scene);
  if (joined) {
    const { business, otherBusiness } = joined;
    const names = { name: nameOfBusiness(business), other: nameOfBusiness(otherBusiness), vlan: business.vlan };
    return I18n.t('pageSceneConfig.vlanIdCannotRepeated', names);
  }
  // Without any Wi-Fi in the scene, the devices would keep theirs.
  if (oldWifiCount && !wifiCount) return I18n.t('netInfo.deleteAllNetTip');
  return businessProblemOf(scene);
};
