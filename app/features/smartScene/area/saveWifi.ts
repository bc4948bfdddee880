import { changedIn } from '#/core/helpers/changedIn';
import { getTimeStamp } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { freeNumber } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { demandDone, readSsids } from '#/model/scene/smart/asking';
import { basicCheck, checkUnusedVlan } from '#/model/scene/smart/checks';
import { passOnSwitches } from '#/model/scene/smart/memberPorts';
import { recordOf, transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import { deleteSmartSceneWireless, setSmartSceneWireless } from '#/model/scene/smart/wirelessWrites';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { inUse, readBusinesses } from './readPlan';
import type { BusinessParams } from './routes';

type Wifi = SceneBusinessItem;

const words = (key: string, params?: object) => I18n.t(`NetSceneSmart.${key}`, params);

/** Wi-Fis in one VLAN share its name. */
export const nameOfBusiness = ({ workType, workName, wireCfg }: Wifi): string =>
  workType === 'wireless' ? wireCfg.ssidName : workName;

const isSame = (one: Wifi, other: Wifi) =>
  one.workType === other.workType && Number(one.wireCfg.wlanId) === Number(other.wireCfg.wlanId);

type Rules = { wanVlanList?: { vlanId: number | string }[]; canSetVlan1?: boolean };

/** In the network's own VLAN a Wi-Fi has that one's addresses. */
const settled = (item: Wifi, vlans: VlanPool[]): Wifi => {
  if (item.vlan !== '1') return item;
  const { dhcpPosition, ...range } = transSceneIpConfig(vlans, item, item.dhcpPosition);
  return range.ipaddr ? { ...item, ipRange: range } : item;
};

/** Why a Wi-Fi can't be set up beside the other businesses. */
export const faultOf = (item: Wifi, vlans: VlanPool[], all: Wifi[], rules: Rules): string | undefined => {
  if (!basicCheck(item, vlans)) return words('repeatWithDefaultIp');
  const isBusiness = ({ vlanId }: VlanPool) => all.some(({ vlan }) => vlan === `${vlanId}`);
  const unused = vlans.filter(
    (one) => !isDefaultVlan(Number(one.vlanId)) && (one.networkType === 'NO_USED' || !isBusiness(one)),
  );
  const clash = checkUnusedVlan(item, unused);
  if (clash.code) return clash.msg;
  const others = all.filter((other) => !isSame(other, item));
  // Somebody else may give out the addresses of a VLAN.
  const isThere = !!recordOf(vlans, item.vlan) || all.some((one) => isSame(one, item) && one.vlan === item.vlan);
  const isServed = isThere && !transSceneIpConfig(vlans, item).ipaddr;
  const options = { ...rules, canSameVlan: true, needSetIp: item.vlan !== '1' && !isServed };
  const { success, msg } = checkItemParams(settled(item, vlans), others, options);
  return success ? undefined : msg;
};

const changed = <T extends object>(shown: T[], after: T): Partial<T> =>
  Object.assign({}, ...shown.map((before) => changedIn(after, before)));

/**
 * What the user has changed of a business, laid over what it is by now. `shown`: as its form began, and as each try that
 * broke off would have had it.
 */
export const changedOver = (now: Wifi, shown: Wifi[], after: Wifi): Wifi => {
  const { wireCfg, vlan, ipRange, dhcpPosition, ...rest } = changed(shown, after);
  // A VLAN and its addresses belong together.
  const isMoved = [vlan, ipRange, dhcpPosition].some((one) => one !== undefined);
  if (isMoved && vlan === undefined && now.vlan !== after.vlan) {
    throw new Error(words('movedAway', { name: nameOfBusiness(now), vlan: now.vlan }));
  }
  const wifis = shown.map((before) => before.wireCfg);
  return {
    ...now,
    ...rest,
    ...(wireCfg && { wireCfg: { ...now.wireCfg, ...changed(wifis, after.wireCfg) } }),
    ...(isMoved && { vlan: after.vlan, ipRange: after.ipRange, dhcpPosition: after.dhcpPosition }),
  };
};

/** Lasts as long as the form: a Wi-Fi that was made in part is finished by the next try, and not made twice. */
export type Draft = {
  wlanId?: number;
  /** What a try that broke off may have called it. */
  names?: string[];
  /** What the user wanted then. */
  asked?: Wifi[];
};

type Form = Pick<BusinessParams, 'network' | 'isEdit' | 'initState'>;

/** What is to be written, and what is there of it already. */
type Change = { next: Wifi; before?: Wifi };

/** A number is given again when its Wi-Fi is deleted: only with its name it is the same one. */
const findIn = (wifis: Wifi[], { wlanId, ssidName }: Partial<Wifi['wireCfg']>, { names = [] }: Draft) =>
  wifis.find(
    ({ wireCfg }) =>
      !!wlanId && Number(wireCfg.wlanId) === Number(wlanId) && [ssidName, ...names].includes(wireCfg.ssidName),
  );

const edited = (wifis: Wifi[], initState: Wifi, item: Wifi, draft: Draft): Change => {
  const before = findIn(wifis, initState.wireCfg, draft);
  if (!before) throw new Error(words('wifiGone', { ssid: initState.wireCfg.ssidName }));
  const next = changedOver(before, [initState, ...(draft.asked ?? [])], item);
  // What the user has switched off is what he saw.
  const { flowCfg } = next.flowCfg === before.flowCfg ? before : initState;
  return { next, before: { ...before, flowCfg } };
};

const added = async (wifis: Wifi[], network: NetworkRecord, item: Wifi, draft: Draft): Promise<Change> => {
  const { wireCfg } = item;
  const begun = findIn(wifis, { ...wireCfg, wlanId: wireCfg.wlanId || draft.wlanId }, draft);
  if (begun) {
    const { wlanId } = begun.wireCfg;
    return { next: { ...item, key: begun.key, wireCfg: { ...wireCfg, wlanId } }, before: begun };
  }
  if (wireCfg.wlanId) return { next: item };
  const ssids = await readSsids(network);
  draft.wlanId = freeNumber(ssids.map(({ wlanId }) => Number(wlanId)));
  return { next: { ...item, wireCfg: { ...wireCfg, wlanId: draft.wlanId } } };
};

/** Switches on the way to the access points may not know its VLAN yet. */
const passOn = (network: NetworkRecord, { vlan, wireCfg: { ssidName: ssid } }: Wifi) =>
  passOnSwitches(network, { vlan: Number(vlan) }).catch((error) => {
    console.log('the switches do not pass on', ssid, error);
    throw new Error(words('notPassedOn', { ssid }));
  });

/** Sends a Wi-Fi to the cloud, which tells the devices. Gives the moment from which on their commands count. */
export const saveWifi = async (form: Form, item: Wifi, rules: Rules, draft: Draft): Promise<number> => {
  const { network, isEdit, initState } = form;
  const { vlans, wirelessList, lineNetList } = await readBusinesses(network);
  const wifis = inUse(wirelessList);
  const all = [...wifis, ...inUse(lineNetList)];
  const { next, before } = isEdit ? edited(wifis, initState, item, draft) : await added(wifis, network, item, draft);
  const fault = faultOf(next, vlans, all, rules);
  if (fault) throw new Error(fault);

  // Each VLAN's interface has a MAC of its own.
  const vuMac = recordOf(vlans, next.vlan)?.vuxLanMac ?? '';
  const ready = settled({ ...next, ipRange: { ...next.ipRange, vuMac } }, vlans);
  const begin = getTimeStamp();
  draft.names = [...(draft.names ?? []), ready.wireCfg.ssidName];
  draft.asked = [...(draft.asked ?? []), item];
  demandDone(await setSmartSceneWireless(network, ready, all, before));
  const isInNewVlan = !isEdit || initState.vlan !== ready.vlan;
  if (isInNewVlan && !isDefaultVlan(Number(ready.vlan))) await passOn(network, ready);
  return begin;
};

export const removeWifi = async ({ network, initState }: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<number> => {
  const { wirelessList, lineNetList } = await readBusinesses(network);
  const begin = getTimeStamp();
  // Somebody else may have deleted it; what was its own may still be there, unless others use it by now.
  const now = findIn(inUse(wirelessList), initState.wireCfg, draft) ?? { ...initState, key: '' };
  demandDone(await deleteSmartSceneWireless(network, now, inUse([...wirelessList, ...lineNetList])));
  return begin;
};
