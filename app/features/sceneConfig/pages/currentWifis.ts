import { initNewItem, staysOnOffer } from '#/model/scene/config/initNewItem';
import { isChanged, isReplaced, mergeBusiness } from '#/model/scene/config/mergeBusiness';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { freeNumbers, MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import type { SceneState } from './sceneState';

type Wifi = SceneBusinessItem;

const numberOf = ({ wireCfg }: Wifi) => Number(wireCfg.wlanId);

/** Returns the Wi-Fi of the list that has the same number as `wifi`. */
export const findWifi = (list: Wifi[], wifi: Wifi) => list.find((otherWifi) => numberOf(otherWifi) === numberOf(wifi));

const findItem = (list: Wifi[], { keyId }: Wifi) => list.find((item) => item.keyId === keyId);

/** Gives the Wi-Fis that the network has now the ids of the plan. Those that are new there get unused ones. */
const withPlanIds = (currentWifis: Wifi[], { before, wirelessList, lineNetList }: SceneState): Wifi[] => {
  const wifis: Wifi[] = [];
  const otherNetworks = [...before.lineNetList, ...lineNetList];
  for (const wifi of currentWifis) {
    const otherWifis = [...before.wirelessList, ...wirelessList, ...wifis];
    const { key, keyId } = findWifi(before.wirelessList, wifi) ?? initNewItem('wireless', otherWifis, otherNetworks);
    wifis.push({ ...wifi, key, keyId });
  }
  return wifis;
};

/**
 * Returns the plan with the Wi-Fis that the network has now. The user's changes stay where nobody else has changed the
 * same. If two Wi-Fis have the same name or VLAN then, the page asks him for another one.
 */
export const withCurrentWifis = (scene: SceneState, currentWifis: Wifi[]): SceneState => {
  const { before, wirelessList } = scene;
  const activeWifis = withPlanIds(currentWifis, scene);
  const offeredWifis = before.wirelessList
    .filter((wifi) => staysOnOffer(wifi) && !findWifi(activeWifis, wifi))
    .map((wifi): Wifi => ({ ...wifi, isOpen: false }));
  const nextWifis = [...activeWifis, ...offeredWifis];

  const takenNumbers = [...before.wirelessList, ...activeWifis].map(numberOf);
  const withFreeNumber = (wifi: Wifi): Wifi => {
    const [freeNumber] = freeNumbers(takenNumbers, MOST_PLANNED_SSIDS);
    const wlanId = takenNumbers.includes(numberOf(wifi)) ? freeNumber : wifi.wireCfg.wlanId;
    takenNumbers.push(Number(wlanId));
    return { ...wifi, wireCfg: { ...wifi.wireCfg, wlanId } };
  };
  const plannedWifis = wirelessList.flatMap((wifi): Wifi[] => {
    const oldWifi = findItem(before.wirelessList, wifi);
    if (!oldWifi) return [withFreeNumber(wifi)];
    const currentWifi = findItem(nextWifis, wifi);
    if (!currentWifi) return [];
    const isSwitchedOff = oldWifi.isOpen && !wifi.isOpen;
    const isOther = isSwitchedOff ? isChanged(currentWifi, oldWifi) : isReplaced(oldWifi, wifi, currentWifi);
    return [isOther ? currentWifi : mergeBusiness(oldWifi, wifi, currentWifi)];
  });
  // The user has deleted the others.
  const unseenWifis = activeWifis.filter((wifi) => {
    const oldWifi = findItem(before.wirelessList, wifi);
    return !findItem(plannedWifis, wifi) && (!oldWifi || isChanged(wifi, oldWifi));
  });
  return {
    ...scene,
    before: { ...before, wirelessList: nextWifis },
    wirelessList: [...plannedWifis, ...unseenWifis],
  };
};
