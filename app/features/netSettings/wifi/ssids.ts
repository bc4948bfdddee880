import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { isAllKumaAPOnline } from '#/model/catalog/deviceKinds';
import { isLedBy } from '#/model/devices/leader';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { mostSsids } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import type { Ssid } from '#/services/device/wireless';

// The rules for a list of SSIDs. Their `wlanId` is a number in the cloud, and text at devices.

const GUEST_WLAN_ID = 8;
const BOTH_BANDS = '1,2';

export const sameSsid = (a: Ssid, b: Ssid): boolean =>
  a.wlanId === undefined || b.wlanId === undefined
    ? a.ssidName === b.ssidName && a.relatedRadio === b.relatedRadio
    : `${a.wlanId}` === `${b.wlanId}`;

/** Whether new devices have this Wi-Fi. It is open, and gets a password with its first own name. */
export const isFactoryName = (ssidName: string): boolean => ssidName.startsWith('@Tolvar-');

/** Whether a number is reserved for guests. If all access points are `kuma`, none is. */
export const hasGuestPlace = (network: NetworkRecord): boolean =>
  !(Constant.isIntlVersion() && isAllKumaAPOnline(network));

export const isAtGuestPlace = ({ wlanId }: Ssid): boolean => Number(wlanId) === GUEST_WLAN_ID;

export const isGuestSsid = (network: NetworkRecord, ssid: Ssid): boolean =>
  isAtGuestPlace(ssid) && hasGuestPlace(network);

/** Also true if no number is reserved, but the project's page has given the SSID to guests. */
export const isForGuests = (network: NetworkRecord, ssid: Ssid): boolean =>
  isGuestSsid(network, ssid) || (isAtGuestPlace(ssid) && [ssid.isGuest, ssid.guest].includes('true'));

/** A home router has one SSID for both bands or one for each, and one for guests. */
export const isHomeRouter = (network: NetworkRecord): boolean => isLedBy(network, 'PEQ');

/** Why no further SSID fits; empty when one does. */
export const whyFull = (network: NetworkRecord, ssidList: Ssid[]): string => {
  const isSplit = !!ssidList[0] && !ssidList[0].relatedRadio?.includes(BOTH_BANDS);
  const [usual, key] = !isHomeRouter(network)
    ? [8, 'addNetOutOfRangeTip']
    : isSplit
      ? [3, 'addHomeNetOutOfRangeTip1']
      : [2, 'addHomeNetOutOfRangeTip2'];
  const most = mostSsids(network) > 8 ? mostSsids(network) : usual;
  return ssidList.length < most ? '' : I18n.t(`netInfo.${key}`, { maxSsidNumberEn: most });
};

/** The numbers that a new SSID may get. There is one more than SSIDs, as that of the guests may stay free. */
export const freePlaces = (network: NetworkRecord, ssidList: Ssid[]): number[] =>
  Array.from({ length: mostSsids(network) + 1 }, (_, index) => index + 1).filter(
    (position) => !ssidList.some(({ wlanId }) => Number(wlanId) === position),
  );

/** A network has to keep one SSID that isn't for guests. */
export const mayDelete = (network: NetworkRecord, ssidList: Ssid[], ssid: Ssid): boolean => {
  const isGuest = (otherSsid: Ssid) => isGuestSsid(network, otherSsid);
  return ssidList.length > (!isGuest(ssid) && ssidList.some(isGuest) ? 2 : 1);
};

/** Returns the list as a home router takes it: the first two SSIDs are the halves of one Wi-Fi. Throws if they can't be. */
export const checkHomeSsidList = (ssidList: Ssid[]): Ssid[] => {
  const placeOf = ({ wlanId }: Ssid) => Number.parseInt(`${wlanId}`, 10) || 2;
  const list = [...ssidList].sort((a, b) => placeOf(a) - placeOf(b));
  const hasGuest = list.some((ssid) => isAtGuestPlace(ssid) || ssid.isGuest === 'true');
  const [firstSsid, second, ...otherSsids] = list;
  if (!firstSsid || !second || placeOf(second) !== 2 || (list.length === 2 && hasGuest)) return list;
  if (firstSsid.relatedRadio === second.relatedRadio) throw new Error(I18n.t('EditNetInfo.hasTheSameRadio'));
  if (firstSsid.relatedRadio === BOTH_BANDS) return [firstSsid, ...otherSsids];
  if (second.relatedRadio === BOTH_BANDS) {
    return [
      { ...firstSsid, ...second, wlanId: typeof firstSsid.wlanId === 'number' ? 1 : '1', id: firstSsid.id },
      ...otherSsids,
    ];
  }
  return list;
};

const isSame = (value: unknown, other: unknown) => isObjectContained(value ?? '', other ?? '');

/** Returns `shownItem`, as the form was opened, with those of its own earlier tries that have arrived. */
export const withArrived = <T extends object>(shownItem: T, tried: Partial<T>[], currentItem: Partial<T>): T => {
  const isOwn = (name: keyof T) => tried.some((item) => name in item && isSame(item[name], currentItem[name]));
  return {
    ...shownItem,
    ...Object.fromEntries(Object.entries(currentItem).filter(([name]) => isOwn(name as keyof T))),
  };
};

/**
 * Finds the SSID: an earlier try without an answer may have moved it. If the SSID with its number has a name that the form
 * doesn't know, it is another one.
 */
const findSsid = (ssidList: Ssid[], ssid: Ssid, wishes: Partial<Ssid>[]) => {
  const names = [ssid, ...wishes].map(({ ssidName }) => ssidName);
  const foundSsid = ssidList.find((otherSsid) => sameSsid(otherSsid, ssid) && names.includes(otherSsid.ssidName));
  const isMoved = (otherSsid: Ssid) =>
    wishes.some(({ ssidName = ssid.ssidName, isGuest, relatedRadio }) => {
      const isThere =
        isGuest === 'true' ? isAtGuestPlace(otherSsid) : !!relatedRadio && otherSsid.relatedRadio === relatedRadio;
      return otherSsid.ssidName === ssidName && isThere;
    });
  return foundSsid ?? ssidList.find(isMoved);
};

/** Finds a new SSID that an earlier try has created. Throws if the password differs: then another user has created it. */
const findNew = (ssidList: Ssid[], wishes: Partial<Ssid>[]) => {
  const found = wishes.map((wish) => findSsid(ssidList, { ssidName: '', ...wish }, [wish]));
  const foundSsid = found.find((ssid) => ssid && wishes.some(({ password }) => isSame(ssid.password, password)));
  const [wantedSsid] = found;
  if (wantedSsid && wantedSsid !== foundSsid) throw new Error(I18n.t('customizeScene.wifiNameDuplicate'));
  return foundSsid;
};

/** Returns the form's SSID as it is now, or undefined if it is gone or not there yet. */
export const findOwn = (ssidList: Ssid[], ssid: Ssid | undefined, wishes: Partial<Ssid>[]): Ssid | undefined =>
  ssid ? findSsid(ssidList, ssid, wishes) : findNew(ssidList, wishes);

/** Whether another SSID has its number. It may also be the same one under a new name. */
export const isReplaced = (ssidList: Ssid[], ssid: Ssid): boolean =>
  ssidList.some((otherSsid) => sameSsid(otherSsid, ssid));

/**
 * Returns the list with `ssid` changed, or with a new SSID if `ssid` is missing. Throws if another user has deleted it, or
 * changed the same fields since it was read. `tried`: earlier tries of the same form, which may have arrived.
 */
export const withChanges = (
  ssidList: Ssid[],
  ssid: Ssid | undefined,
  changes: Partial<Ssid>,
  tried: Partial<Ssid>[] = [],
): Ssid[] => {
  const currentSsid = findOwn(ssidList, ssid, [changes, ...tried]);
  if (ssid && !currentSsid) {
    const key = isReplaced(ssidList, ssid) ? 'NetSceneSmart.changedMeanwhile' : 'EditNetInfo.goneMeanwhile';
    throw new Error(I18n.t(key, { name: ssid.ssidName }));
  }
  if (ssid && currentSsid) demandUnchanged(ssid.ssidName, currentSsid, withArrived(ssid, tried, currentSsid), changes);
  const nextSsid: Ssid = { ssidName: '', ...currentSsid, ...changes };
  const isToGuests = changes.isGuest === 'true' && !(currentSsid && isAtGuestPlace(currentSsid));
  if (isToGuests && ssidList.some(isAtGuestPlace)) throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
  if (!currentSsid) return [...ssidList, nextSsid];
  const wasGuest = tried.some(({ isGuest }) => isGuest === 'true');
  const isBack = changes.isGuest !== 'true' && wasGuest && isAtGuestPlace(currentSsid);
  if (isToGuests || isBack) {
    delete nextSsid.wlanId;
    delete nextSsid.id;
  }
  if (isBack && ssid) {
    if (isReplaced(ssidList, ssid)) throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name: ssid.ssidName }));
    // With its old number, it is found again and has its client filter.
    nextSsid.wlanId = ssid.wlanId;
  }
  return ssidList.map((otherSsid) => (otherSsid === currentSsid ? nextSsid : otherSsid));
};
