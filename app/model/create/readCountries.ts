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

/** Where the network's radios are, as "DE". */
const readPresent = async (network: NetworkRecord, fromNimbo: boolean) => {
  if (fromNimbo) return (await readRadioPlan(network)).countryCode;
  return (await kestroGetWireless(network)).radioList?.[0]?.country;
};

/** What networks have until somebody chooses. */
const DEFAULT_COUNTRY = 'CN';

/**
 * The countries that a network's radios can be in, and the one to begin with: for a network at work the one that was
 * chosen for it, for a new one, or where that can't be read, the user's own.
 */
export const readCountries = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  isAtWork: boolean,
): Promise<Countries> => {
  const list = await readList(network, fromNimbo);
  const present = isAtWork ? await readPresent(network, fromNimbo).catch(() => undefined) : undefined;
  const address = store.getState().app.nimboAuth?.address;
  const usual =
    list.find(({ shortName }) => shortName === present && shortName !== DEFAULT_COUNTRY) ??
    list.find(({ name }) => name === address) ??
    list.find(({ name }) => name === 'China') ??
    list[0];
  return { list, usual };
};
