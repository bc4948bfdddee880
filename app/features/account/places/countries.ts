import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { placeName } from '#/core/text/placeName';
import { useRead } from '#/core/useRead';
import { get, nimboPost } from '#/services/cloud/transport';
import { retryUnanswered } from '../shared/retryUnanswered';
import type { Pick } from './pick';

/** A country's English name, its two-letter code, and the region that keeps its accounts. */
export type Country = { name: string; code: string; area: string };

type CountryPick = Pick & { country: Country };

/** Other names by which countries are found. */
const otherNames: Record<string, string> = { AE: 'UAE', GB: 'UK Britain England', NL: 'Holland', US: 'USA America' };

const pickOf = (country: Country): CountryPick => {
  const { name, code } = country;
  const title = placeName(code, name);
  return { key: code, title, note: title === name ? code : `${name}, ${code}`, words: otherNames[code], country };
};

/** Reads all countries, sorted by their names in the user's language. */
const readCountries = async () => {
  const { countryList = [] } = await retryUnanswered(() => nimboPost<{ countryList?: Country[] }>('/country'));
  const { compare } = new Intl.Collator(I18n.locale);
  const picks = countryList.map(pickOf).sort((a, b) => compare(a.title, b.title));
  return { success: picks.length > 0, msg: I18n.t('netInfo.poorNetTip'), picks };
};

export const useCountries = () => useRead(['countries', I18n.locale], readCountries);

/** Returns a country's name in the user's language. The cloud knows it by its English name. */
export const useCountryTitle = (name: string): string =>
  useCountries().data?.picks.find(({ country }) => country.name === name)?.title ?? name;

/** Returns the country that the phone seems to be in, if known. */
export const detectCountry = async (picks: CountryPick[]): Promise<Country | undefined> => {
  try {
    const { country } = await get<{ country?: string }>(Urls.countryTest);
    return picks.find((pick) => pick.country.name === country)?.country;
  } catch {
    return undefined;
  }
};

/** Returns the cloud that keeps the accounts of an area. */
export const cloudOf = (area: string): string => (['EU', 'RU'].includes(area) ? area : 'AS');
