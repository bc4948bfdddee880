import type { ChangeProgress } from '#/core/changes/runSteps';
import { type ReportedStep, runStepsAndReport } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import type { PortMarks } from '#/features/sceneConfig';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { checkItemParams, keepsAddresses } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import { portMarkOf } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { changeScene } from '#/model/scene/config/waitForDevices';
import { isPortIn } from '#/model/scene/needs/gatewayPorts';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { basicCheck, checkUnusedVlan } from '#/model/scene/smart/checks';
import { readPortVlans } from '#/model/scene/smart/gatewayMarks';
import { memberOf } from '#/model/scene/smart/memberPorts';
import { recordOf } from '#/model/scene/smart/vlanRecords';
import { deleteWiredSteps, saveWiredSteps } from '#/model/scene/smart/wiredWrites';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { inUse, readBusinesses } from '../area/readPlan';
import type { BusinessParams } from '../area/routes';
import { demandNoUnseenNeighbour, type Form, mergeChanges } from '../area/saveWifi';
import { markedPortsOf, markLanPorts, type PortChange, type PortEdits, portEditsOf, readOwnPorts } from './ownPorts';
import { withUnlisted } from './unlisted';

type Wired = SceneBusinessItem;
type WanVlans = BusinessParams['wanVlanList'];

const words = (key: string, params?: object) => I18n.t(`NetSceneSmart.${key}`, params);

/** Returns the names of the other businesses in a wired network's VLAN. They have to leave before it can be deleted. */
export const neighboursOf = ({ key, vlan }: Wired, allBusinesses: Wired[]): string[] =>
  allBusinesses.filter((business) => business.key !== key && business.vlan === vlan).map(nameOfBusiness);

/**
 * Returns why a wired network can't be saved as the user has edited it, or undefined if it can: its name, VLAN or
 * addresses may be in use. Only Wi-Fis may share its VLAN. `currentBusiness`: its entry in `allBusinesses`.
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
  const hasOldAddresses = keepsAddresses(item, currentBusiness);
  if (!hasOldAddresses && !basicCheck(item, vlans)) return words('repeatWithDefaultIp');

  const isUnused = ({ vlanId, networkType }: VlanPool) =>
    networkType === 'NO_USED' || !allBusinesses.some(({ vlan, ipRange }) => vlan === `${vlanId}` && !!ipRange.ipaddr);
  const unusedVlans = vlans.filter(
    (record) => !isDefaultVlan(record.vlanId) && `${record.vlanId}` !== currentBusiness?.vlan && isUnused(record),
  );
  // `checkItemParams` below compares the addresses of VLANs that a Wi-Fi or wired network uses.
  const vlanCheck = checkUnusedVlan(item, hasOldAddresses ? [] : unusedVlans);
  if (vlanCheck.code) return vlanCheck.msg;

  const options = { needSetIp: !!item.ipRange.ipaddr, wanVlanList, oldBusiness: currentBusiness };
  const otherBusinesses = allBusinesses.filter((business) => business !== currentBusiness);
  const otherWired = otherBusinesses.filter(({ workType }) => workType === 'lineNet');
  const wiredCheck = checkItemParams(item, otherWired, options);
  if (!wiredCheck.success) return wiredCheck.msg;
  const wifis = otherBusinesses.filter(({ workType }) => workType === 'wireless');
  const wifiCheck = checkItemParams(item, wifis, { ...options, canSameVlan: true });
  return wifiCheck.success ? undefined : wifiCheck.msg;
};

/** Lasts as long as the form. */
export type Draft = {
  /** How far the current change has come. */
  progress?: ChangeProgress;
  /** What the form has saved last. */
  saved?: { item: Wired; ports?: PortMarks; mayLackPorts?: boolean };
};

/** Finds a wired network by VLAN and name, because another one may have got the VLAN of a deleted one. */
const findIn = (allBusinesses: Wired[], { vlan, workName }: Wired) =>
  allBusinesses.find(
    (business) => business.workType === 'lineNet' && business.vlan === vlan && business.workName === workName,
  );

const readAllBusinesses = async (network: NetworkRecord) => {
  const { vlans, wirelessList, lineNetList } = await readBusinesses(network);
  return { vlans, allBusinesses: withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])) };
};

/**
 * Reads the ports of the switches and the gateway, and marks those that the wired network keeps or gets as its own.
 * `formPorts`: the ports as its form shows them. `vlan`: its current VLAN, missing for a new wired network.
 */
const readMarkedPorts = async (
  network: NetworkRecord,
  wiredNetwork: Wired,
  formPorts: PortMarks,
  portEdits: PortEdits,
  vlan?: string,
) => {
  const gatewaySn = gatewaySnOf(network);
  // Only a gateway ("ovra") has ports for wired networks itself, a command-line router doesn't.
  const usesLanPorts = getNetworkType(network) === 'ovra' && !!gatewaySn && formPorts.vuPortSelected.length > 0;
  const member = memberOf(wiredNetwork, wiredNetwork.workName, vlan);
  const loqDevList = await readOwnPorts(network, member, formPorts.loqDevList, portEdits);
  const portVlans = usesLanPorts ? await readPortVlans(network, gatewaySn) : [];
  const hasLanPorts = formPorts.vuPortSelected.map((_, position) => isPortIn(portVlans, Number(vlan), position));
  return { loqDevList, vuPortSelected: usesLanPorts ? markLanPorts(hasLanPorts, portEdits, member.mark) : [] };
};

/**
 * Returns the steps that save a new or edited wired network and its ports. They start from what the network has now, so
 * that changes by other users stay. Throws if the user's change conflicts with that, or if another user has deleted the
 * wired network. `initState`: the wired network when its form opened. `editedNetwork`: as the user wants it.
 * `allBusinesses`: the Wi-Fis and wired networks that exist now; `allItemList`: those that the user has seen.
 */
const planSteps = async (
  { network, isEdit, initState, allItemList }: Form,
  editedNetwork: Wired,
  ports: PortChange,
  wanVlanList: WanVlans,
): Promise<ReportedStep[]> => {
  const getsOtherVlan = !isEdit || editedNetwork.vlan !== initState.vlan;
  const portEdits = portEditsOf(ports, portMarkOf(initState));
  // This may take long, so it comes first.
  const oldVlan = isEdit ? initState.vlan : undefined;
  const markedPorts = await readMarkedPorts(network, editedNetwork, ports.after, portEdits, oldVlan);
  const [{ vlans, allBusinesses }, wanVlans] = await Promise.all([
    readAllBusinesses(network),
    wanVlanList ?? readWanVlans(network),
  ]);
  const currentNetwork = isEdit ? findIn(allBusinesses, initState) : undefined;
  if (isEdit && !currentNetwork) throw new Error(words('wifiGone', { ssid: initState.workName }));
  if (getsOtherVlan) demandNoUnseenNeighbour(editedNetwork, allBusinesses, allItemList);
  const newNetwork = currentNetwork ? mergeChanges(currentNetwork, initState, editedNetwork) : editedNetwork;
  const fault = faultOfWired(newNetwork, vlans, allBusinesses, currentNetwork, wanVlans);
  if (fault) throw new Error(fault);

  // Each VLAN's interface has a MAC of its own.
  const vuMac = recordOf(vlans, newNetwork.vlan)?.vuxLanMac ?? '';
  const networkWithMac: Wired = { ...newNetwork, ipRange: { ...newNetwork.ipRange, vuMac } };
  return saveWiredSteps(network, networkWithMac, currentNetwork, markedPorts, allBusinesses);
};

/**
 * Saves a wired network in the cloud, which configures the devices. Returns when that began, in seconds. `draft` lasts
 * as long as the form: after a failure, the next try goes on where the last one stopped.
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
  // After the first save, changes count from what was saved then. A removal that has failed may have taken the ports.
  const latestForm = saved ? { ...form, isEdit: true, initState: saved.item } : form;
  const latestPorts = { ...ports, before: saved?.ports ?? ports.before, mayLack: saved?.mayLackPorts };
  const wantedState = [item, [...markedPortsOf(ports.after, portMarkOf(item))]];
  const startedAt = await changeScene(form.network, () =>
    runStepsAndReport(progress, wantedState, () => planSteps(latestForm, item, latestPorts, wanVlanList)),
  );
  draft.saved = { item, ports: ports.after };
  return startedAt;
};

/** Deletes a wired network as a part of a larger change. */
export const endWired = async (form: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<void> => {
  const { network, initState } = form;
  const { progress = {}, saved } = draft;
  const savedItem = saved?.item ?? initState;
  draft.progress = progress;
  // If the VLAN is deleted, the network loses its ports.
  draft.saved = { ...saved, item: savedItem, mayLackPorts: true };
  await runStepsAndReport(progress, 'removal', async () => {
    const { allBusinesses } = await readAllBusinesses(network);
    // Another user may have deleted it. A new network in its VLAN stays.
    const item = findIn(allBusinesses, savedItem) ?? { ...savedItem, key: '' };
    return deleteWiredSteps(network, item, allBusinesses);
  });
};

/** Deletes a wired network. Returns the time from which the devices' commands count, in seconds. */
export const removeWired = (form: Omit<Form, 'isEdit'>, draft?: Draft): Promise<number> =>
  changeScene(form.network, () => endWired(form, draft));
