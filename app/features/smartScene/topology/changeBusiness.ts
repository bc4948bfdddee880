import type { ChangeProgress } from '#/core/changes/runSteps';
import { isHalfMade, runStepsAndReport } from '#/core/changes/runStepsAndReport';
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
export const businessesIn = ({ vlans, wirelessList, lineNetList }: Businesses, vlan: number): SceneBusinessItem[] =>
  withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])).filter((item) => Number(item.vlan) === vlan);

const MAIN_WLAN_ID = 1;
const untouched = { loqDevList: [], vuPortSelected: [], lanPortIdList: [] };

/** `begun`: how far the change has come. */
export type PoolDraft = { progress?: ChangeProgress };

/** Gives a business's clients other addresses. `before`: the business as it was shown. `draft` lasts as long as the sheet. */
export const savePool = (
  network: NetworkRecord,
  before: SceneBusinessItem,
  pool: Partial<SceneBusinessItem>,
  draft: PoolDraft,
): Promise<number> => {
  const form = { network, isEdit: true, initState: before };
  const item = { ...before, ...pool };
  return before.workType === 'wireless'
    ? saveWifi(form, item, {}, draft)
    : saveWired(form, item, { before: untouched, current: untouched }, undefined, draft);
};

/** How far a VLAN's removal has come. `parts`: the removals of its businesses. */
export type Removal = ChangeProgress & { parts?: { progress?: ChangeProgress }[] };

export const isHalfGone = ({ steps: way, parts = [] }: Removal): boolean =>
  !!way?.finished.length || parts.some(isHalfMade);

/**
 * Deletes a VLAN with all its businesses. Throws if there are others than those `shownBusinesses`: another user may use the VLAN now.
 * `begun` lasts as long as the page. Returns the time from which the devices' commands count, in seconds.
 */
export const removeBusiness = (
  network: NetworkRecord,
  vlan: number,
  shownBusinesses: SceneBusinessItem[],
  begun: Removal = {},
): Promise<number> => {
  const settle = async () => {
    const currentBusinesses = businessesIn(await readBusinesses(network), vlan);
    if (
      currentBusinesses.some(
        ({ workType, wireCfg }) => workType === 'wireless' && Number(wireCfg.wlanId) === MAIN_WLAN_ID,
      )
    ) {
      throw new Error(I18n.t('SmartSceneBusinessTopo.hasMainWifi'));
    }
    const known = shownBusinesses.map(nameOfBusiness);
    const others = currentBusinesses.map(nameOfBusiness).filter((name) => !known.includes(name));
    if (others.length) throw new Error(I18n.t('NetSceneSmart.cannotDelete', { names: listed(others) }));
    begun.parts = [];
    return currentBusinesses.map((initState, index) => {
      const draft = {};
      begun.parts?.push(draft);
      const end = initState.workType === 'wireless' ? endWifi : endWired;
      return { run: () => end({ network, initState }, draft), left: index ? 'components.halfway' : '' };
    });
  };
  return changeScene(network, () => runStepsAndReport(begun, vlan, settle));
};
