import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { isAllKumaAPOnline } from '#/model/catalog/deviceKinds';
import { isLedBy } from '#/model/devices/leader';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { mostSsids } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import type { Ssid } from '#/services/device/wireless';

// What a list of SSIDs may hold. The cloud numbers them, devices write the same numbers as text.

const GUEST_WLAN_ID = 8;
const BOTH_BANDS = '1,2';

export const sameSsid = (a: Ssid, b: Ssid): boolean =>
  a.wlanId === undefined || b.wlanId === undefined
    ? a.ssidName === b.ssidName && a.relatedRadio === b.relatedRadio
    : `${a.wlanId}` === `${b.wlanId}`;

/** The one that new devices come with is open to everybody: with its first own name it gets a password. */
export const isFactoryName = (ssidName: string): boolean => ssidName.startsWith('@Tolvar-');

/** Networks of `kuma` access points alone keep no place for guests. */
export const hasGuestPlace = (network: NetworkRecord): boolean =>
  !(Constant.isIntlVersion() && isAllKumaAPOnline(network));

export const isAtGuestPlace = ({ wlanId }: Ssid): boolean => Number(wlanId) === GUEST_WLAN_ID;

export const isGuestSsid = (network: NetworkRecord, ssid: Ssid): boolean =>
  isAtGuestPlace(ssid) && hasGuestPlace(network);

/** Also where this tool knows no place for guests: the project's page may have given them a Wi-Fi there. */
export const isForGuests = (network: NetworkRecord, ssid: Ssid): boolean =>
  isGuestSsid(network, ssid) || (isAtGuestPlace(ssid) && [ssid.isGuest, ssid.guest].includes('true'));

/** Whether its router has either one SSID for both bands or one for each, and one for guests. */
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

/** The numbers that a new SSID may get. Without an SSID for guests, whose number stays free, the last one gets a higher number. */
export const freePlaces = (network: NetworkRecord, ssidList: Ssid[]): number[] =>
  Array.from({ length: mostSsids(network) + 1 }, (_, at) => at + 1).filter(
    (place) => !ssidList.some(({ wlanId }) => Number(wlanId) === place),
  );

/** A network keeps one SSID, and one beside that for guests. */
export const mayDelete = (network: NetworkRecord, ssidList: Ssid[], ssid: Ssid): boolean => {
  const isGuest = (one: Ssid) => isGuestSsid(network, one);
  return ssidList.length > (!isGuest(ssid) && ssidList.some(isGuest) ? 2 : 1);
};

/** Returns the list as a home router takes it: the first two SSIDs are the halves of one Wi-Fi. Throws if they can't be. */
export const checkHomeSsidList = (ssidList: Ssid[]): Ssid[] => {
  const placeOf = ({ wlanId }: Ssid) => Number.parseInt(`${wlanId}`, 10) || 2;
  const list = [...ssidList].sort((a, b) => placeOf(a) - placeOf(b));
  const hasGuest = list.some((ssid) => isAtGuestPlace(ssid) || ssid.isGuest === 'true');
  const [first, second, ...others] = list;
  if (!first || !second || placeOf(second) !== 2 || (list.length === 2 && hasGuest)) return list;
  if (first.relatedRadio === second.relatedRadio) throw new Error(I18n.t('EditNetInfo.hasTheSameRadio'));
  if (first.relatedRadio === BOTH_BANDS) return [first, ...others];
  if (second.relatedRadio === BOTH_BANDS) {
    return [{ ...first, ...second, wlanId: typeof first.wlanId === 'number' ? 1 : '1', id: first.id }, ...others];
  }
  return list;
};

const isSame = (one: unknown, other: unknown) => isObjectContained(one ?? '', other ?? '');

/** `shown`, as a form began, with what has arrived of its own earlier tries: nobody else has changed that. */
export const withArrived = <T extends object>(shown: T, tried: Partial<T>[], now: Partial<T>): T => {
  const isOwn = (name: keyof T) => tried.some((one) => name in one && isSame(one[name], now[name]));
  return { ...shown, ...Object.fromEntries(Object.entries(now).filter(([name]) => isOwn(name as keyof T))) };
};

/**
 * Where the SSID is now: an earlier try, whose answer was lost, may have moved it. Under a name that the form doesn't know there is
 * another one in its place.
 */
const findSsid = (ssidList: Ssid[], ssid: Ssid, wishes: Partial<Ssid>[]) => {
  const names = [ssid, ...wishes].map(({ ssidName }) => ssidName);
  const own = ssidList.find((one) => sameSsid(one, ssid) && names.includes(one.ssidName));
  const isMoved = (one: Ssid) =>
    wishes.some(({ ssidName = ssid.ssidName, isGuest, relatedRadio }) => {
      const isThere = isGuest === 'true' ? isAtGuestPlace(one) : !!relatedRadio && one.relatedRadio === relatedRadio;
      return one.ssidName === ssidName && isThere;
    });
  return own ?? ssidList.find(isMoved);
};

/** Where a new SSID is, if an earlier try has made it. With that password it is the user's own; else a colleague was quicker. */
const findNew = (ssidList: Ssid[], wishes: Partial<Ssid>[]) => {
  const found = wishes.map((wish) => findSsid(ssidList, { ssidName: '', ...wish }, [wish]));
  const own = found.find((one) => one && wishes.some(({ password }) => isSame(one.password, password)));
  const [wanted] = found;
  if (wanted && wanted !== own) throw new Error(I18n.t('customizeScene.wifiNameDuplicate'));
  return own;
};

/** The SSID of a form as it is now; nothing when it is gone, or not yet there. */
export const findOwn = (ssidList: Ssid[], ssid: Ssid | undefined, wishes: Partial<Ssid>[]): Ssid | undefined =>
  ssid ? findSsid(ssidList, ssid, wishes) : findNew(ssidList, wishes);

/** Another one has its place: a new one, or it was renamed. Nobody can tell. */
export const isReplaced = (ssidList: Ssid[], ssid: Ssid): boolean => ssidList.some((one) => sameSsid(one, ssid));

/**
 * The list with one SSID changed, or with a new one: then `ssid` is missing. Fails when somebody has deleted it, or has changed
 * the same of it since it was read. `tried`: what the same form has sent before, without learning what became of it.
 */
export const withChanges = (
  ssidList: Ssid[],
  ssid: Ssid | undefined,
  changes: Partial<Ssid>,
  tried: Partial<Ssid>[] = [],
): Ssid[] => {
  const now = findOwn(ssidList, ssid, [changes, ...tried]);
  if (ssid && !now) {
    const key = isReplaced(ssidList, ssid) ? 'NetSceneSmart.changedMeanwhile' : 'EditNetInfo.goneMeanwhile';
    throw new Error(I18n.t(key, { name: ssid.ssidName }));
  }
  if (ssid && now) demandUnchanged(ssid.ssidName, now, withArrived(ssid, tried, now), changes);
  const next: Ssid = { ssidName: '', ...now, ...changes };
  const isToGuests = changes.isGuest === 'true' && !(now && isAtGuestPlace(now));
  if (isToGuests && ssidList.some(isAtGuestPlace)) throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
  if (!now) return [...ssidList, next];
  const wasGuest = tried.some(({ isGuest }) => isGuest === 'true');
  const isBack = changes.isGuest !== 'true' && wasGuest && isAtGuestPlace(now);
  if (isToGuests || isBack) {
    delete next.wlanId;
    delete next.id;
  }
  if (isBack && ssid) {
    if (isReplaced(ssidList, ssid)) throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name: ssid.ssidName }));
    // There it is found again, and there are its filters.
    next.wlanId = ssid.wlanId;
  }
  return ssidList.map((one) => (one === now ? next : one));
};
