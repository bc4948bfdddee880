import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { placeName } from '#/core/text/placeName';
import { useRead } from '#/core/useRead';
import { get, nimboPost } from '#/services/cloud/transport';
import { withTries } from '../shared/withTries';
import type { Pick } from './pick';

/** As the cloud knows it: its English name, its two letters, and the region in which its accounts are kept. */
export type Country = { name: string; code: string; area: string };

type CountryPick = Pick & { country: Country };

/** What some are called besides their names. */
const otherNames: Record<string, string> = { AE: 'UAE', GB: 'UK Britain England', NL: 'Holland', US: 'USA America' };

const pickOf = (country: Country): CountryPick => {
  const { name, code } = country;
  const title = placeName(code, name);
  return { key: code, title, note: title === name ? code : `${name}, ${code}`, words: otherNames[code], country };
};

/** All countries by their names in the user's language. */
const readCountries = async () => {
  const { countryList = [] } = await withTries(() => nimboPost<{ countryList?: Country[] }>('/country'));
  const { compare } = new Intl.Collator(I18n.locale);
  const picks = countryList.map(pickOf).sort((a, b) => compare(a.title, b.title));
  return { success: picks.length > 0, msg: I18n.t('netInfo.poorNetTip'), picks };
};

export const useCountries = () => useRead(['countries', I18n.locale], readCountries);

/** A country that the cloud keeps by its English name, as the user's language calls it. */
export const useCountryTitle = (name: string): string =>
  useCountries().data?.picks.find(({ country }) => country.name === name)?.title ?? name;

/** The country in which the phone seems to be; none when nobody can tell. */
export const detectCountry = async (picks: CountryPick[]): Promise<Country | undefined> => {
  try {
    const { country } = await get<{ country?: string }>(Urls.countryTest);
    return picks.find((pick) => pick.country.name === country)?.country;
  } catch {
    return undefined;
  }
};

/** The cloud that keeps the accounts of an area. */
export const cloudOf = (area: string): string => (['EU', 'RU'].includes(area) ? area : 'AS');
