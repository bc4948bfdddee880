import { Urls } from '#/core/constants/Urls';
import { get, nimboPost, nimboPostIntl } from '#/services/cloud/transport';
import { accepted, type Reply } from './say';

const TRIES = 3;

export type Country = { name: string; code: string; area: string };
/** A distributor of a country, and one of its sales people. */
export type Vad = { companyCode: string; companyName: string };
export type VadSale = { userId: string; userName: string };

/** Asks again at once while no answer comes. */
const withTries = async <T>(ask: () => Promise<T>, left = TRIES): Promise<T> => {
  try {
    return await ask();
  } catch (error) {
    if (left <= 1) throw error;
    return withTries(ask, left - 1);
  }
};

export const getCountries = async (): Promise<Country[]> => {
  const { countryList = [] } = await withTries(() => nimboPost<{ countryList?: Country[] }>('/country'));
  return countryList;
};

/** The country in which the phone seems to be; none when nobody can tell. */
export const detectCountry = async (countries: Country[]): Promise<Country | undefined> => {
  try {
    const { country } = await get<{ country?: string }>(Urls.countryTest);
    return countries.find(({ name }) => name === country);
  } catch {
    return undefined;
  }
};

/** Countries with that text in their name or code. */
export const proposals = (countries: Country[], typed: string): Country[] => {
  const text = typed.trim().toLowerCase();
  return text ? countries.filter(({ name, code }) => [name, code].some((own) => own.toLowerCase().includes(text))) : [];
};

/** The cloud that keeps the accounts of an area. */
export const cloudOf = (area: string): string => (['EU', 'RU'].includes(area) ? area : 'AS');

const askPartners = <T>(route: string, data: object): Promise<Reply & { data?: T[] }> =>
  nimboPostIntl(Urls.nimboPath.partnerProxy, { method: 'POST', route, data, timeout: 8000 });

/** The country's distributors. */
export const getVads = async (countryCode: string): Promise<Vad[]> => {
  const reply = await withTries(() => askPartners<Vad>(Urls.partnerIntlPath.getVadAll, { countryCode }));
  return accepted(reply).data ?? [];
};

/** The distributor's sales people; none when they cannot be read. */
export const getVadSales = async ({ companyCode, companyName }: Vad, country: string): Promise<VadSale[]> => {
  try {
    const body = { companyCode, companyName, country: country.trim() };
    return accepted(await askPartners<VadSale>(Urls.partnerIntlPath.getVadList, body)).data ?? [];
  } catch {
    return [];
  }
};

export const NO_ACCOUNT = 24;
export const REGISTERED = 1045;
/** Registered, and still to be activated by the link in the mail. */
export const isUnactivated = (code?: number): boolean => code === 1074 || code === 1070;

/** What the cloud knows of a mail address; `area` is where its activation link is sent from. */
export const getMailState = (account: string): Promise<Reply & { area?: string }> => {
  const path = '/service/api/internationalRegister/check/activation/state?account=';
  const body = { method: 'GET', route: path + encodeURIComponent(account), timeout: 12000 };
  return nimboPost(Urls.nimboPath.proxyNoKey, body, {}, 12000);
};
