import { Unanswered, unlessRefused } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { type ReportedStep, withLeftText } from '#/core/changes/runStepsAndReport';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { overlays } from '#/core/overlays';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { getVlanMode } from '#/services/switch/cloud/vlans';
import { isDefaultVlan } from '../config/cloudVlans';
import { wifiVlanName } from '../config/sceneDefaults';
import { sceneProgramKeyList } from '../sceneTables';
import { followChangeSteps, type Silence } from './addressesAlong';
import { readVlanPools, runAllSteps } from './asking';
import { hasOtherUse } from './businessesInVlans';
import { type MovedWifi, readVlanBusinesses, type VlanBusinesses, wifiChange } from './limits';
import { carryVlanSteps } from './memberPorts';
import { blockGuestsSteps } from './reach';
import { recordOf } from './vlanRecords';
import { changeVlanStep } from './vlanSteps';

/**
 * Tells the user which switches are offline, and so haven't got a new VLAN: no later page does. Those in plug-and-play
 * mode pass on every VLAN.
 */
const nameOfflineSwitches = async (network: NetworkRecord): Promise<void> => {
  const { deviceList } = await getDevicesList(network, true, { page: 1, perPage: 1000, workRole: 'switchLayer' });
  const names: string[] = [];
  for (const device of deviceList.filter(({ onlineStatus }) => onlineStatus === 'OFF')) {
    const mode = await callInTenant(network, () => getVlanMode(device.serialNumber));
    if (!mode.success || mode.data !== 'FOOL') names.push(getDeviceName(device));
  }
  if (!names.length) return;
  const message = I18n.t('netInfo.restartOffline', { names: listed(names) });
  const buttons = [{ text: I18n.t('common.confirm') }];
  overlays.show({ kind: 'alert', title: I18n.t('common.notice'), message, buttons });
};

/**
 * Makes the switches carry a Wi-Fi's VLAN to the access points; they always carry the default one. If the VLAN is new
 * to the Wi-Fi (`isNew`), this also names the switches that are offline. If the cloud refuses to read the switches, it
 * throws only for a new VLAN: a new password can still be saved.
 */
export const passVlanOn = async (network: NetworkRecord, ssid: string, vlan: string, isNew: boolean): Promise<void> => {
  if (isDefaultVlan(Number(vlan))) return;
  const throwNotPassed = (error: unknown) => {
    if (error instanceof Unanswered) throw error;
    throw new Error(sentences(I18n.t('NetSceneSmart.notPassedOn', { ssid }), reasonOf(error)));
  };
  const readSteps = () => carryVlanSteps(network, { vlan: Number(vlan) });
  const steps = await (isNew ? readSteps() : unlessRefused(readSteps)).catch(throwNotPassed);
  if (!steps) return;
  await runAllSteps(steps).catch(throwNotPassed);
  if (isNew) await nameOfflineSwitches(network);
};

/**
 * Returns the step that renames the VLAN of a Wi-Fi with it. Empty if the VLAN has another name than the Wi-Fi had, or
 * if something else uses it, too. The name is only a label, so the cloud may refuse it.
 */
const renameVlanSteps = async (network: NetworkRecord, { oldWifi, newWifi }: MovedWifi): Promise<ReportedStep[]> => {
  if (!oldWifi || !newWifi || oldWifi.name === newWifi.name || isDefaultVlan(Number(newWifi.vlan))) return [];
  const record = recordOf(await readVlanPools(network, true), newWifi.vlan);
  const hasItsName = record?.desc === wifiVlanName(oldWifi.name);
  if (!record || !hasItsName || hasOtherUse(record, { workType: 'wireless' })) return [];
  const newRecord = { ...record, desc: wifiVlanName(newWifi.name) };
  const changeName = changeVlanStep(network, newRecord, record, sceneProgramKeyList.base.key);
  const run = () =>
    changeName.run().catch((error) => {
      if (error instanceof Unanswered) throw error;
      console.log('the VLAN keeps its name', error);
    });
  return [{ ...changeName, run, leftText: '' }];
};

export type WifiChange = MovedWifi & { isGuests: boolean; wereGuests: boolean };

/** How far the settings that depend on a Wi-Fi have followed it, for a further attempt. It lasts as long as a form. */
export type DependentsProgress = {
  progress?: ChangeProgress;
  /** What was read before the Wi-Fi was first written: the cloud forgets a VLAN that nobody uses any more. */
  vlanBusinesses?: VlanBusinesses;
  /** The VLANs that were blocked for its guests. */
  blockedVlans?: string[];
  silence?: Silence;
};

/** Blocks the VLAN of a Wi-Fi for guests from other networks, and lifts the block of the VLAN that it has left. */
const blockGuests = async (
  network: NetworkRecord,
  { oldWifi, newWifi, isGuests, wereGuests }: WifiChange,
  state: DependentsProgress,
) => {
  // If only the name or password is new, a guests' VLAN that another user has opened stays open.
  const isChanged = oldWifi?.vlan !== newWifi?.vlan || isGuests !== wereGuests;
  if (!state.blockedVlans && !isChanged) return;
  const oldVlans = state.blockedVlans ?? (oldWifi && wereGuests ? [oldWifi.vlan] : []);
  const newVlans = newWifi && isGuests ? [newWifi.vlan] : [];
  // If this fails, the next attempt may find any of them blocked.
  state.blockedVlans = [...oldVlans, ...newVlans];
  await runAllSteps(blockGuestsSteps(network, oldVlans, newVlans));
  state.blockedVlans = newVlans;
};

/**
 * Adapts what depends on a Wi-Fi after it was saved or deleted:
 * - Its guests are kept out of other networks.
 * - The switches pass its VLAN on to the access points.
 * - The speed limit and other settings for its addresses follow it to another VLAN, or are deleted with it. Otherwise
 *   the next network with these addresses would get them.
 * - Its VLAN gets its new name.
 */
export const updateWifiDependents = async (
  network: NetworkRecord,
  change: WifiChange,
  state: DependentsProgress = {},
): Promise<void> => {
  state.progress ??= {};
  state.silence ??= {};
  const { progress, silence, vlanBusinesses } = state;
  const { oldWifi, newWifi } = change;
  const isMoved = oldWifi?.vlan !== newWifi?.vlan;
  const isRenamed = oldWifi?.name !== newWifi?.name;
  /** Is added to an error, and tells the user what hasn't followed the Wi-Fi. */
  const leftText = newWifi ? 'EditNetInfo.limitStays' : 'NetSceneSmart.restStays';
  await blockGuests(network, change, state).catch((error) => {
    throw withLeftText(newWifi && !(error instanceof Unanswered) ? 'EditNetInfo.notApart' : leftText, error);
  });
  // The Wi-Fi's clients need this first.
  if (newWifi) await passVlanOn(network, newWifi.name, newWifi.vlan, isMoved);

  const readAddressSteps = async () => {
    if (!isMoved && !isRenamed && !vlanBusinesses) return [];
    const businesses = await readVlanBusinesses(network, vlanBusinesses);
    const steps = await followChangeSteps(network, wifiChange(businesses, change), silence);
    return [...steps, ...(await renameVlanSteps(network, change))];
  };
  await runSteps(progress, newWifi, readAddressSteps).catch((error) => {
    const [failedStep]: ReportedStep[] = progress.steps?.remaining ?? [];
    throw withLeftText(failedStep?.leftText ?? leftText, error);
  });
};
