import type { ChangeProgress } from '#/core/changes/runSteps';
import { isHalfMade, runStepsAndReport } from '#/core/changes/runStepsAndReport';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { removeFormerFilters } from '#/model/clients/staFilter';
import { checkItemParams, keepsAddresses } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { changeScene } from '#/model/scene/config/waitForDevices';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { readSceneSsids } from '#/model/scene/smart/asking';
import { basicCheck, checkUnusedVlan } from '#/model/scene/smart/checks';
import { recordOf, transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import { deleteWifiSteps, saveWifiSteps } from '#/model/scene/smart/wirelessWrites';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { demandFreeNumber, mostSsids, whyNoMoreSsids } from '#/model/settings/ssidNumbers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { inUse, readBusinesses } from './readPlan';
import type { BusinessParams } from './routes';

type Wifi = SceneBusinessItem;

const words = (key: string, params?: object) => I18n.t(`NetSceneSmart.${key}`, params);

const isSameWifi = (business: Wifi, otherBusiness: Wifi) =>
  business.workType === otherBusiness.workType &&
  Number(business.wireCfg.wlanId) === Number(otherBusiness.wireCfg.wlanId);

type Rules = {
  /** The VLANs of the Internet lines, which no Wi-Fi may have. */
  wanVlanList?: { vlanId: number | string }[];
  /** The Wi-Fi may be in the default VLAN. */
  canSetVlan1?: boolean;
};

/** Throws if a Wi-Fi or wired network would share its VLAN with another one that the user has not seen there. */
export const demandNoUnseenNeighbour = ({ vlan }: Wifi, allBusinesses: Wifi[], seenBusinesses: Wifi[] = []) => {
  const otherBusiness = allBusinesses.find((business) => business.vlan === vlan);
  const isKnown = vlan === '1' || seenBusinesses.some((business) => business.vlan === vlan);
  if (!otherBusiness || isKnown) return;
  throw new Error(words('vlanTaken', { vlan, name: nameOfBusiness(otherBusiness) }));
};

/** Gives a Wi-Fi in the default VLAN the addresses of that VLAN. */
const withDefaultAddresses = (wifi: Wifi, vlans: VlanPool[]): Wifi => {
  if (wifi.vlan !== '1') return wifi;
  const { dhcpPosition, ...range } = transSceneIpConfig(vlans, wifi, wifi.dhcpPosition);
  return range.ipaddr ? { ...wifi, ipRange: range } : wifi;
};

/**
 * Returns why a Wi-Fi can't be saved as the user has edited it, or undefined if it can. Its addresses may overlap those
 * of another VLAN, its VLAN may belong to an Internet line, or another field may be wrong. Addresses that it had before
 * aren't compared again. `allBusinesses`: the Wi-Fis and wired networks that exist.
 */
export const faultOf = (wifi: Wifi, vlans: VlanPool[], allBusinesses: Wifi[], rules: Rules): string | undefined => {
  const oldWifi = allBusinesses.find((business) => isSameWifi(business, wifi));
  const hasOldAddresses = keepsAddresses(wifi, oldWifi);
  if (!hasOldAddresses && !basicCheck(wifi, vlans)) return words('repeatWithDefaultIp');

  const isUnused = ({ vlanId, networkType }: VlanPool) =>
    networkType === 'NO_USED' || !allBusinesses.some(({ vlan }) => vlan === `${vlanId}`);
  const unusedVlans = vlans.filter((record) => !isDefaultVlan(Number(record.vlanId)) && isUnused(record));
  // `checkItemParams` below compares the addresses of VLANs that a Wi-Fi or wired network uses.
  const vlansToCompare = wifi.vlan === '1' || hasOldAddresses ? [] : unusedVlans;
  const overlapCheck = checkUnusedVlan(wifi, vlansToCompare);
  if (overlapCheck.code) return overlapCheck.msg;

  // An existing VLAN without a pool may get its addresses from another device.
  const isExistingVlan = !!recordOf(vlans, wifi.vlan) || oldWifi?.vlan === wifi.vlan;
  const isServedElsewhere = isExistingVlan && !transSceneIpConfig(vlans, wifi).ipaddr;
  const needSetIp = wifi.vlan !== '1' && !isServedElsewhere;
  const otherBusinesses = allBusinesses.filter((business) => !isSameWifi(business, wifi));
  const options = { ...rules, canSameVlan: true, needSetIp, oldBusiness: oldWifi };
  const { success, msg } = checkItemParams(withDefaultAddresses(wifi, vlans), otherBusinesses, options);
  return success ? undefined : msg;
};

const shownRangeOf = ({ ipRange: { ipaddr, netMask, ipNum } }: Wifi) => ({ ipaddr, netMask, ipNum: `${ipNum}` });

/**
 * Returns a Wi-Fi or wired network as it is now, with the user's changes. Throws if another user has changed the same
 * fields of the Wi-Fi meanwhile, or has moved the network to another VLAN while this user has edited its addresses.
 * `before`: the network when its form opened. `after`: as the user wants it.
 */
export const mergeChanges = (current: Wifi, before: Wifi, after: Wifi): Wifi => {
  const { wireCfg, vlan, ipRange, dhcpPosition, ...otherChanges } = changedIn(after, before);
  // A VLAN and its addresses belong together.
  const hasNewAddresses = vlan !== undefined || ipRange !== undefined || dhcpPosition !== undefined;
  if (hasNewAddresses && vlan === undefined && current.vlan !== after.vlan) {
    throw new Error(words('movedAway', { name: nameOfBusiness(current), vlan: current.vlan }));
  }
  // The range is written as a whole. In the default VLAN, the form holds unused addresses instead of the current ones.
  if (hasNewAddresses && vlan === undefined && after.vlan !== '1')
    demandUnchanged(nameOfBusiness(current), shownRangeOf(current), shownRangeOf(before), shownRangeOf(after));
  const wifiChanges = wireCfg && changedIn(after.wireCfg, before.wireCfg);
  if (wifiChanges) demandUnchanged(nameOfBusiness(current), current.wireCfg, before.wireCfg, wifiChanges);
  return {
    ...current,
    ...otherChanges,
    ...(wifiChanges && ({ wireCfg: { ...current.wireCfg, ...wifiChanges } } satisfies Partial<SceneBusinessItem>)),
    ...(hasNewAddresses &&
      ({
        vlan: after.vlan,
        ipRange: after.ipRange,
        dhcpPosition: after.dhcpPosition,
      } satisfies Partial<SceneBusinessItem>)),
  };
};

/** Lasts as long as the form. */
export type Draft = {
  /** How far the current change has come. */
  progress?: ChangeProgress;
  /** What the change writes. */
  written?: Wifi;
  /** What the form has saved last. */
  saved?: Wifi;
};

/** Tells whether a form has sent anything, even in part. Then the user can also save the old values again. */
export const hasSent = (draft: { progress?: ChangeProgress; saved?: unknown }): boolean =>
  !!draft.saved || isHalfMade(draft);

/** `allItemList`: the businesses that the user has seen. */
export type Form = Pick<BusinessParams, 'network' | 'isEdit' | 'initState'> &
  Partial<Pick<BusinessParams, 'allItemList'>>;

/** A Wi-Fi before and after a change. A new one has no `oldWifi`. */
type Change = { oldWifi?: Wifi; newWifi: Wifi };

/** Finds a Wi-Fi by number and name, because another one may have got the number of a deleted one. */
const findIn = (wifis: Wifi[], { wlanId, ssidName }: Partial<Wifi['wireCfg']>) =>
  wifis.find(({ wireCfg }) => !!wlanId && Number(wireCfg.wlanId) === Number(wlanId) && wireCfg.ssidName === ssidName);

/** Returns the change of an existing Wi-Fi. Throws if another user has deleted it. */
const changeOfExisting = (wifis: Wifi[], initState: Wifi, item: Wifi): Change => {
  const currentWifi = findIn(wifis, initState.wireCfg);
  if (!currentWifi) throw new Error(words('wifiGone', { ssid: initState.wireCfg.ssidName }));
  const newWifi = mergeChanges(currentWifi, initState, item);
  // If the user has changed the limit, compare with the one that he saw.
  const { flowCfg } = newWifi.flowCfg === currentWifi.flowCfg ? currentWifi : initState;
  return { oldWifi: { ...currentWifi, flowCfg }, newWifi };
};

/** Gives a new Wi-Fi a free number. Throws if the network can't have another one. */
const changeOfNew = async (network: NetworkRecord, item: Wifi): Promise<Change> => {
  const takenNumbers = (await readSceneSsids(network)).map((ssid) => Number(ssid.wlanId));
  const fullReason = whyNoMoreSsids(network, takenNumbers.length);
  if (fullReason) throw new Error(fullReason);
  const wlanId = item.wireCfg.wlanId ?? demandFreeNumber(takenNumbers, mostSsids(network));
  if (!takenNumbers.includes(wlanId)) await removeFormerFilters(network, true, [wlanId]);
  return { newWifi: { ...item, wireCfg: { ...item.wireCfg, wlanId } } };
};

/**
 * Returns the steps that save a new or edited Wi-Fi, and the Wi-Fi as they write it. They start from what the network
 * has now, so that changes by other users stay. Throws if the user's change conflicts with that. `initState`: the Wi-Fi
 * when its form opened. `editedWifi`: as the user wants it. `allItemList`: the Wi-Fis and wired networks that he has
 * seen.
 */
const planSave = async ({ network, isEdit, initState, allItemList }: Form, editedWifi: Wifi, rules: Rules) => {
  const { vlans, wirelessList, lineNetList } = await readBusinesses(network);
  const wifis = inUse(wirelessList);
  const allBusinesses = [...wifis, ...inUse(lineNetList)];
  const getsOtherVlan = !isEdit || editedWifi.vlan !== initState.vlan;
  if (getsOtherVlan) demandNoUnseenNeighbour(editedWifi, allBusinesses, allItemList);
  const { oldWifi, newWifi } = isEdit
    ? changeOfExisting(wifis, initState, editedWifi)
    : await changeOfNew(network, editedWifi);
  const wanVlanList = rules.wanVlanList ?? (await readWanVlans(network));
  const fault = faultOf(newWifi, vlans, allBusinesses, { ...rules, wanVlanList });
  if (fault) throw new Error(fault);

  // Each VLAN's interface has a MAC of its own.
  const vuMac = recordOf(vlans, newWifi.vlan)?.vuxLanMac ?? '';
  const wifi = withDefaultAddresses({ ...newWifi, ipRange: { ...newWifi.ipRange, vuMac } }, vlans);
  return { steps: await saveWifiSteps(network, wifi, allBusinesses, oldWifi), wifi };
};

/**
 * Saves a new or edited Wi-Fi in the cloud, which configures the devices. Returns when that began, in seconds. `item`:
 * the Wi-Fi as the user wants it. `draft` lasts as long as the form: after a failure, the next try goes on where the
 * last one stopped.
 */
export const saveWifi = async (form: Form, item: Wifi, rules: Rules, draft: Draft): Promise<number> => {
  const { progress = {}, saved } = draft;
  draft.progress = progress;
  const planSteps = async () => {
    // A form that saves again edits what it has saved before, even if that was a new Wi-Fi.
    const latestForm = saved ? { ...form, isEdit: true, initState: saved } : form;
    const { steps, wifi } = await planSave(latestForm, item, rules);
    draft.written = wifi;
    return steps;
  };
  const startedAt = await changeScene(form.network, () => runStepsAndReport(progress, item, planSteps));
  // `planSave` has given a new Wi-Fi its number.
  draft.saved = { ...item, wireCfg: { ...item.wireCfg, wlanId: draft.written?.wireCfg.wlanId } };
  return startedAt;
};

/** Deletes a Wi-Fi as a part of a larger change. */
export const endWifi = async ({ network, initState }: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<void> => {
  const { progress = {}, saved = initState } = draft;
  draft.progress = progress;
  await runStepsAndReport(progress, 'removal', async () => {
    const { wirelessList, lineNetList } = await readBusinesses(network);
    // Another user may have deleted the Wi-Fi. What belonged to it is deleted, too, unless others use it now.
    const wifi = findIn(inUse(wirelessList), saved.wireCfg) ?? { ...saved, key: '' };
    return (await deleteWifiSteps(network, wifi, inUse([...wirelessList, ...lineNetList]))).steps;
  });
};

/** Deletes a Wi-Fi. Returns the time from which the devices' commands count, in seconds. */
export const removeWifi = (form: Omit<Form, 'isEdit'>, draft?: Draft): Promise<number> =>
  changeScene(form.network, () => endWifi(form, draft));
