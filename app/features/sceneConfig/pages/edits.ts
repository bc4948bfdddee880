import { CompareTwoObj } from '#/core/helpers/data';
import { cacuIpNum, isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { cacuVlanList, checkItemParams } from '#/model/scene/config/checkItems';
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
import { INNER_VLAN } from '#/model/scene/config/sceneDefaults';
import type { PortMarks, SwitchRecord } from '../editors/ports/portChoice';
import type { SceneState } from './sceneState';

// What the editors hand back, laid into the scene. Each gives a new state and leaves the old one as it was.

type Item = SceneBusinessItem | SceneApplicationItem;

export const inUse = <T extends Pick<Item, 'enable' | 'isOpen'>>(items: T[]): T[] =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

/** Devices of an item are whole switch records, so that its editor can show their ports. */
const withSwitches = (devices: SelectedDevice[], switches: SwitchRecord[]): SelectedDevice[] =>
  devices.map((device) => {
    const found = switches.find(({ serialNumber }) => serialNumber === device.serialNumber);
    return found ? { ...device, ...found } : device;
  });

/** In its place, or in front when it is new. */
const withItem = (list: SceneBusinessItem[], item: SceneBusinessItem): SceneBusinessItem[] =>
  list.some(({ keyId }) => keyId === item.keyId)
    ? list.map((one) => (one.keyId === item.keyId ? { ...one, ...item } : one))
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
  networkVlanDhcpList.find(({ vlanId }) => vlanId === 1 || vlanId === INNER_VLAN);

/** What is on the default VLAN has the default network's addresses, whatever was typed. */
export const takeWireless = (scene: SceneState, item: SceneBusinessItem): SceneState => {
  const { gwSviIpAddr: ipaddr, gwSviMask: netMask } = defaultNetworkOf(scene) ?? {};
  const settle = (one: SceneBusinessItem): SceneBusinessItem =>
    one.vlan === '1' && ipaddr && netMask
      ? { ...one, ipRange: { ...one.ipRange, ipaddr, netMask, ipNum: `${cacuIpNum(netMask)}` } }
      : one;
  return { ...scene, wirelessList: withItem(scene.wirelessList, item).map(settle) };
};

/** `ports`: what the editor has made of them. */
export const takeWired = (scene: SceneState, item: SceneBusinessItem, ports: PortMarks): SceneState => {
  const refreshed = <T extends { devSelected: SelectedDevice[] }>(one: T): T => ({
    ...one,
    devSelected: withSwitches(one.devSelected, ports.loqDevList),
  });
  const next = { ...scene, ...ports, lineNetList: withItem(scene.lineNetList, item).map(refreshed) };
  return changeApplication(next, 'iptv', refreshed);
};

export const removeItem = (scene: SceneState, { keyId, workType }: SceneBusinessItem): SceneState => {
  const others = (list: SceneBusinessItem[]) => list.filter((one) => one.keyId !== keyId);
  if (workType === 'wireless') return { ...scene, wirelessList: others(scene.wirelessList) };
  const removed = scene.lineNetList.find((one) => one.keyId === keyId);
  const serials = removed?.devSelected.map(({ serialNumber }) => serialNumber) ?? [];
  return {
    ...scene,
    lineNetList: others(scene.lineNetList),
    loqDevList: clearLoqPortSelectStatus(scene.loqDevList, serials, keyId),
    vuPortSelected: clearVuPortSelectStatus(scene.vuPortSelected, keyId),
  };
};

/** An item as its editor gets it. */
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

/** A switch of which nothing new is known stays as it was. */
const withNews = <T extends { serialNumber: string }>(known: T[], news: T[]): T[] => [
  ...known.filter(({ serialNumber }) => news.every((one) => one.serialNumber !== serialNumber)),
  ...news,
];

export const takeLoops = (scene: SceneState, switches: (SwitchRecord & { enable: boolean })[]): SceneState =>
  changeApplication(scene, 'LoopSwitch', (item) => {
    const news = switches.map((one) => ({ ...asShown(one), isOpenLoop: one.enable, isChosen: true }));
    const onlineLoqList = withNews(item.onlineLoqList, news);
    return { onlineLoqList, isOpen: onlineLoqList.some(({ isOpenLoop }) => isOpenLoop) };
  });

export const takeSnooping = (scene: SceneState, switches: (SwitchRecord & { isEnableDhcp: boolean })[]): SceneState =>
  changeApplication(scene, 'DhcpSnooping', (item) => {
    const news = switches.map((one) => ({ ...asShown(one), isEnableDhcp: one.isEnableDhcp }));
    const enabledSwList = withNews(item.enabledSwList, news);
    return { enabledSwList, isOpen: enabledSwList.some(({ isEnableDhcp }) => isEnableDhcp) };
  });

/** The flow control's row, with the businesses that it can limit. */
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

/** A business is limited only while flow control is on. */
export const takeFlow = (scene: SceneState, row: FlowItem): SceneState => {
  const limits = new Map<string, FlowCfg>(row.flowCfg.flowUdp?.list?.map(({ key, flowCfg }) => [key, flowCfg]));
  const limited = (item: SceneBusinessItem): SceneBusinessItem => {
    const limit = limits.get(item.key);
    if (!limit) return item;
    return { ...item, flowCfg: { ...item.flowCfg, ...limit, isLimit: row.isOpen && limit.isLimit } };
  };
  const next = changeApplication(scene, 'flowCtrl', () => row);
  return { ...next, wirelessList: scene.wirelessList.map(limited), lineNetList: scene.lineNetList.map(limited) };
};

/** `times`: those of each Wi-Fi that has some. */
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

/** `hasVu`: television comes in at the gateway's own ports. */
export const takeIptv = (
  scene: SceneState,
  { hasVu, vuPortSelected = scene.vuPortSelected, ...row }: ReturnedIptv,
  loqDevList: SwitchRecord[],
): SceneState => {
  const next = changeApplication({ ...scene, vuPortSelected, loqDevList }, 'iptv', () => row);
  if (hasVu) return next;
  return {
    ...next,
    lineNetList: scene.lineNetList.map((item) => ({
      ...item,
      devSelected: withSwitches(item.devSelected, loqDevList),
    })),
  };
};

/** A business with a limit needs flow control. */
export const openFlowControl = (scene: SceneState): SceneState => {
  const isLimited = inUse([...scene.wirelessList, ...scene.lineNetList]).some(({ flowCfg }) => flowCfg.isLimit);
  return isLimited
    ? changeApplication(scene, 'flowCtrl', ({ enable, isOpen }) => ({ isOpen: enable || isOpen }))
    : scene;
};

const MOST_SSIDS = 8;
const MOST_VLANS = { ovra: 7, knet: 4000 };

const vlansOf = ({ wirelessList, lineNetList, applicationList }: SceneState) =>
  cacuVlanList(wirelessList, lineNetList, applicationList);

/** Whether there is room for another one. */
export const hasRoom = (
  scene: SceneState,
  type: NetworkType = 'ovra',
  workType: SceneBusinessItem['workType'],
): boolean => {
  const mayAdd = workType === 'wireless' ? scene.canAddSsid : scene.canAddLineNet;
  const hasSsid = workType === 'lineNet' || inUse(scene.wirelessList).length < MOST_SSIDS;
  return mayAdd && hasSsid && vlansOf(scene).length < MOST_VLANS[type];
};

/** What the user has changed must be right; what the devices had before is not his to answer for. */
const itemProblem = ({ before, wanVlanList, ...scene }: SceneState): string | undefined => {
  const items = inUse([...scene.wirelessList, ...scene.lineNetList]);
  const known = [...before.wirelessList, ...before.lineNetList];
  for (const item of items) {
    if (known.some((one) => one.keyId === item.keyId && CompareTwoObj(one, item))) continue;
    const others = items.filter((one) => one !== item);
    const options = { canSameVlan: true, canSetVlan1: true, wanVlanList };
    const { success, msg } = checkItemParams(item, others, options);
    if (!success) return labelled(item.workName, msg);
  }
  return undefined;
};

/** Why the scene can't be applied as it is. */
export const problemOf = (scene: SceneState, type: NetworkType = 'ovra'): string | undefined => {
  const vlans = vlansOf(scene);
  if (type === 'ovra' && vlans.length > MOST_VLANS.ovra) return I18n.t('pageSceneConfig.vlanOutOfRange');
  if (new Set(vlans).size < vlans.length) return I18n.t('pageSceneConfig.vlanIdCannotRepeated');
  const { gwSviIpAddr = '', gwSviMask = '', dhcpPoolEnable } = defaultNetworkOf(scene) ?? {};
  if (!gwSviIpAddr || !dhcpPoolEnable) return itemProblem(scene);
  // What is off is not sent, and its proposed addresses may well be the customer's own.
  const clash = inUse([...scene.wirelessList, ...scene.lineNetList]).find(
    ({ vlan, ipRange }) => vlan !== '1' && isRepeatIPAddress(ipRange.ipaddr, ipRange.netMask, gwSviIpAddr, gwSviMask),
  );
  return clash ? I18n.t('pageSceneConfig.hasRepeatWithDefault', { workName: clash.workName }) : itemProblem(scene);
};
