import type { ChangeProgress } from '#/core/changes/runSteps';
import { type ReportedStep, runStepsAndReport } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import type { PortMarks } from '#/features/sceneConfig';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { checkItemParams, keepsAddresses } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import { markOf } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { changeScene } from '#/model/scene/config/waitForDevices';
import { isIn } from '#/model/scene/needs/gatewayPorts';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { demandDone } from '#/model/scene/smart/asking';
import { basicCheck, checkUnusedVlan } from '#/model/scene/smart/checks';
import { readPortVlans } from '#/model/scene/smart/gatewayMarks';
import { initSmartSceneSwList } from '#/model/scene/smart/switchPanels';
import { recordOf } from '#/model/scene/smart/vlanRecords';
import { wiredRemoval, wiredSteps } from '#/model/scene/smart/wiredWrites';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { inUse, readBusinesses } from '../area/readPlan';
import type { BusinessParams } from '../area/routes';
import { demandSeen, type Form, mergeChanges } from '../area/saveWifi';
import { markLanPorts, markSwitchPorts, type PortChange, type PortWish, portsWith, wishOf } from './ownPorts';
import { withUnlisted } from './unlisted';

type Wired = SceneBusinessItem;
type WanVlans = BusinessParams['wanVlanList'];

const words = (key: string, params?: object) => I18n.t(`NetSceneSmart.${key}`, params);

/** Returns the names of other businesses in its VLAN, which have to leave before it can be deleted. */
export const keptBy = ({ key, vlan }: Wired, allBusinesses: Wired[]): string[] =>
  allBusinesses.filter((business) => business.key !== key && business.vlan === vlan).map(nameOfBusiness);

/**
 * Returns why a wired network conflicts with the others, or undefined. Wi-Fis may share its VLAN. `currentBusiness`: its entry in `allBusinesses`.
 */
export const faultOfWired = (
  item: Wired,
  vlans: VlanPool[],
  allBusinesses: Wired[],
  currentBusiness: Wired | undefined,
  wanVlanList: WanVlans,
): string | undefined => {
  // The list would show only one of two with the same name.
  const isNamesake = ({ workType, workName }: Wired) => workType === 'lineNet' && workName === item.workName;
  if (item.workName !== currentBusiness?.workName && allBusinesses.some(isNamesake)) return words('sameName');
  const hasOld = keepsAddresses(item, currentBusiness);
  if (!hasOld && !basicCheck(item, vlans)) return words('repeatWithDefaultIp');
  const hasAddresses = ({ vlanId }: VlanPool) =>
    allBusinesses.some(({ vlan, ipRange }) => vlan === `${vlanId}` && !!ipRange.ipaddr);
  const unused = vlans.filter(
    (vlanRecord) =>
      !isDefaultVlan(vlanRecord.vlanId) &&
      `${vlanRecord.vlanId}` !== currentBusiness?.vlan &&
      (vlanRecord.networkType === 'NO_USED' || !hasAddresses(vlanRecord)),
  );
  const clash = checkUnusedVlan(item, hasOld ? [] : unused);
  if (clash.code) return clash.msg;
  const options = { needSetIp: !!item.ipRange.ipaddr, wanVlanList, oldBusiness: currentBusiness };
  const beside = (workType: Wired['workType']) =>
    allBusinesses.filter((business) => business !== currentBusiness && business.workType === workType);
  const wired = checkItemParams(item, beside('lineNet'), options);
  const { success, msg } = wired.success
    ? checkItemParams(item, beside('wireless'), { ...options, canSameVlan: true })
    : wired;
  return success ? undefined : msg;
};

/** Lasts as long as the form. */
export type Draft = {
  /** How far the present change has come. */
  progress?: ChangeProgress;
  /** What the form has saved last. */
  saved?: { item: Wired; ports?: PortMarks; mayLackPorts?: boolean };
};

/** Finds a wired network by VLAN and name, because another one may have got the VLAN of a deleted one. */
const findIn = (allBusinesses: Wired[], { vlan, workName }: Wired) =>
  allBusinesses.find(
    (business) => business.workType === 'lineNet' && business.vlan === vlan && business.workName === workName,
  );

const readAll = async (network: NetworkRecord) => {
  const { vlans, wirelessList, lineNetList } = await readBusinesses(network);
  return { vlans, all: withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])) };
};

const readMarks = async (network: NetworkRecord, item: Wired, shown: PortMarks, wish: PortWish, vlan?: string) => {
  const sn = gatewaySnOf(network);
  const hasLanPorts = getNetworkType(network) === 'ovra' && !!sn && shown.vuPortSelected.length > 0;
  const [switches, table] = await Promise.all([
    shown.loqDevList.length ? initSmartSceneSwList(network, true, []).then(demandDone) : undefined,
    hasLanPorts ? readPortVlans(network, sn) : [],
  ]);
  const inVlan = shown.vuPortSelected.map((_, position) => isIn(table, Number(vlan), position));
  return {
    loqDevList: markSwitchPorts(switches?.loqDevList ?? [], wish, item.keyId, vlan),
    vuPortSelected: hasLanPorts ? markLanPorts(inVlan, wish, markOf(item)) : [],
  };
};

const settle = async (
  { network, isEdit, initState, allItemList }: Form,
  item: Wired,
  ports: PortChange,
  wanVlanList: WanVlans,
): Promise<ReportedStep[]> => {
  const [{ vlans, all }, wans] = await Promise.all([readAll(network), wanVlanList ?? readWanVlans(network)]);
  const before = isEdit ? findIn(all, initState) : undefined;
  if (isEdit && !before) throw new Error(words('wifiGone', { ssid: initState.workName }));
  if (!isEdit || item.vlan !== initState.vlan) demandSeen(item, all, allItemList);
  const nextBusiness = before ? mergeChanges(before, initState, item) : item;
  const fault = faultOfWired(nextBusiness, vlans, all, before, wans);
  if (fault) throw new Error(fault);

  const marks = await readMarks(network, nextBusiness, ports.current, wishOf(ports, markOf(initState)), before?.vlan);
  // Each VLAN's interface has a MAC of its own.
  const vuMac = recordOf(vlans, nextBusiness.vlan)?.vuxLanMac ?? '';
  const ready = { ...nextBusiness, ipRange: { ...nextBusiness.ipRange, vuMac } };
  return wiredSteps(network, ready, before, marks, all);
};

/**
 * Saves a wired network in the cloud, which configures the devices. Returns the time from which their commands count, in seconds.
 */
export const saveWired = async (
  form: Form,
  item: Wired,
  ports: PortChange,
  wanVlanList: WanVlans,
  draft: Draft,
): Promise<number> => {
  const { progress = {}, saved } = draft;
  draft.progress = progress;
  const work = async () => {
    const from = saved ? { ...form, isEdit: true, initState: saved.item } : form;
    const change = { ...ports, before: saved?.ports ?? ports.before, mayLack: saved?.mayLackPorts };
    return settle(from, item, change, wanVlanList);
  };
  const wish = [item, [...portsWith(ports.current, markOf(item))]];
  const begin = await changeScene(form.network, () => runStepsAndReport(progress, wish, work));
  draft.saved = { item, ports: ports.current };
  return begin;
};

/** Deletes a wired network as a part of a larger change. */
export const endWired = async (form: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<void> => {
  const { network, initState } = form;
  const { progress = {}, saved } = draft;
  const shownBusiness = saved?.item ?? initState;
  draft.progress = progress;
  // If the VLAN is deleted, the network loses its ports.
  draft.saved = { ...saved, item: shownBusiness, mayLackPorts: true };
  await runStepsAndReport(progress, 'removal', async () => {
    const { all } = await readAll(network);
    // Another user may have deleted it. A new network in its VLAN stays.
    return wiredRemoval(network, findIn(all, shownBusiness) ?? { ...shownBusiness, key: '' }, all);
  });
};

export const removeWired = (form: Omit<Form, 'isEdit'>, draft?: Draft): Promise<number> =>
  changeScene(form.network, () => endWired(form, draft));
