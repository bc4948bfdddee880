import { takePosterAndPageAlong } from '#/model/settings/posterAndPage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { GUEST_WLAN_ID } from './initNewItem';
import { activeItemsOf, pairsOf } from './SceneChange';
import type { SceneBusinessItem } from './SceneWorkConfig';

/**
 * Lets the guests' login pages follow their Wi-Fis to new names after a plan was sent, and removes the pages and posters
 * of deleted Wi-Fis, which new ones would get. `after`: the Wi-Fis with the numbers that were sent.
 */
export const keepGuestPages = async (
  network: NetworkRecord,
  before: SceneBusinessItem[],
  after: SceneBusinessItem[],
): Promise<void> => {
  for (const { oldBusiness: oldWifi, newBusiness: newWifi } of pairsOf(activeItemsOf(before), activeItemsOf(after))) {
    if (!newWifi || newWifi.wireCfg.ssidName === oldWifi?.wireCfg.ssidName) continue;
    const { ssidName } = newWifi.wireCfg;
    const wlanId = Number(newWifi.wireCfg.wlanId);
    // The guests' Wi-Fi always has the same number, so it is never new.
    const isNew = !oldWifi && wlanId !== GUEST_WLAN_ID;
    await takePosterAndPageAlong(network, { wlanId, ssidName }, isNew);
  }
};
