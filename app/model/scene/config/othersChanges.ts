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

/**
 * Returns the plan with what other users have changed since the page opened, and a text for everything that this user
 * has changed, too. If nobody else has changed anything, it returns the same plan. `present`: what the network has now.
 * `sentPlans`: what the page has sent so far.
 */
const withOthersChanges = <P extends ScenePlan>(
  plan: P,
  present: SceneView,
  sentPlans: SceneView[],
): { plan: P; texts: string[] } => {
  const { before } = plan;
  const isIn = (views: SceneView[], id: number, state: unknown) =>
    views.some((view) => CompareTwoObj(stateIn(view, id), state));
  const views = [plan, present, before];
  const ids = new Set([
    ...views.flatMap(itemsOf).map(({ keyId }) => keyId),
    ...views.flatMap(takenPortsOf).map(({ owner }) => owner),
  ]);
  const theirIds = [...ids].filter((id) => !isIn([before, ...sentPlans], id, stateIn(present, id)));
  if (!theirIds.length) return { plan, texts: [] };

  const texts = theirIds
    .filter((id) => !isIn([before, present], id, stateIn(plan, id)))
    .map((id) => conflictTextOf(findIn(present, id), findIn(plan, id)));
  /**
   * Returns the mark that a port gets: the present one if it belongs, or is to belong, to an item that another user has
   * changed, otherwise the planned one. Adds a text if the other user's item has taken the port from this user's.
   * `name`, `vlan`: the port for the user, and its VLAN if no item has it.
   */
  const markFor = (plannedMark: number | undefined, presentMark: number | undefined, name: unknown, vlan?: unknown) => {
    const [plannedOwner = 0, presentOwner = 0] = [ownerOf(plan, plannedMark), ownerOf(present, presentMark)];
    const isTheirs = theirIds.includes(presentOwner);
    if (!isTheirs && !theirIds.includes(plannedOwner)) return plannedMark;
    if (isTheirs && plannedOwner && !theirIds.includes(plannedOwner)) {
      const item = findIn(present, presentOwner);
      texts.push(textOf('portTaken', { port: name, vlan: item && 'vlan' in item ? item.vlan : vlan }));
    }
    return presentMark;
  };
  const loqDevList = plan.loqDevList.map((device) => {
    const presentDevice = present.loqDevList.find(({ serialNumber }) => serialNumber === device.serialNumber) ?? device;
    const presentPorts = portsOf(presentDevice);
    return withPorts({ ...device, loqVlanMode: presentDevice.loqVlanMode }, (port): ScenePort => {
      const { vlan, portSelectStatus } = presentPorts.find((otherPort) => otherPort.port === port.port) ?? port;
      return { ...port, vlan, portSelectStatus: markFor(port.portSelectStatus, portSelectStatus, port.order, vlan) };
    });
  });
  const vuPortSelected = plan.vuPortSelected.map(
    (mark, position) =>
      markFor(mark, present.vuPortSelected[position], `LAN${plan.lanPortIdList?.[position] ?? position}`) ?? FREE_PORT,
  );
  const takeOver = <T extends SceneItem>(items: T[], presentItems: T[]): T[] => [
    ...items.flatMap((item) =>
      theirIds.includes(item.keyId) ? (presentItems.find(({ keyId }) => keyId === item.keyId) ?? []) : item,
    ),
    ...presentItems.filter(({ keyId }) => theirIds.includes(keyId) && !items.some((item) => item.keyId === keyId)),
  ];
  const nextPlan: P = {
    ...plan,
    before: present,
    wirelessList: withFreeNumbers(takeOver(plan.wirelessList, present.wirelessList), present.wirelessList),
    lineNetList: takeOver(plan.lineNetList, present.lineNetList),
    applicationList: takeOver(plan.applicationList, present.applicationList),
    loqDevList,
    vuPortSelected,
  };
  return { plan: nextPlan, texts: [...new Set(texts)] };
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
  const { plan: nextPlan, texts } = withOthersChanges(plan, present, attempts);
  if (nextPlan === plan) return plan;
  // The page goes on from the present settings.
  attempts.splice(0);
  const problem = sentences(...texts, check(nextPlan));
  if (problem) throw new PlanConflict(problem, nextPlan);
  return nextPlan;
};
