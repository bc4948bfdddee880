import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { freeNumbers, MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import type { SceneAttempt } from './attempts';
import { nameOfBusiness } from './initNewItem';
import type { ScenePlan } from './presentScene';
import { IPTV_MARK, type SceneView } from './SceneChange';
import { FREE_PORT, portMarkOf, portsOf, type SceneItem, type ScenePort, withPorts } from './SceneSwitch';
import type { FlowCfg, SceneBusinessItem } from './SceneWorkConfig';

// If the page knows the present state of an item, because it opened with it or has sent it, the plan holds. Otherwise
// another user has changed the item, and the present state holds. If this user has changed it, too, he is told, and
// applies the plan again.

/** Another user has changed the same as this user. The page then shows `plan`, with the present settings. */
export class PlanConflict extends Error {
  constructor(
    message: string,
    readonly plan: ScenePlan,
  ) {
    super(message);
  }
}

/** Returns what a plan sets up. The page sends changes of DHCP snooping at once. */
const itemsOf = ({ wirelessList, lineNetList, applicationList }: SceneView): SceneItem[] => [
  ...wirelessList,
  ...lineNetList,
  ...applicationList.filter(({ key }) => key !== 'DhcpSnooping'),
];

const findIn = (view: SceneView, id: number) => itemsOf(view).find(({ keyId }) => keyId === id);

/** Returns the limits that apply, or undefined without any. */
const limitsOf = ({ isLimit, mode, downRate, upRate, downRateG, upRateG }: FlowCfg) =>
  isLimit ? [mode, downRate, upRate, downRateG, upRateG].map(String) : undefined;

const hoursOf = ({ tmngt }: SceneBusinessItem) => (tmngt && tmngt.tmmode !== 'all' ? tmngt.ssidTmngInfo : undefined);

/** Returns the settings of an item that users change, in a form that can be compared. */
const settingsOf = (item: SceneItem): unknown[] => {
  if ('workType' in item) {
    const { wireCfg, vlan, ipRange, dhcpPosition, flowCfg, canGotoExtNet, canGotoOtherLan } = item;
    // All in the default VLAN have its addresses, whatever their forms say.
    const place = vlan === '1' ? [vlan] : [vlan, ipRange.ipaddr, ipRange.netMask, `${ipRange.ipNum}`, dhcpPosition];
    const access = [canGotoExtNet, canGotoOtherLan];
    return [nameOfBusiness(item), wireCfg.ssidPassword, place, limitsOf(flowCfg), hoursOf(item), access];
  }
  if (item.key === 'iptv') return [item.vlan, item.kivSelected.toSorted()];
  if (item.key === 'flowCtrl') return [item.flowCfg.totalDown, item.flowCfg.totalUp].map(Number);
  if (item.key !== 'LoopSwitch') return [];
  return item.onlineLoqList.flatMap(({ serialNumber, isOpenLoop }) => (isOpenLoop ? serialNumber : [])).sort();
};

/** Returns the id of the item that has a port with this mark, or undefined if the port is free. */
const ownerOf = ({ applicationList }: SceneView, mark = FREE_PORT): number | undefined => {
  if (mark === IPTV_MARK) return applicationList.find(({ key }) => key === 'iptv')?.keyId;
  return mark === FREE_PORT ? undefined : mark - portMarkOf({ keyId: 0 });
};

/** Returns all ports that aren't free, each with the id of the item that has it. */
const takenPortsOf = (view: SceneView) => {
  const lanPorts = view.vuPortSelected.map((mark, position) => ({
    port: `LAN ${position}`,
    owner: ownerOf(view, mark),
  }));
  const switchPorts = view.loqDevList.flatMap((device) =>
    portsOf(device).map(({ port, portSelectStatus }) => ({
      port: `${device.serialNumber} ${port}`,
      owner: ownerOf(view, portSelectStatus),
    })),
  );
  return [...lanPorts, ...switchPorts].flatMap(({ port, owner }) => (owner === undefined ? [] : [{ port, owner }]));
};

/** Returns the settings and ports of an item. One that is off has none. */
const stateIn = (view: SceneView, id: number) => {
  const item = findIn(view, id);
  const ports = takenPortsOf(view).flatMap(({ port, owner }) => (owner === id ? port : []));
  return [item?.enable && item.isOpen ? settingsOf(item) : undefined, ports.sort()];
};

/** Whether an item has this state in one of the views. */
const isAsIn = (views: SceneView[], id: number, state: unknown) =>
  views.some((view) => CompareTwoObj(stateIn(view, id), state));

const textOf = (key: string, params: object) => I18n.t(`NetSceneSmart.${key}`, params);

/** Returns what the user reads if another user has changed the same item, switched it off or deleted it. */
const conflictTextOf = (presentItem: SceneItem | undefined, plannedItem: SceneItem | undefined): string => {
  if (!presentItem) return plannedItem ? textOf('wifiGone', { ssid: nameOfBusiness(plannedItem) }) : '';
  if (!presentItem.isOpen) return textOf('nowOff', { name: presentItem.workName });
  return textOf(plannedItem?.isOpen ? 'changedMeanwhile' : 'notDeleted', { name: nameOfBusiness(presentItem) });
};

/** Gives new Wi-Fis other numbers if another user's have theirs. */
const withFreeNumbers = (wifis: SceneBusinessItem[], presentWifis: SceneBusinessItem[]): SceneBusinessItem[] => {
  const takenNumbers = presentWifis.filter(({ isOpen }) => isOpen).map(({ wireCfg }) => Number(wireCfg.wlanId));
  return wifis.map((wifi): SceneBusinessItem => {
    const isThere = presentWifis.some(({ isOpen, keyId }) => isOpen && keyId === wifi.keyId);
    if (!wifi.enable || !wifi.isOpen || isThere) return wifi;
    const ownNumber = Number(wifi.wireCfg.wlanId);
    const isTaken = takenNumbers.includes(ownNumber);
    const wlanId = (isTaken && freeNumbers(takenNumbers, MOST_PLANNED_SSIDS)[0]) || ownNumber;
    takenNumbers.push(wlanId);
    return { ...wifi, wireCfg: { ...wifi.wireCfg, wlanId } };
  });
};

/** Returns the ids of the items that another user has changed. `knownViews`: the network as the page knows it. */
const findTheirs = (plan: ScenePlan, present: SceneView, knownViews: SceneView[]): number[] => {
  const views = [plan, present, plan.before];
  const itemIds = views.flatMap(itemsOf).map(({ keyId }) => keyId);
  const portOwners = views.flatMap(takenPortsOf).map(({ owner }) => owner);
  return [...new Set([...itemIds, ...portOwners])].filter((id) => !isAsIn(knownViews, id, stateIn(present, id)));
};

/**
 * Returns which item gets each port. A port that belongs, or is to belong, to one of `theirIds` stays as it is now, all
 * others are as planned. `texts`: the ports that another user has taken from this user's items.
 */
const settlePorts = (plan: ScenePlan, present: SceneView, theirIds: number[]) => {
  const texts: string[] = [];
  /** Returns the mark of a port. `name`, `vlan`: the port for the user, and its VLAN if no item has it. */
  const markFor = (plannedMark: number | undefined, presentMark: number | undefined, name: unknown, vlan?: unknown) => {
    const [plannedOwner = 0, presentOwner = 0] = [ownerOf(plan, plannedMark), ownerOf(present, presentMark)];
    const isTheirs = theirIds.includes(presentOwner);
    const isForTheirs = theirIds.includes(plannedOwner);
    if (isTheirs && plannedOwner && !isForTheirs) {
      const item = findIn(present, presentOwner);
      texts.push(textOf('portTaken', { port: name, vlan: item && 'vlan' in item ? item.vlan : vlan }));
    }
    return isTheirs || isForTheirs ? presentMark : plannedMark;
  };
  const loqDevList = plan.loqDevList.map((device) => {
    const presentDevice = present.loqDevList.find(({ serialNumber }) => serialNumber === device.serialNumber) ?? device;
    const presentPorts = portsOf(presentDevice);
    return withPorts({ ...device, loqVlanMode: presentDevice.loqVlanMode }, (port): ScenePort => {
      const { vlan, portSelectStatus } = presentPorts.find((otherPort) => otherPort.port === port.port) ?? port;
      return { ...port, vlan, portSelectStatus: markFor(port.portSelectStatus, portSelectStatus, port.order, vlan) };
    });
  });
  const vuPortSelected = plan.vuPortSelected.map((mark, position) => {
    const name = `LAN${plan.lanPortIdList?.[position] ?? position}`;
    return markFor(mark, present.vuPortSelected[position], name) ?? FREE_PORT;
  });
  return { ports: { loqDevList, vuPortSelected }, texts };
};

/** Returns the planned items, but those with one of `theirIds` as they are now. */
const settleItems = <T extends SceneItem>(items: T[], presentItems: T[], theirIds: number[]): T[] => {
  const theirItems = presentItems.filter(({ keyId }) => theirIds.includes(keyId));
  return [
    ...items.flatMap((item) =>
      theirIds.includes(item.keyId) ? (theirItems.find(({ keyId }) => keyId === item.keyId) ?? []) : item,
    ),
    ...theirItems.filter(({ keyId }) => !items.some((item) => item.keyId === keyId)),
  ];
};

/**
 * Returns the plan with what other users have changed since the page opened. Throws a `PlanConflict` if this user has
 * changed the same, or if `check` finds a fault in the plan now. `attempts`: what the page has sent so far.
 */
export const settlePlan = <P extends ScenePlan>(
  plan: P,
  present: SceneView,
  attempts: SceneAttempt[],
  check: (plan: P) => string | undefined,
): P => {
  const theirIds = findTheirs(plan, present, [plan.before, ...attempts]);
  if (!theirIds.length) return plan;
  const itemTexts = theirIds
    .filter((id) => !isAsIn([plan.before, present], id, stateIn(plan, id)))
    .map((id) => conflictTextOf(findIn(present, id), findIn(plan, id)));
  const { ports, texts: portTexts } = settlePorts(plan, present, theirIds);
  const wirelessList = settleItems(plan.wirelessList, present.wirelessList, theirIds);
  const nextPlan: P = {
    ...plan,
    ...ports,
    before: present,
    wirelessList: withFreeNumbers(wirelessList, present.wirelessList),
    lineNetList: settleItems(plan.lineNetList, present.lineNetList, theirIds),
    applicationList: settleItems(plan.applicationList, present.applicationList, theirIds),
  };
  // The page goes on from the present settings.
  attempts.splice(0);
  const problem = sentences(...new Set([...itemTexts, ...portTexts]), check(nextPlan));
  if (problem) throw new PlanConflict(problem, nextPlan);
  return nextPlan;
};
