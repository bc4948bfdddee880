import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { type CountedNetwork, isAllKumaAPOnline, isKumaApOnline } from '#/model/catalog/deviceKinds';
import { GUEST_WLAN_ID } from '#/model/scene/config/initNewItem';

// How many SSIDs a network may have, and which numbers new ones get.

/** The plans for all networks of a project never have more. */
export const MOST_PLANNED_SSIDS = 8;

/** How many SSIDs the network may have. */
export const mostSsids = (network: CountedNetwork): number =>
  Constant.isIntlVersion() && isKumaApOnline(network) ? 16 : 8;

/** Returns why the network can't get another SSID, or undefined if it can. `count`: how many it has. */
export const whyNoMoreSsids = (network: CountedNetwork, count: number): string | undefined => {
  const number = mostSsids(network);
  return count < number ? undefined : I18n.t('wifi.maxNumber', { number });
};

/** Whether a number is reserved for guests. If all access points are `kuma`, none is. */
export const reservesGuestNumber = (network: CountedNetwork): boolean =>
  !(Constant.isIntlVersion() && isAllKumaAPOnline(network));

/**
 * Returns the free numbers in the order in which new SSIDs get them. If one is reserved for guests, it is the last.
 * `most`: how many SSIDs there may be.
 */
export const freeNumbers = (takenNumbers: number[], most: number, hasGuestNumber = true): number[] => {
  const numbers = Array.from({ length: most }, (_, index) => index + 1).filter(
    (number) => !takenNumbers.includes(number),
  );
  const isLast = (number: number) => hasGuestNumber && number === GUEST_WLAN_ID;
  return [...numbers.filter((number) => !isLast(number)), ...numbers.filter(isLast)];
};

/** Whether another SSID can only be that for guests. */
export const isOnlyGuestNumberFree = (takenNumbers: number[], most: number): boolean =>
  freeNumbers(takenNumbers, most)[0] === GUEST_WLAN_ID;

/** Returns the number for a new SSID that isn't for guests. Throws if there is none. */
export const demandFreeNumber = (takenNumbers: number[], most: number, hasGuestNumber = true): number => {
  const [number] = freeNumbers(takenNumbers, most, hasGuestNumber);
  if (!number) throw new Error(I18n.t('wifi.maxNumber', { number: most }));
  if (hasGuestNumber && number === GUEST_WLAN_ID) throw new Error(I18n.t('wifi.onlyGuestsLeft'));
  return number;
};
