import { initNewItem } from '#/model/scene/config/initNewItem';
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
 * Returns the plan with the Wi-Fis of a `WifiConflict`: another user has changed some that this user has changed, too.
 * His other changes stay.
 */
export const withCurrentWifis = (scene: SceneState, currentWifis: Wifi[]): SceneState => {
  const { before, wirelessList } = scene;
  const activeWifis = withPlanIds(currentWifis, scene);
  // The plan offers the guests' Wi-Fi even if the network has none.
  const offeredWifis = before.wirelessList
    .filter((wifi) => wifi.key === 'guestWire' && !findWifi(activeWifis, wifi))
    .map((wifi): Wifi => ({ ...wifi, isOpen: false }));
  const nextWifis = [...activeWifis, ...offeredWifis];

  /** Whether another user has given the name of a Wi-Fi to another one. */
  const isNameAdded = (wifi: Wifi) => {
    const hasSameName = (otherWifi?: Wifi) => otherWifi?.wireCfg.ssidName === wifi.wireCfg.ssidName;
    const otherWifis = activeWifis.filter(({ keyId }) => keyId !== wifi.keyId);
    return otherWifis.some((current) => hasSameName(current) && !hasSameName(findWifi(before.wirelessList, current)));
  };
  const takenNumbers = [...before.wirelessList, ...activeWifis].map(numberOf);
  const keepNewWifi = (wifi: Wifi): Wifi[] => {
    if (isNameAdded(wifi)) return [];
    const [freeNumber] = freeNumbers(takenNumbers, MOST_PLANNED_SSIDS);
    const wlanId = takenNumbers.includes(numberOf(wifi)) ? freeNumber : wifi.wireCfg.wlanId;
    takenNumbers.push(Number(wlanId));
    return [{ ...wifi, wireCfg: { ...wifi.wireCfg, wlanId } }];
  };
  const plannedWifis = wirelessList.flatMap((wifi): Wifi[] => {
    const oldWifi = findItem(before.wirelessList, wifi);
    if (!oldWifi) return keepNewWifi(wifi);
    const currentWifi = findItem(nextWifis, wifi);
    if (!currentWifi) return [];
    if (isReplaced(oldWifi, wifi, currentWifi)) return [currentWifi];
    const mergedWifi = mergeBusiness(oldWifi, wifi, currentWifi);
    if (!isNameAdded(mergedWifi)) return [mergedWifi];
    const { ssidName } = currentWifi.wireCfg;
    return [{ ...mergedWifi, wireCfg: { ...mergedWifi.wireCfg, ssidName } }];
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
