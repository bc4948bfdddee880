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

const isSame = (business: Wifi, otherBusiness: Wifi) =>
  business.workType === otherBusiness.workType &&
  Number(business.wireCfg.wlanId) === Number(otherBusiness.wireCfg.wlanId);

type Rules = { wanVlanList?: { vlanId: number | string }[]; canSetVlan1?: boolean };

/** Throws if a business would share its VLAN with one that the user has not seen there. */
export const demandSeen = ({ vlan }: Wifi, allBusinesses: Wifi[], seenBusinesses: Wifi[] = []) => {
  const otherBusiness = allBusinesses.find((business) => business.vlan === vlan);
  const isKnown = vlan === '1' || seenBusinesses.some((business) => business.vlan === vlan);
  if (otherBusiness && !isKnown) throw new Error(words('vlanTaken', { vlan, name: nameOfBusiness(otherBusiness) }));
};

/** Gives a Wi-Fi in the default VLAN the addresses of that VLAN. */
const settled = (item: Wifi, vlans: VlanPool[]): Wifi => {
  if (item.vlan !== '1') return item;
  const { dhcpPosition, ...range } = transSceneIpConfig(vlans, item, item.dhcpPosition);
  return range.ipaddr ? { ...item, ipRange: range } : item;
};

/** Returns why a Wi-Fi conflicts with the other businesses, or undefined. */
export const faultOf = (item: Wifi, vlans: VlanPool[], allBusinesses: Wifi[], rules: Rules): string | undefined => {
  const oldBusiness = allBusinesses.find((business) => isSame(business, item));
  const hasOld = keepsAddresses(item, oldBusiness);
  if (!hasOld && !basicCheck(item, vlans)) return words('repeatWithDefaultIp');
  const isBusiness = ({ vlanId }: VlanPool) => allBusinesses.some(({ vlan }) => vlan === `${vlanId}`);
  const unused = vlans.filter(
    (vlanRecord) =>
      !isDefaultVlan(Number(vlanRecord.vlanId)) && (vlanRecord.networkType === 'NO_USED' || !isBusiness(vlanRecord)),
  );
  const clash = checkUnusedVlan(item, item.vlan === '1' || hasOld ? [] : unused);
  if (clash.code) return clash.msg;
  const otherBusinesses = allBusinesses.filter((otherBusiness) => !isSame(otherBusiness, item));
  // An existing VLAN without a pool may get its addresses from another device.
  const isThere = !!recordOf(vlans, item.vlan) || oldBusiness?.vlan === item.vlan;
  const isServed = isThere && !transSceneIpConfig(vlans, item).ipaddr;
  const options = { ...rules, canSameVlan: true, needSetIp: item.vlan !== '1' && !isServed, oldBusiness };
  const { success, msg } = checkItemParams(settled(item, vlans), otherBusinesses, options);
  return success ? undefined : msg;
};

/** Applies the user's changes to the business as it is now. `shownBusiness`: the business when its form opened. */
export const mergeChanges = (currentBusiness: Wifi, shownBusiness: Wifi, after: Wifi): Wifi => {
  const { wireCfg, vlan, ipRange, dhcpPosition, ...rest } = changedIn(after, shownBusiness);
  // A VLAN and its addresses belong together.
  const isMoved = [vlan, ipRange, dhcpPosition].some((one) => one !== undefined);
  if (isMoved && vlan === undefined && currentBusiness.vlan !== after.vlan) {
    throw new Error(words('movedAway', { name: nameOfBusiness(currentBusiness), vlan: currentBusiness.vlan }));
  }
  const wifi = wireCfg && changedIn(after.wireCfg, shownBusiness.wireCfg);
  if (wifi) demandUnchanged(nameOfBusiness(currentBusiness), currentBusiness.wireCfg, shownBusiness.wireCfg, wifi);
  return {
    ...currentBusiness,
    ...rest,
    ...(wifi && { wireCfg: { ...currentBusiness.wireCfg, ...wifi } }),
    ...(isMoved && { vlan: after.vlan, ipRange: after.ipRange, dhcpPosition: after.dhcpPosition }),
  };
};

/** Lasts as long as the form. */
export type Draft = {
  /** How far the present change has come. */
  progress?: ChangeProgress;
  /** What the change writes. */
  ready?: Wifi;
  /** What the form has saved last. */
  saved?: Wifi;
};

/** Tells whether a form has sent anything, even in part. Then the user can also save the old values again. */
export const hasSent = (draft: { progress?: ChangeProgress; saved?: unknown }): boolean =>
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
  const nextBusiness = mergeChanges(before, initState, item);
  // If the user has changed the limit, compare with the one that he saw.
  const { flowCfg } = nextBusiness.flowCfg === before.flowCfg ? before : initState;
  return { next: nextBusiness, before: { ...before, flowCfg } };
};

const added = async (network: NetworkRecord, item: Wifi): Promise<Change> => {
  const taken = (await readSceneSsids(network)).map((ssid) => Number(ssid.wlanId));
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
  const allBusinesses = [...wifis, ...inUse(lineNetList)];
  if (!isEdit || item.vlan !== initState.vlan) demandSeen(item, allBusinesses, allItemList);
  const { next, before } = isEdit ? edited(wifis, initState, item) : await added(network, item);
  const wanVlanList = rules.wanVlanList ?? (await readWanVlans(network));
  const fault = faultOf(next, vlans, allBusinesses, { ...rules, wanVlanList });
  if (fault) throw new Error(fault);
  // Each VLAN's interface has a MAC of its own.
  const vuMac = recordOf(vlans, next.vlan)?.vuxLanMac ?? '';
  const ready = settled({ ...next, ipRange: { ...next.ipRange, vuMac } }, vlans);
  const isMoved = !formerVlans.length || formerVlans.some((vlan) => vlan !== ready.vlan);
  const way = passVlanStep(network, ready.wireCfg.ssidName, ready.vlan, isMoved);
  return { steps: await wifiSteps(network, ready, allBusinesses, before, way), ready };
};

/** Saves a Wi-Fi in the cloud, which configures the devices. Returns the time from which their commands count, in seconds. */
export const saveWifi = async (form: Form, item: Wifi, rules: Rules, draft: Draft): Promise<number> => {
  const { progress = {}, saved } = draft;
  draft.progress = progress;
  const formerVlans = form.isEdit ? [form.initState, ...(saved ? [saved] : [])].map(({ vlan }) => vlan) : [];
  const work = async () => {
    const current = saved ? { ...form, isEdit: true, initState: saved } : form;
    const { steps, ready } = await settle(current, item, rules, formerVlans);
    draft.ready = ready;
    return steps;
  };
  const begin = await changeScene(form.network, () => runStepsAndReport(progress, item, work));
  // The number of a new Wi-Fi may have changed while it was saved.
  draft.saved = { ...item, wireCfg: { ...item.wireCfg, wlanId: draft.ready?.wireCfg.wlanId } };
  return begin;
};

/** Deletes a Wi-Fi as a part of a larger change. */
export const endWifi = async ({ network, initState }: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<void> => {
  const { progress = {}, saved = initState } = draft;
  draft.progress = progress;
  await runStepsAndReport(progress, 'removal', async () => {
    const { wirelessList, lineNetList } = await readBusinesses(network);
    // Another user may have deleted the Wi-Fi. What belonged to it is deleted, too, unless others use it now.
    const currentBusiness = findIn(inUse(wirelessList), saved.wireCfg) ?? { ...saved, key: '' };
    return (await wifiRemoval(network, currentBusiness, inUse([...wirelessList, ...lineNetList]))).steps;
  });
};

export const removeWifi = (form: Omit<Form, 'isEdit'>, draft?: Draft): Promise<number> =>
  changeScene(form.network, () => endWifi(form, draft));
