import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { demandRoom, demandSameWifi, isTouched, numberFor } from '#/model/scene/config/meanwhile';
import { ssidRowOf } from '#/model/scene/config/pushRows';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { SceneState } from './sceneState';

/** Returns the Wi-Fi of the list that has the same number as `wifi`. */
const findWifi = (list: SceneBusinessItem[], wifi: SceneBusinessItem) =>
  list.find(({ wireCfg }) => Number(wireCfg.wlanId) === Number(wifi.wireCfg.wlanId));

/** Returns the current Wi-Fi with the fields that the user has changed. */
const withChanges = (
  currentWifi: SceneBusinessItem,
  oldWifi: SceneBusinessItem,
  newWifi: SceneBusinessItem,
): SceneBusinessItem => ({
  ...currentWifi,
  ...changedIn(newWifi, oldWifi),
  wireCfg: { ...currentWifi.wireCfg, ...changedIn(newWifi.wireCfg, oldWifi.wireCfg) },
});

/** Throws if another user has deleted a Wi-Fi that this user has changed. */
const demandChangedWifis = (
  currentWifis: SceneBusinessItem[],
  { before, wirelessList }: Pick<SceneState, 'before' | 'wirelessList'>,
) => {
  for (const oldWifi of before.wirelessList) {
    const newWifi = findWifi(wirelessList, oldWifi);
    const isDeletedByOthers = !findWifi(currentWifis, oldWifi);
    if (isDeletedByOthers && newWifi && isTouched(oldWifi, newWifi)) {
      throw new Error(I18n.t('NetSceneSmart.wifiGone', { ssid: oldWifi.wireCfg.ssidName }));
    }
  }
};

/**
 * Returns the Wi-Fis that the network has now, with the user's changes. What others have added meanwhile stays. Throws
 * if another user has changed or deleted a Wi-Fi that this user has changed, too.
 */
export const mergeWifis = (
  currentWifis: SceneBusinessItem[],
  scene: Pick<SceneState, 'before' | 'wirelessList'>,
): SceneBusinessItem[] => {
  const { before, wirelessList } = scene;
  demandChangedWifis(currentWifis, scene);

  const mergedWifis: SceneBusinessItem[] = [];
  const addedByOthers: SceneBusinessItem[] = [];
  for (const currentWifi of currentWifis) {
    const oldWifi = findWifi(before.wirelessList, currentWifi);
    const newWifi = findWifi(wirelessList, currentWifi);
    if (!oldWifi) {
      addedByOthers.push(currentWifi);
      mergedWifis.push(currentWifi);
    } else {
      demandSameWifi(ssidRowOf(currentWifi), oldWifi, newWifi);
      if (newWifi) mergedWifis.push(withChanges(currentWifi, oldWifi, newWifi));
    }
  }

  const addedByUser = wirelessList.filter((wifi) => !findWifi(before.wirelessList, wifi));
  demandRoom(currentWifis.length, mergedWifis.length + addedByUser.length);
  for (const wifi of addedByUser) {
    const takenNumbers = mergedWifis.map(({ wireCfg }) => Number(wireCfg.wlanId));
    const wlanId = numberFor(wifi, addedByOthers.map(ssidRowOf), takenNumbers);
    mergedWifis.push({ ...wifi, wireCfg: { ...wifi.wireCfg, wlanId } });
  }
  return mergedWifis;
};
