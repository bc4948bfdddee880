import { demandRoom, numberFor, settleWifis } from '#/model/scene/config/meanwhile';
import { mergeBusiness } from '#/model/scene/config/mergeBusiness';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { findWifi } from './currentWifis';
import type { SceneState } from './sceneState';

/**
 * Returns the Wi-Fis that the network has now, with the user's changes. What others have added meanwhile stays. Throws a
 * `WifiConflict` if another user has changed or deleted a Wi-Fi that this user has changed, too.
 */
export const mergeWifis = (
  currentWifis: SceneBusinessItem[],
  scene: Pick<SceneState, 'before' | 'wirelessList'>,
): SceneBusinessItem[] => {
  const { before, wirelessList } = scene;
  const addedByUser = wirelessList.filter((wifi) => !findWifi(before.wirelessList, wifi));
  const wifiPairs = [
    ...before.wirelessList.map((wifi) => ({ oldBusiness: wifi, newBusiness: findWifi(wirelessList, wifi) })),
    ...addedByUser.map((wifi) => ({ newBusiness: wifi })),
  ];
  return settleWifis(wifiPairs, currentWifis, () => {
    const mergedWifis = currentWifis.flatMap((currentWifi) => {
      const oldWifi = findWifi(before.wirelessList, currentWifi);
      if (!oldWifi) return currentWifi;
      const newWifi = findWifi(wirelessList, currentWifi);
      return newWifi ? mergeBusiness(oldWifi, newWifi, currentWifi) : [];
    });
    demandRoom(currentWifis.length, mergedWifis.length + addedByUser.length);
    for (const wifi of addedByUser) {
      const takenNumbers = mergedWifis.map(({ wireCfg }) => Number(wireCfg.wlanId));
      mergedWifis.push({ ...wifi, wireCfg: { ...wifi.wireCfg, wlanId: numberFor(wifi, takenNumbers) } });
    }
    return mergedWifis;
  });
};
