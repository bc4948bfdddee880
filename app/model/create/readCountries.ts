import { store } from '#/core/store/store';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type Country, readRadioCountries, readRadioPlan } from '#/services/cloud/radioCountry';
import { kestroCountryChannelList } from '#/services/device/country';
import { kestroGetWireless } from '#/services/device/wireless';

const readList = async (network: NetworkRecord, fromNimbo: boolean): Promise<Country[]> => {
  if (fromNimbo) return readRadioCountries();
  const answer: unknown = await atMainDevice(network, () => kestroCountryChannelList(network));
  return Array.isArray(answer) ? answer : [];
};

export type Countries = { list: Country[]; usual?: Country };

/** Returns the country of the network's radios, such as "DE". */
const readCurrentCountry = async (network: NetworkRecord, fromNimbo: boolean) => {
  if (fromNimbo) return (await readRadioPlan(network)).countryCode;
  return (await kestroGetWireless(network)).radioList?.[0]?.country;
};

/** Networks have it until a country is chosen. */
const DEFAULT_COUNTRY = 'CN';

/**
 * Returns the countries for a network's radios, and the usual one to begin with. For a network at work, that is the one
 * chosen for it. For a new one, or if it can't be read, it is the user's own.
 */
export const readCountries = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  isAtWork: boolean,
): Promise<Countries> => {
  const list = await readList(network, fromNimbo);
  const current = isAtWork ? await readCurrentCountry(network, fromNimbo).catch(() => undefined) : undefined;
  const userCountry = store.getState().app.nimboAuth?.address;
  const usualCountry =
    list.find(({ shortName }) => shortName === current && shortName !== DEFAULT_COUNTRY) ??
    list.find(({ name }) => name === userCountry) ??
    list.find(({ name }) => name === 'China') ??
    list[0];
  return { list, usual: usualCountry };
};
