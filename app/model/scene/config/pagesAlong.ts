import { takePosterAndPageAlong } from '#/model/settings/posterAndPage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { inUse, pairsOf } from './buildScenePush';
import { GUESTS } from './initNewItem';
import type { SceneBusinessItem } from './SceneWorkConfig';

/**
 * After a plan was sent: the pages that guests see first follow the Wi-Fis that the user has renamed, and his new ones get neither page
 * nor poster of deleted ones. `after`: with the numbers that were sent.
 */
export const takePagesAlong = async (
  network: NetworkRecord,
  before: SceneBusinessItem[],
  after: SceneBusinessItem[],
): Promise<void> => {
  for (const { was, is } of pairsOf(inUse(before), inUse(after))) {
    if (!is || is.wireCfg.ssidName === was?.wireCfg.ssidName) continue;
    const wlanId = Number(is.wireCfg.wlanId);
    await takePosterAndPageAlong(network, { wlanId, ssidName: is.wireCfg.ssidName }, !was && wlanId !== GUESTS);
  }
};
