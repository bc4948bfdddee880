import { I18n } from '#/core/text/I18n';
import { isLedBy } from '#/model/devices/leader';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { freeNumbers, isOnlyGuestNumberFree, mostSsids, reservesGuestNumber } from '#/model/settings/ssidNumbers';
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

export const hasGuestNumber = ({ wlanId }: Ssid): boolean => Number(wlanId) === GUEST_WLAN_ID;

export const isGuestSsid = (network: NetworkRecord, ssid: Ssid): boolean =>
  hasGuestNumber(ssid) && reservesGuestNumber(network);

/** Also true if no number is reserved, but the project's page has given the SSID to guests. */
export const isForGuests = (network: NetworkRecord, ssid: Ssid): boolean =>
  isGuestSsid(network, ssid) || (hasGuestNumber(ssid) && [ssid.isGuest, ssid.guest].includes('true'));

/** A home router has one SSID for both bands or one for each, and one for guests. */
export const isHomeRouter = (network: NetworkRecord): boolean => isLedBy(network, 'PEQ');

/** Returns how many SSIDs such a network usually takes, and the text that says so. */
const usualLimitOf = (network: NetworkRecord, [firstSsid]: Ssid[]) => {
  if (!isHomeRouter(network)) return { most: 8, key: 'addNetOutOfRangeTip' };
  const hasSsidPerBand = !!firstSsid && !firstSsid.relatedRadio?.includes(BOTH_BANDS);
  return hasSsidPerBand ? { most: 3, key: 'addHomeNetOutOfRangeTip1' } : { most: 2, key: 'addHomeNetOutOfRangeTip2' };
};

/** Returns why the network has no room for another SSID, or an empty text if it has. */
export const whyFull = (network: NetworkRecord, ssidList: Ssid[]): string => {
  const usualLimit = usualLimitOf(network, ssidList);
  const most = mostSsids(network) > 8 ? mostSsids(network) : usualLimit.most;
  return ssidList.length < most ? '' : I18n.t(`netInfo.${usualLimit.key}`, { maxSsidNumberEn: most });
};

const takenNumbersOf = (ssidList: Ssid[]) => ssidList.map(({ wlanId }) => Number(wlanId));

/** Returns the numbers that a new SSID may get. */
export const freeNumbersOf = (network: NetworkRecord, ssidList: Ssid[]): number[] =>
  freeNumbers(takenNumbersOf(ssidList), mostSsids(network));

/** Whether a new SSID can only be that for guests. */
export const isOnlyForGuests = (network: NetworkRecord, ssidList: Ssid[]): boolean =>
  reservesGuestNumber(network) && isOnlyGuestNumberFree(takenNumbersOf(ssidList), mostSsids(network));

/** A network has to keep one SSID that isn't for guests. */
export const mayDelete = (network: NetworkRecord, ssidList: Ssid[], ssid: Ssid): boolean =>
  ssidList.some((otherSsid) => !sameSsid(otherSsid, ssid) && !isGuestSsid(network, otherSsid));

/**
 * Returns the list of Wi-Fis as a home router takes it: the first two are one Wi-Fi, with one entry for 2.4 GHz and one
 * for 5 GHz. If one of them serves both bands, the other is left out. Throws if both are on the same band.
 */
export const checkHomeSsidList = (ssidList: Ssid[]): Ssid[] => {
  // A new SSID has no number yet, and becomes the second.
  const numberOf = ({ wlanId }: Ssid) => Number.parseInt(`${wlanId}`, 10) || 2;
  const sortedSsids = [...ssidList].sort((a, b) => numberOf(a) - numberOf(b));
  const [firstSsid, secondSsid, ...otherSsids] = sortedSsids;
  const hasGuest = sortedSsids.some((ssid) => hasGuestNumber(ssid) || ssid.isGuest === 'true');
  const isMainAndGuest = sortedSsids.length === 2 && hasGuest;
  // The first Wi-Fi has only one entry.
  if (!firstSsid || !secondSsid || numberOf(secondSsid) !== 2 || isMainAndGuest) return sortedSsids;

  if (firstSsid.relatedRadio === secondSsid.relatedRadio) throw new Error(I18n.t('EditNetInfo.hasTheSameRadio'));
  if (firstSsid.relatedRadio === BOTH_BANDS) return [firstSsid, ...otherSsids];
  if (secondSsid.relatedRadio === BOTH_BANDS) {
    const wlanId = typeof firstSsid.wlanId === 'number' ? 1 : '1';
    return [{ ...firstSsid, ...secondSsid, wlanId, id: firstSsid.id }, ...otherSsids];
  }
  return sortedSsids;
};

const isSame = (value: unknown, other: unknown) => isObjectContained(value ?? '', other ?? '');

/**
 * Finds an SSID in a list that was read after the form opened. Usually it still has its number. An SSID that moves to
 * another band, or becomes one for guests, gets another number: it is then found by its name and its new band, or by its
 * name among those for guests. `formChanges`: what the form has sent or will send.
 */
const findSsid = (ssidList: Ssid[], ssid: Ssid, formChanges: Partial<Ssid>[]) => {
  const names = [ssid, ...formChanges].map(({ ssidName }) => ssidName);
  // If the SSID with its number has a name that the form doesn't know, it is another one.
  const unmovedSsid = ssidList.find((otherSsid) => sameSsid(otherSsid, ssid) && names.includes(otherSsid.ssidName));
  if (unmovedSsid) return unmovedSsid;

  const isMovedBy = (change: Partial<Ssid>, movedSsid: Ssid) => {
    const { ssidName = ssid.ssidName, isGuest, relatedRadio } = change;
    if (movedSsid.ssidName !== ssidName) return false;
    return isGuest === 'true' ? hasGuestNumber(movedSsid) : !!relatedRadio && movedSsid.relatedRadio === relatedRadio;
  };
  return ssidList.find((otherSsid) => formChanges.some((change) => isMovedBy(change, otherSsid)));
};

/**
 * Returns the new SSID if an earlier try has created it: its name and password are among those that the form has sent.
 * Throws if another SSID has the name that the form wants now.
 */
const findCreatedSsid = (ssidList: Ssid[], formChanges: Partial<Ssid>[]) => {
  const foundSsids = formChanges.map((change) => findSsid(ssidList, { ssidName: '', ...change }, [change]));
  const createdSsid = foundSsids.find(
    (ssid) => ssid && formChanges.some(({ password }) => isSame(ssid.password, password)),
  );
  // The first change is what the form wants now.
  const [ssidWithNewestName] = foundSsids;
  if (ssidWithNewestName && ssidWithNewestName !== createdSsid) {
    throw new Error(I18n.t('customizeScene.wifiNameDuplicate'));
  }
  return createdSsid;
};

/**
 * Returns the form's SSID as it is now, or undefined if it is gone or not there yet. `ssid`: as the form was opened;
 * missing for a new one. `formChanges`: what the form is to save, and then what it has tried to save before.
 */
export const findSsidOfForm = (
  ssidList: Ssid[],
  ssid: Ssid | undefined,
  formChanges: Partial<Ssid>[],
): Ssid | undefined => (ssid ? findSsid(ssidList, ssid, formChanges) : findCreatedSsid(ssidList, formChanges));

/** Whether another SSID has its number. It may also be the same one under a new name. */
export const isReplaced = (ssidList: Ssid[], ssid: Ssid): boolean =>
  ssidList.some((otherSsid) => sameSsid(otherSsid, ssid));

/**
 * Returns the list of Wi-Fis with `ssid` changed, or with a new one if `ssid` is missing. Throws if another user has
 * deleted `ssid`, or changed the same fields since it was read. Throws also if there would be two Wi-Fis for guests.
 * `earlierTries`: what the same form has sent before. It may have arrived.
 */
export const withChanges = (
  ssidList: Ssid[],
  ssid: Ssid | undefined,
  changes: Partial<Ssid>,
  earlierTries: Partial<Ssid>[] = [],
): Ssid[] => {
  const currentSsid = findSsidOfForm(ssidList, ssid, [changes, ...earlierTries]);
  if (ssid && !currentSsid) {
    const key = isReplaced(ssidList, ssid) ? 'NetSceneSmart.changedMeanwhile' : 'EditNetInfo.goneMeanwhile';
    throw new Error(I18n.t(key, { name: ssid.ssidName }));
  }
  // After an earlier try, the changes may be the form's own.
  if (ssid && currentSsid && !earlierTries.length) demandUnchanged(ssid.ssidName, currentSsid, ssid, changes);

  const isWantedForGuests = changes.isGuest === 'true';
  const isForGuestsNow = !!currentSsid && hasGuestNumber(currentSsid);
  const becomesGuest = isWantedForGuests && !isForGuestsNow;
  // The Wi-Fi for guests has a fixed number, so an earlier try that has given it to them can't be taken back.
  const isTakenBack = isForGuestsNow && !isWantedForGuests && earlierTries.some(({ isGuest }) => isGuest === 'true');
  if (isTakenBack || (becomesGuest && ssidList.some(hasGuestNumber))) {
    throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
  }
  if (!currentSsid) return [...ssidList, { ssidName: '', ...changes }];

  const nextSsid: Ssid = { ...currentSsid, ...changes };
  if (becomesGuest) {
    // The network gives it the guests' number.
    delete nextSsid.wlanId;
    delete nextSsid.id;
  }
  return ssidList.map((otherSsid) => (otherSsid === currentSsid ? nextSsid : otherSsid));
};
