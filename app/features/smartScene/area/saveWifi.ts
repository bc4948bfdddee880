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
import { lettingThrough } from '#/model/scene/smart/wifiAlong';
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

/** Whoever comes to a VLAN joins those whom he has seen there, and nobody who has come since. */
export const demandSeen = ({ vlan }: Wifi, all: Wifi[], seen: Wifi[] = []) => {
  const other = all.find((one) => one.vlan === vlan);
  const isKnown = vlan === '1' || seen.some((one) => one.vlan === vlan);
  if (other && !isKnown) throw new Error(words('vlanTaken', { vlan, name: nameOfBusiness(other) }));
};

/** In the network's own VLAN a Wi-Fi has that one's addresses. */
const settled = (item: Wifi, vlans: VlanPool[]): Wifi => {
  if (item.vlan !== '1') return item;
  const { dhcpPosition, ...range } = transSceneIpConfig(vlans, item, item.dhcpPosition);
  return range.ipaddr ? { ...item, ipRange: range } : item;
};

/** Why a Wi-Fi can't be set up beside the other businesses. */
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
  // Somebody else may give out the addresses of a VLAN.
  const isThere = !!recordOf(vlans, item.vlan) || was?.vlan === item.vlan;
  const isServed = isThere && !transSceneIpConfig(vlans, item).ipaddr;
  const options = { ...rules, canSameVlan: true, needSetIp: item.vlan !== '1' && !isServed, was };
  const { success, msg } = checkItemParams(settled(item, vlans), others, options);
  return success ? undefined : msg;
};

/** What the user has changed of a business, laid over what it is by now. `shown`: as its form began. */
export const changedOver = (now: Wifi, shown: Wifi, after: Wifi): Wifi => {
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

/** Lasts as long as the form: how far a change has come, what it writes, and what the form has saved. */
export type Draft = { begun?: ChangeProgress; ready?: Wifi; saved?: Wifi };

/** Whether a form has sent something, even if only in part: also who wants the old again has something to save. */
export const hasSent = (draft: { begun?: ChangeProgress; saved?: unknown }): boolean =>
  !!draft.saved || isHalfMade(draft);

/** `allItemList`: the businesses that the user has seen. */
export type Form = Pick<BusinessParams, 'network' | 'isEdit' | 'initState'> &
  Partial<Pick<BusinessParams, 'allItemList'>>;

/** What is to be written, and what is there of it already. */
type Change = { next: Wifi; before?: Wifi };

/** A number is given again when its Wi-Fi is deleted: only with its name it is the same one. */
const findIn = (wifis: Wifi[], { wlanId, ssidName }: Partial<Wifi['wireCfg']>) =>
  wifis.find(({ wireCfg }) => !!wlanId && Number(wireCfg.wlanId) === Number(wlanId) && wireCfg.ssidName === ssidName);

const edited = (wifis: Wifi[], initState: Wifi, item: Wifi): Change => {
  const before = findIn(wifis, initState.wireCfg);
  if (!before) throw new Error(words('wifiGone', { ssid: initState.wireCfg.ssidName }));
  const next = changedOver(before, initState, item);
  // What the user has switched off is what he saw.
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

/** `formerVlans`: where it has been since the form was opened; a new one was nowhere. */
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
  const way = lettingThrough(network, ready.wireCfg.ssidName, ready.vlan, isMoved);
  return { steps: await wifiSteps(network, ready, all, before, way), ready };
};

/** Sends a Wi-Fi to the cloud, which tells the devices. Gives the moment from which on their commands count. */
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
  // The number of a new one may have changed on the way.
  draft.saved = { ...item, wireCfg: { ...item.wireCfg, wlanId: draft.ready?.wireCfg.wlanId } };
  return begin;
};

/** Deletes it as a part of a change. */
export const endWifi = async ({ network, initState }: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<void> => {
  const { begun = {}, saved = initState } = draft;
  draft.begun = begun;
  await runStepsAndReport(begun, 'removal', async () => {
    const { wirelessList, lineNetList } = await readBusinesses(network);
    // Somebody else may have deleted it; what was its own may still be there, unless others use it by now.
    const now = findIn(inUse(wirelessList), saved.wireCfg) ?? { ...saved, key: '' };
    return (await wifiRemoval(network, now, inUse([...wirelessList, ...lineNetList]))).steps;
  });
};

export const removeWifi = (form: Omit<Form, 'isEdit'>, draft?: Draft): Promise<number> =>
  changeScene(form.network, () => endWifi(form, draft));
