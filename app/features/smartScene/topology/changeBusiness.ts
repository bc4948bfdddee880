import type { ChangeProgress } from '#/core/changes/runSteps';
import { isHalfMade, type ReportedStep, runStepsAndReport } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { changeScene } from '#/model/scene/config/waitForDevices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type Businesses, inUse, readBusinesses } from '../area/readPlan';
import { endWifi, saveWifi } from '../area/saveWifi';
import { endWired, saveWired } from '../editors/saveWired';
import { withUnlisted } from '../editors/unlisted';

/** The businesses of a VLAN, its Wi-Fis first. */
export const businessesInVlan = ({ vlans, wirelessList, lineNetList }: Businesses, vlan: number): SceneBusinessItem[] =>
  withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])).filter((item) => Number(item.vlan) === vlan);

const MAIN_WLAN_ID = 1;

const isMainWifi = ({ workType, wireCfg }: SceneBusinessItem) =>
  workType === 'wireless' && Number(wireCfg.wlanId) === MAIN_WLAN_ID;

const noPorts = { loqDevList: [], vuPortSelected: [], lanPortIdList: [] };

/** How far a change of addresses has come. */
export type PoolDraft = { progress?: ChangeProgress };

/**
 * Gives the clients of a Wi-Fi or wired network other addresses. `before`: the network as it was shown. `draft` lasts
 * as long as the sheet. Returns the time from which the devices' commands count, in seconds.
 */
export const savePool = (
  network: NetworkRecord,
  before: SceneBusinessItem,
  pool: Partial<SceneBusinessItem>,
  draft: PoolDraft,
): Promise<number> => {
  const form = { network, isEdit: true, initState: before };
  const item: SceneBusinessItem = { ...before, ...pool };
  if (before.workType === 'wireless') return saveWifi(form, item, {}, draft);
  return saveWired(form, item, { before: noPorts, after: noPorts }, undefined, draft);
};

/** How far a VLAN's removal has come. `parts`: the removals of its businesses. */
export type Removal = ChangeProgress & { parts?: { progress?: ChangeProgress }[] };

export const isHalfRemoved = ({ steps, parts = [] }: Removal): boolean =>
  !!steps?.finished.length || parts.some(isHalfMade);

/**
 * Deletes a VLAN with its Wi-Fis and wired networks. Returns the time at which that began, in seconds. Throws if one of
 * them is the main Wi-Fi, or isn't in `shownBusinesses`: another user may have added it. `removal` keeps how far the
 * deletion has come: after a failure, the next call with it continues there.
 */
export const deleteVlanBusinesses = (
  network: NetworkRecord,
  vlan: number,
  shownBusinesses: SceneBusinessItem[],
  removal: Removal = {},
): Promise<number> => {
  const planSteps = async () => {
    const businesses = businessesInVlan(await readBusinesses(network), vlan);
    if (businesses.some(isMainWifi)) throw new Error(I18n.t('SmartSceneBusinessTopo.hasMainWifi'));
    const shownNames = shownBusinesses.map(nameOfBusiness);
    const newNames = businesses.map(nameOfBusiness).filter((name) => !shownNames.includes(name));
    if (newNames.length) throw new Error(I18n.t('NetSceneSmart.cannotDelete', { names: listed(newNames) }));

    const drafts = businesses.map(() => ({}));
    removal.parts = drafts;
    return businesses.map((initState, index): ReportedStep => {
      const endBusiness = initState.workType === 'wireless' ? endWifi : endWired;
      // Once the first is deleted, an error also says that the VLAN may be deleted only in part.
      const leftText = index ? 'components.halfway' : '';
      return { run: () => endBusiness({ network, initState }, drafts[index]), leftText };
    });
  };
  return changeScene(network, () => runStepsAndReport(removal, vlan, planSteps));
};
