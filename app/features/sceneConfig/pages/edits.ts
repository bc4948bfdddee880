import { cacuIpNum } from '#/core/helpers/ipv4';
import { createRandomMac } from '#/core/helpers/mac';
import { clearLoqPortSelectStatus, clearVuPortSelectStatus } from '#/model/scene/config/portMarks';
import { activeItemsOf, applicationOf } from '#/model/scene/config/SceneChange';
import type {
  FlowCfg,
  FlowItem,
  IptvItem,
  LoopItem,
  SceneApplicationItem,
  SceneBusinessItem,
  SsidSchedule,
} from '#/model/scene/config/SceneWorkConfig';
import { wifiVlanName } from '#/model/scene/config/sceneDefaults';
import type { PortMarks, SwitchRecord } from '../editors/ports/portChoice';
import { defaultVlanOf, oldBusinessOf, type SceneState } from './sceneState';

// Puts the results of the editors into the scene. Each function returns a new state, and leaves the old one as it was.

/** Replaces the item in the list, or puts a new one first. */
const withItem = (list: SceneBusinessItem[], item: SceneBusinessItem): SceneBusinessItem[] =>
  list.some(({ keyId }) => keyId === item.keyId)
    ? list.map((business) => (business.keyId === item.keyId ? { ...business, ...item } : business))
    : [item, ...list];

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

/** Returns an application of the scene, even if the network can't have it. */
const findApplication = <K extends SceneApplicationItem['key']>({ applicationList }: SceneState, key: K) =>
  applicationList.find((item): item is Extract<SceneApplicationItem, { key: K }> => item.key === key);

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

/** Puts a Wi-Fi into the scene. In the default VLAN, Wi-Fis have its addresses, whatever the form says. */
export const putWifi = (scene: SceneState, wifi: SceneBusinessItem): SceneState => {
  const { gwSviIpAddr: ipaddr, gwSviMask: netMask } = defaultVlanOf(scene) ?? {};
  const withVlanAddresses = (business: SceneBusinessItem): SceneBusinessItem =>
    business.vlan === '1' && ipaddr && netMask
      ? { ...business, ipRange: { ...business.ipRange, ipaddr, netMask, ipNum: `${cacuIpNum(netMask)}` } }
      : business;
  const namedWifi: SceneBusinessItem = { ...withMac(scene, wifi), workName: wifiVlanName(wifi.workName) };
  return { ...scene, wirelessList: withItem(scene.wirelessList, namedWifi).map(withVlanAddresses) };
};

/** Puts a wired network into the scene. `ports`: all ports as the editor has left them. */
export const putWiredNetwork = (scene: SceneState, item: SceneBusinessItem, ports: PortMarks): SceneState => ({
  ...scene,
  ...ports,
  lineNetList: withItem(scene.lineNetList, withMac(scene, item)),
});

/** Removes a Wi-Fi or a wired network from the scene. Its ports become free. */
export const removeItem = (scene: SceneState, { keyId }: SceneBusinessItem): SceneState => {
  const withoutItem = (list: SceneBusinessItem[]) => list.filter((business) => business.keyId !== keyId);
  const serials = scene.loqDevList.map(({ serialNumber }) => serialNumber);
  return {
    ...scene,
    wirelessList: withoutItem(scene.wirelessList),
    lineNetList: withoutItem(scene.lineNetList),
    loqDevList: clearLoqPortSelectStatus(scene.loqDevList, serials, keyId),
    vuPortSelected: clearVuPortSelectStatus(scene.vuPortSelected, keyId),
  };
};

/**
 * Puts into the list what a page reports of its switches. Returns the same list if that is nothing new: the pages also
 * report when they open.
 */
const withReports = <T extends { serialNumber: string }>(switches: T[], reports: T[], field: keyof T): T[] => {
  const newReports = reports.filter((report) => {
    const device = switches.find(({ serialNumber }) => serialNumber === report.serialNumber);
    return !!device?.[field] !== !!report[field];
  });
  const isNew = ({ serialNumber }: T) => newReports.some((report) => report.serialNumber === serialNumber);
  return newReports.length ? [...switches.filter((device) => !isNew(device)), ...newReports] : switches;
};

/** Puts into the scene which switches are to protect against loops. */
export const putLoopGuards = (scene: SceneState, switches: { serialNumber: string; enable: boolean }[]): SceneState => {
  const { onlineLoqList: currentList = [] } = findApplication(scene, 'LoopSwitch') ?? {};
  const reports = switches.map(({ serialNumber, enable }) => ({ serialNumber, isOpenLoop: enable, isChosen: true }));
  const onlineLoqList = withReports<LoopItem['onlineLoqList'][number]>(currentList, reports, 'isOpenLoop');
  if (onlineLoqList === currentList) return scene;
  const isOpen = onlineLoqList.some(({ isOpenLoop }) => isOpenLoop);
  return changeApplication(scene, 'LoopSwitch', () => ({ onlineLoqList, isOpen }));
};

/** Puts into the scene which switches protect against foreign DHCP servers. They do so already, so it isn't sent. */
export const putSnooping = (
  scene: SceneState,
  switches: { serialNumber: string; isEnableDhcp: boolean }[],
): SceneState => {
  const { enabledSwList: currentList = [] } = findApplication(scene, 'DhcpSnooping') ?? {};
  const reports = switches.map(({ serialNumber, isEnableDhcp }) => ({ serialNumber, isEnableDhcp }));
  const enabledSwList = withReports(currentList, reports, 'isEnableDhcp');
  if (enabledSwList === currentList) return scene;
  const isOpen = enabledSwList.some(({ isEnableDhcp }) => isEnableDhcp);
  return changeApplication(scene, 'DhcpSnooping', () => ({ enabledSwList, isOpen }));
};

/** Returns flow control with the businesses that it can limit. */
export const withPolicies = ({ wirelessList, lineNetList }: SceneState, item: FlowItem): FlowItem => {
  const list = activeItemsOf([...wirelessList, ...lineNetList]).map(
    ({ key, keyId, workName, workType, flowCfg, ipRange }) => ({
      key,
      keyId,
      workName,
      workType,
      flowCfg,
      ipRange,
    }),
  );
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

/** Puts television into the scene. `vuPortSelected`, `loqDevList`: all ports as its page has left them. */
export const putTelevision = (
  scene: SceneState,
  { vuPortSelected = scene.vuPortSelected, ...television }: IptvItem & { vuPortSelected?: number[] },
  loqDevList: SwitchRecord[],
): SceneState => changeApplication({ ...scene, vuPortSelected, loqDevList }, 'iptv', () => television);

const hasLimits = ({ wirelessList, lineNetList }: SceneState) =>
  activeItemsOf([...wirelessList, ...lineNetList]).some(({ flowCfg }) => flowCfg.isLimit);

/** Returns the scene with flow control switched on if a business has a limit. */
export const withNeededFlowControl = (scene: SceneState): SceneState => {
  const isDue = hasLimits(scene) && applicationOf(scene, 'flowCtrl')?.isOpen === false;
  return isDue ? changeApplication(scene, 'flowCtrl', () => ({ isOpen: true })) : scene;
};

/** Tells whether a limit switches flow control on. The user may never have seen its speeds for the whole line. */
export const needsLineSpeed = (scene: SceneState): boolean =>
  hasLimits(scene) && !applicationOf(scene.before, 'flowCtrl')?.isOpen;
