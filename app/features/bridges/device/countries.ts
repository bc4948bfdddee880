import { placeName } from '#/core/text/placeName';
import { nbGetCountryCode, nbGetPykCountryRadio } from '#/services/device/bridges/bridgeDocuments';
import type { useBridge } from '../access/useBridge';

export type Country = { name: string; shortName: string };

/** The countries that bridges can be set to, and the code of the one that they are; new ones have none. */
export const readCountries = async (ask: ReturnType<typeof useBridge>) => {
  const list: Country[] = await ask((weburl, sid) => nbGetPykCountryRadio(weburl, sid, 'countrylist', true));
  const { radioList } = await ask((weburl, sid) => nbGetCountryCode(weburl, sid, true));
  return { list, code: radioList?.[0]?.country };
};

export const nameOfCountry = ({ shortName, name }: Country) => placeName(shortName, name);
