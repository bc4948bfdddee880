import type { ChangeProgress } from '#/core/changes/runSteps';
import { isHalfMade, runStepsAndReport } from '#/core/changes/runStepsAndReport';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { endFormerFilters } from '#/model/clients/staFilter';
import { checkItemParams, keepsAddresses } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { freeNumber, nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { changeScene } from '#/model/scene/config/waitForDevices';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { readSceneSsids } from '#/model/scene/smart/asking';
import { basicCheck, checkUnusedVlan } from '#/model/scene/smart/checks';
import { recordOf, transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import { passVlanStep } from '#/model/scene/smart/wifiAlong';
import { wifiRemoval, wifiSteps } from '#/model/scene/smart/wirelessWrites';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { whyNoMoreSsids } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { inUse, readBusinesses } from './readPlan';
import type { BusinessParams } from './routes';

type Wifi = SceneBusinessItem;

const words = (key: string, params?: object) => I18n.t(`NetSceneSmart.${key}`, params);

const isSame = (one: Wifi, other: Wifi) =>
  one.workType === other.workType && Number(one.wireCfg.wlanId) === Number(other.wireCfg.wlanId);

type Rules = { wanVlanList?: { vlanId: number | string }[]; canSetVlan1?: boolean };

/** Throws if a business would share its VLAN with one that the user has not seen there. */
export const demandSeen = ({ vlan }: Wifi, all: Wifi[], seen: Wifi[] = []) => {
  const other = all.find((one) => one.vlan === vlan);
  const isKnown = vlan === '1' || seen.some((one) => one.vlan === vlan);
  if (other && !isKnown) throw new Error(words('vlanTaken', { vlan, name: nameOfBusiness(other) }));
};

/** Gives a Wi-Fi in the default VLAN the addresses of that VLAN. */
const settled = (item: Wifi, vlans: VlanPool[]): Wifi => {
  if (item.vlan !== '1') return item;
  const { dhcpPosition, ...range } = transSceneIpConfig(vlans, item, item.dhcpPosition);
  return range.ipaddr ? { ...item, ipRange: range } : item;
};

/** Returns why a Wi-Fi conflicts with the other businesses, or undefined. */
export const faultOf = (item: Wifi, vlans: VlanPool[], all: Wifi[], rules: Rules): string | undefined => {
  const was = all.find((one) => isSame(one, item));
  const hasOld = keepsAddresses(item, was);
  if (!hasOld && !basicCheck(item, vlans)) return words('repeatWithDefaultIp');
  const isBusiness = ({ vlanId }: VlanPool) => all.some(({ vlan }) => vlan === `${vlanId}`);
  const unused = vlans.filter(
    (one) => !isDefaultVlan(Number(one.vlanId)) && (one.networkType === 'NO_USED' || !isBusiness(one)),
  );
  const clash = checkUnusedVlan(item, item.vlan === '1' || hasOld ? [] : unused);
  if (clash.code) return clash.msg;
  const others = all.filter((other) => !isSame(other, item));
  // An existing VLAN without a pool may get its addresses from another device.
  const isThere = !!recordOf(vlans, item.vlan) || was?.vlan === item.vlan;
  const isServed = isThere && !transSceneIpConfig(vlans, item).ipaddr;
  const options = { ...rules, canSameVlan: true, needSetIp: item.vlan !== '1' && !isServed, was };
  const { success, msg } = checkItemParams(settled(item, vlans), others, options);
  return success ? undefined : msg;
};

/** Applies the user's changes to the business as it is now. `shown`: the business when its form opened. */
export const mergeChanges = (now: Wifi, shown: Wifi, after: Wifi): Wifi => {
  const { wireCfg, vlan, ipRange, dhcpPosition, ...rest } = changedIn(after, shown);
  // A VLAN and its addresses belong together.
  const isMoved = [vlan, ipRange, dhcpPosition].some((one) => one !== undefined);
  if (isMoved && vlan === undefined && now.vlan !== after.vlan) {
    throw new Error(words('movedAway', { name: nameOfBusiness(now), vlan: now.vlan }));
  }
  const wifi = wireCfg && changedIn(after.wireCfg, shown.wireCfg);
  if (wifi) demandUnchanged(nameOfBusiness(now), now.wireCfg, shown.wireCfg, wifi);
  return {
    ...now,
    ...rest,
    ...(wifi && { wireCfg: { ...now.wireCfg, ...wifi } }),
    ...(isMoved && { vlan: after.vlan, ipRange: after.ipRange, dhcpPosition: after.dhcpPosition }),
  };
};

/** Lasts as long as the form. */
export type Draft = {
  /** How far the present change has come. */
  begun?: ChangeProgress;
  /** What the change writes. */
  ready?: Wifi;
  /** What the form has saved last. */
  saved?: Wifi;
};

/** Tells whether a form has sent anything, even in part. Then the user can also save the old values again. */
export const hasSent = (draft: { begun?: ChangeProgress; saved?: unknown }): boolean =>
  !!draft.saved || isHalfMade(draft);

/** `allItemList`: the businesses that the user has seen. */
export type Form = Pick<BusinessParams, 'network' | 'isEdit' | 'initState'> &
  Partial<Pick<BusinessParams, 'allItemList'>>;

/** The new Wi-Fi, and the present one if it exists. */
type Change = { next: Wifi; before?: Wifi };

/** Finds a Wi-Fi by number and name, because another one may have got the number of a deleted one. */
const findIn = (wifis: Wifi[], { wlanId, ssidName }: Partial<Wifi['wireCfg']>) =>
  wifis.find(({ wireCfg }) => !!wlanId && Number(wireCfg.wlanId) === Number(wlanId) && wireCfg.ssidName === ssidName);

const edited = (wifis: Wifi[], initState: Wifi, item: Wifi): Change => {
  const before = findIn(wifis, initState.wireCfg);
  if (!before) throw new Error(words('wifiGone', { ssid: initState.wireCfg.ssidName }));
  const next = mergeChanges(before, initState, item);
  // If the user has changed the limit, compare with the one that he saw.
  const { flowCfg } = next.flowCfg === before.flowCfg ? before : initState;
  return { next, before: { ...before, flowCfg } };
};

const added = async (network: NetworkRecord, item: Wifi): Promise<Change> => {
  const taken = (await readSceneSsids(network)).map((one) => Number(one.wlanId));
  const full = whyNoMoreSsids(network, taken.length);
  if (full) throw new Error(full);
  const wlanId = item.wireCfg.wlanId ?? freeNumber(taken);
  if (!taken.includes(wlanId)) await endFormerFilters(network, true, [wlanId]);
  return { next: { ...item, wireCfg: { ...item.wireCfg, wlanId } } };
};

/** `formerVlans`: the VLANs that the Wi-Fi has had since the form opened. Empty for a new one. */
const settle = async (
  { network, isEdit, initState, allItemList }: Form,
  item: Wifi,
  rules: Rules,
  formerVlans: string[],
) => {
  const { vlans, wirelessList, lineNetList } = await readBusinesses(network);
  const wifis = inUse(wirelessList);
  const all = [...wifis, ...inUse(lineNetList)];
  if (!isEdit || item.vlan !== initState.vlan) demandSeen(item, all, allItemList);
  const { next, before } = isEdit ? edited(wifis, initState, item) : await added(network, item);
  const wanVlanList = rules.wanVlanList ?? (await readWanVlans(network));
  const fault = faultOf(next, vlans, all, { ...rules, wanVlanList });
  if (fault) throw new Error(fault);
  // Each VLAN's interface has a MAC of its own.
  const vuMac = recordOf(vlans, next.vlan)?.vuxLanMac ?? '';
  const ready = settled({ ...next, ipRange: { ...next.ipRange, vuMac } }, vlans);
  const isMoved = !formerVlans.length || formerVlans.some((vlan) => vlan !== ready.vlan);
  const way = passVlanStep(network, ready.wireCfg.ssidName, ready.vlan, isMoved);
  return { steps: await wifiSteps(network, ready, all, before, way), ready };
};

/** Saves a Wi-Fi in the cloud, which configures the devices. Returns the time from which their commands count, in seconds. */
export const saveWifi = async (form: Form, item: Wifi, rules: Rules, draft: Draft): Promise<number> => {
  const { begun = {}, saved } = draft;
  draft.begun = begun;
  const formerVlans = form.isEdit ? [form.initState, ...(saved ? [saved] : [])].map(({ vlan }) => vlan) : [];
  const work = async () => {
    const now = saved ? { ...form, isEdit: true, initState: saved } : form;
    const { steps, ready } = await settle(now, item, rules, formerVlans);
    draft.ready = ready;
    return steps;
  };
  const begin = await changeScene(form.network, () => runStepsAndReport(begun, item, work));
  // The number of a new Wi-Fi may have changed while it was saved.
  draft.saved = { ...item, wireCfg: { ...item.wireCfg, wlanId: draft.ready?.wireCfg.wlanId } };
  return begin;
};

/** Deletes a Wi-Fi as a part of a larger change. */
export const endWifi = async ({ network, initState }: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<void> => {
  const { begun = {}, saved = initState } = draft;
  draft.begun = begun;
  await runStepsAndReport(begun, 'removal', async () => {
    const { wirelessList, lineNetList } = await readBusinesses(network);
    // Another user may have deleted the Wi-Fi. What belonged to it is deleted, too, unless others use it now.
    const now = findIn(inUse(wirelessList), saved.wireCfg) ?? { ...saved, key: '' };
    return (await wifiRemoval(network, now, inUse([...wirelessList, ...lineNetList]))).steps;
  });
};

export const removeWifi = (form: Omit<Form, 'isEdit'>, draft?: Draft): Promise<number> =>
  changeScene(form.network, () => endWifi(form, draft));
