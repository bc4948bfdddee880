import { Refused } from '#/core/changes/ensureSuccess';
import { addLeftText, type ReportedStep } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { hasGuestPages } from '#/model/settings/guestPage';
import { takePosterAndPageAlong } from '#/model/settings/posterAndPage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SceneSsidConf } from '#/services/cloud/smartSceneNetworks';
import { GUEST_WLAN_ID } from '../config/initNewItem';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneProgramKeyList } from '../sceneTables';
import { followChangeSteps } from './addressesAlong';
import { readVlanPools } from './asking';
import { businessChange, businessDeletion } from './businessChange';
import { type BusinessInVlan, hasOtherUse, otherBusinessesIn } from './businessesInVlans';
import { blockVlansSteps, unblockVlansSteps } from './reach';
import { addSsidStep, changeSsidStep, deleteSsidStep, lacksPassword, readOwnSsid, ssidOf } from './ssidSteps';
import { demandVlan, joinVlanSteps } from './vlanPools';
import { recordOf } from './vlanRecords';
import { deleteVlanSteps } from './vlanSteps';
import { passVlanOn } from './wifiAlong';

const program = sceneProgramKeyList.base.key;

/**
 * Returns the step that lets the guest page follow its Wi-Fi to another name. A new Wi-Fi doesn't get the page or
 * the poster of a deleted one.
 */
const pageSteps = (network: NetworkRecord, newSsid: SceneSsidConf, oldSsid?: SceneSsidConf): ReportedStep[] => {
  if (oldSsid && (!hasGuestPages(network) || newSsid.ssidName === oldSsid.ssidName)) return [];
  const movePageTo = (ssidName: string) =>
    takePosterAndPageAlong(network, { ...newSsid, ssidName }, !oldSsid && newSsid.wlanId !== GUEST_WLAN_ID);
  const step = { run: () => movePageTo(newSsid.ssidName), leftText: '' };
  // The name that the page has can't be read, so it counts as begun.
  return oldSsid ? [{ ...step, isBegun: async () => true, undo: { run: () => movePageTo(oldSsid.ssidName) } }] : [step];
};

/**
 * Throws if another user has taken the Wi-Fi's number, or if saving would open it to everybody because its password is
 * unread.
 */
const demandWritableSsid = async (
  network: NetworkRecord,
  { wlanId, ssidName, password }: SceneSsidConf,
  oldName?: string,
) => {
  const currentSsid = await readOwnSsid(network, wlanId, [ssidName, oldName]);
  if (!password && currentSsid && lacksPassword(currentSsid)) {
    throw new Refused(I18n.t('pageSceneConfig.passwordUnread', { name: ssidName }));
  }
};

/**
 * Returns the steps that save a project's Wi-Fi: its VLAN and addresses, its name and password, its speed limit, and
 * the isolation of guests. Throws if the network can't take its VLAN, if another user has taken the Wi-Fi's number, or
 * if its password is unread. `before`: the Wi-Fi before the user's change; undefined if it is new.
 */
export const saveWifiSteps = async (
  network: NetworkRecord,
  item: SceneBusinessItem,
  allBusinesses: BusinessInVlan[] = [],
  before?: Partial<SceneBusinessItem>,
): Promise<ReportedStep[]> => {
  const { vlan, wireCfg } = before ?? {};
  const newSsid = ssidOf(item);
  const oldSsid = vlan && wireCfg ? ssidOf({ vlan, wireCfg }) : undefined;
  await demandVlan(network, item);
  await demandWritableSsid(network, newSsid, wireCfg?.ssidName);

  const { enter, leave, ...subnets } = await joinVlanSteps(
    network,
    { newBusiness: item, oldBusiness: before, allBusinesses },
    program,
  );
  const reachChange = { allBusinesses, oldBusiness: vlan ? { ...item, ...before } : undefined, newBusiness: item };
  const blocks = await blockVlansSteps(network, reachChange);
  const unblocks = await unblockVlansSteps(network, reachChange);
  const followingSteps = await followChangeSteps(network, businessChange(subnets, item, before, allBusinesses));
  return [
    ...enter,
    // The VLAN is blocked before guests are in it: if that is refused, the user may give up.
    ...blocks,
    oldSsid ? changeSsidStep(network, newSsid, oldSsid) : addSsidStep(network, newSsid),
    // If one of these steps fails, the user reads that the Wi-Fi itself is saved. Its clients may get their addresses only
    // with the first ones, so these don't wait for the switches.
    ...addLeftText('EditNetInfo.limitStays', leave),
    { run: () => passVlanOn(network, newSsid.ssidName, item.vlan, vlan !== item.vlan), leftText: '' },
    ...addLeftText('EditNetInfo.limitStays', [...unblocks, ...followingSteps]),
    ...pageSteps(network, newSsid, oldSsid),
  ];
};

/**
 * Returns the steps that delete a project's Wi-Fi, and its VLAN unless something else uses that. Further steps
 * adapt what was set for the Wi-Fi: the VLAN's isolation, speed limits, routes and blocked applications. `deletesVlan`:
 * whether the VLAN is to be deleted, too.
 */
export const deleteWifiSteps = async (
  network: NetworkRecord,
  item: SceneBusinessItem,
  allBusinesses: BusinessInVlan[] = [],
): Promise<{ steps: ReportedStep[]; deletesVlan: boolean }> => {
  const vlans = await readVlanPools(network, true);
  const record = recordOf(vlans, item.vlan);
  const isShared =
    otherBusinessesIn(item.vlan, item, allBusinesses).length > 0 || (!!record && hasOtherUse(record, item));
  const ssid = ssidOf(item);
  const currentSsid = await readOwnSsid(network, ssid.wlanId, [ssid.ssidName]);

  const vlanDeletion = isShared ? [] : deleteVlanSteps(network, record, program);
  const endedVlan = vlanDeletion.length ? record : undefined;
  const unblocks = await unblockVlansSteps(network, { allBusinesses, oldBusiness: item });
  const followingSteps = await followChangeSteps(network, businessDeletion(item, allBusinesses, vlans, endedVlan));
  const steps = [
    deleteSsidStep(network, ssid, currentSsid),
    ...addLeftText('NetSceneSmart.restStays', [...vlanDeletion, ...unblocks, ...followingSteps]),
  ];
  return { steps, deletesVlan: vlanDeletion.length > 0 };
};
