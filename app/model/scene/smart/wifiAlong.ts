import { Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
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
import { collectPortsOf } from '../config/readiness';
import { wifiVlanName } from '../config/sceneDefaults';
import { sceneProgramKeyList } from '../sceneTables';
import { followChangeSteps, type Silence } from './addressesAlong';
import { readVlanPools, runAllSteps, tryAll } from './asking';
import { hasOtherUse } from './businessesInVlans';
import { type MovedWifi, readVlanBusinesses, type VlanBusinesses, wifiChange } from './limits';
import { carryVlanSteps } from './memberPorts';
import { blockGuestsSteps } from './reach';
import { recordOf } from './vlanRecords';
import { restoreVlanStep, writeVlanStep } from './vlanSteps';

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

/** A second try in the same save starts from the ports that were collected for the first. */
const SAVE_MS = 30000;

/**
 * Returns the step that makes the switches carry a Wi-Fi's VLAN to the access points, or undefined for the default
 * VLAN, which they always carry. For a new VLAN (`isNew`), `run` also names the switches that are offline. If the
 * switches can't be read, it throws for a new VLAN, else returns false: a new password can still be saved.
 */
export const passVlanStep = (network: NetworkRecord, ssid: string, vlan: string, isNew: boolean): Step | undefined => {
  if (isDefaultVlan(Number(vlan))) return undefined;
  const throwNotPassed = (error: unknown) => {
    if (error instanceof Unanswered) throw error;
    throw new Error(sentences(I18n.t('NetSceneSmart.notPassedOn', { ssid }), reasonOf(error)));
  };
  let collectedAt = Number.NEGATIVE_INFINITY;
  const collectOnce: typeof collectPortsOf = async (...args) => {
    if (performance.now() - collectedAt < SAVE_MS) return false;
    collectedAt = performance.now();
    return collectPortsOf(...args);
  };
  const run = async () => {
    const steps = await carryVlanSteps(network, { vlan: Number(vlan) }, collectOnce).catch((error) =>
      isNew ? throwNotPassed(error) : undefined,
    );
    if (!steps) return false;
    await runAllSteps(steps).catch(throwNotPassed);
    if (isNew) await nameOfflineSwitches(network);
    return true;
  };
  return { run };
};

/**
 * Puts the step that makes switches carry a Wi-Fi's VLAN (`passVlan`) before the other steps, because clients need it
 * at once. If it fails, the others still run, and it is tried again at the end. If one of them fails too, the user
 * reads both errors.
 */
export const passVlanFirst = (passVlan: Step | undefined, steps: ReportedStep[]): ReportedStep[] => {
  if (!passVlan) return steps;
  let firstError: Error | undefined;
  /** The switches couldn't be read, but the Wi-Fi isn't new: that is no error yet. */
  let isUnread = false;
  const tryToPass = async () => {
    const isRead = await passVlan.run().catch((error) => {
      if (error instanceof Unanswered) throw error;
      firstError = error;
    });
    isUnread = isRead === false;
  };
  const sayBoth = (error: Error) => {
    if (error instanceof Unanswered || !firstError) throw error;
    throw new Error(sentences(reasonOf(error), firstError.message));
  };
  return [
    { run: tryToPass },
    ...steps.map((step) => ({ ...step, run: () => step.run().catch(sayBoth) })),
    { run: async () => (firstError || isUnread) && passVlan.run(), leftText: '' },
  ];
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
  const program = sceneProgramKeyList.base.key;
  const writeName = writeVlanStep(network, newRecord, program, record);
  const run = () =>
    writeName.run().catch((error) => {
      if (error instanceof Unanswered) throw error;
      console.log('the VLAN keeps its name', error);
    });
  return [{ ...writeName, run, undo: restoreVlanStep(network, record, program, newRecord), leftText: '' }];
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

  const readAddressSteps = async () => {
    if (!isMoved && !isRenamed && !vlanBusinesses) return [];
    const businesses = await readVlanBusinesses(network, vlanBusinesses);
    const steps = await followChangeSteps(network, wifiChange(businesses, change), silence);
    return [...steps, ...(await renameVlanSteps(network, change))];
  };
  const passVlan = newWifi && passVlanStep(network, newWifi.name, newWifi.vlan, isMoved);
  /**
   * Makes the switches pass on the VLAN, which the clients need in any case. Then throws `error`, with what else
   * failed.
   */
  const passVlanAndThrow = (error: unknown) => tryAll([async () => passVlan?.run(), () => Promise.reject(error)]);
  const readSteps = async () => {
    const steps = await readAddressSteps().catch(passVlanAndThrow);
    return passVlanFirst(passVlan, steps ?? []);
  };
  await runSteps(progress, newWifi, readSteps).catch((error) => {
    const [failedStep]: ReportedStep[] = progress.steps?.remaining ?? [];
    throw withLeftText(failedStep?.leftText ?? leftText, error);
  });
};
