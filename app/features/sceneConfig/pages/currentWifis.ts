import { changedIn } from '#/core/helpers/changedIn';
import { initNewItem } from '#/model/scene/config/initNewItem';
import { isOtherWifi } from '#/model/scene/config/meanwhile';
import { ssidRowOf } from '#/model/scene/config/pushRows';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { freeNumbers, MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import type { SceneState } from './sceneState';

type Wifi = SceneBusinessItem;

const numberOf = ({ wireCfg }: Wifi) => Number(wireCfg.wlanId);

/** Returns the Wi-Fi of the list that has the same number as `wifi`. */
export const findWifi = (list: Wifi[], wifi: Wifi) => list.find((otherWifi) => numberOf(otherWifi) === numberOf(wifi));

const findItem = (list: Wifi[], { keyId }: Wifi) => list.find((item) => item.keyId === keyId);

/** Returns the current fields with the user's changes, except where another user has changed the same field. */
const withOwnFields = <T extends object>(current: T, before: T, after: T): T => {
  const changedByOthers = changedIn(current, before);
  const ownChanges = Object.entries(changedIn(after, before)).filter(([field]) => !(field in changedByOthers));
  return { ...current, ...Object.fromEntries(ownChanges) };
};

/** A Wi-Fi takes these along to another VLAN. */
const placeOf = ({ vlan, ipRange, dhcpPosition, dhcpPoolSn }: Wifi) => ({ vlan, ipRange, dhcpPosition, dhcpPoolSn });

/** Returns the current Wi-Fi with the user's changes, except where another user has changed the same setting. */
export const withOwnChanges = (currentWifi: Wifi, oldWifi: Wifi, newWifi: Wifi): Wifi => {
  const isMovedByOthers = currentWifi.vlan !== oldWifi.vlan;
  const isMoved = !isMovedByOthers && newWifi.vlan !== oldWifi.vlan;
  return {
    ...withOwnFields(currentWifi, oldWifi, newWifi),
    ...(isMovedByOthers && placeOf(currentWifi)),
    ...(isMoved && placeOf(newWifi)),
    wireCfg: withOwnFields(currentWifi.wireCfg, oldWifi.wireCfg, newWifi.wireCfg),
  };
};

/** Whether another user has given the number of a Wi-Fi to another one. */
const isReplaced = (currentWifi: Wifi, oldWifi: Wifi, newWifi?: Wifi) =>
  isOtherWifi(ssidRowOf(currentWifi), oldWifi, newWifi);

/** Gives the Wi-Fis that the network has now the ids of the plan. Those that are new there get unused ones. */
const withPlanIds = (currentWifis: Wifi[], { before, wirelessList, lineNetList }: SceneState): Wifi[] => {
  const wifis: Wifi[] = [];
  for (const wifi of currentWifis) {
    const otherWifis = [...before.wirelessList, ...wirelessList, ...wifis];
    const { key, keyId } = findWifi(before.wirelessList, wifi) ?? initNewItem('wireless', otherWifis, lineNetList);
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

  const takenNumbers = [...before.wirelessList, ...activeWifis].map(numberOf);
  const keepNewWifi = (wifi: Wifi): Wifi[] => {
    // Another user has added a Wi-Fi with this name.
    const { ssidName } = wifi.wireCfg;
    const hasSameName = (otherWifi?: Wifi) => otherWifi?.wireCfg.ssidName === ssidName;
    if (activeWifis.some((current) => hasSameName(current) && !hasSameName(findWifi(before.wirelessList, current))))
      return [];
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
    return [isReplaced(currentWifi, oldWifi, wifi) ? currentWifi : withOwnChanges(currentWifi, oldWifi, wifi)];
  });
  // The user has deleted the others.
  const unseenWifis = activeWifis.filter((wifi) => {
    const oldWifi = findItem(before.wirelessList, wifi);
    return !findItem(plannedWifis, wifi) && (!oldWifi || isReplaced(wifi, oldWifi));
  });
  return {
    ...scene,
    before: { ...before, wirelessList: nextWifis },
    wirelessList: [...plannedWifis, ...unseenWifis],
  };
};
