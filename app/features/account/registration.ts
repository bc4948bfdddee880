import { Urls } from '#/core/constants/Urls';
import { nimboPost, nimboPostIntl } from '#/services/cloud/transport';
import { demandDone, type Reply } from './refusals';
import { withTries } from './withTries';

/** A distributor of a country, and one of its sales people. */
export type Vad = { companyCode: string; companyName: string };
export type VadSale = { userId: string; userName: string };

const askPartners = <T>(route: string, data: object): Promise<Reply & { data?: T[] }> =>
  nimboPostIntl(Urls.nimboPath.partnerProxy, { method: 'POST', route, data, timeout: 8000 });

/** The country's distributors. */
export const getVads = async (countryCode: string): Promise<Vad[]> => {
  const reply = await withTries(() => askPartners<Vad>(Urls.partnerIntlPath.getVadAll, { countryCode }));
  return demandDone(reply).data ?? [];
};

/** The distributor's sales people; none when they cannot be read. */
export const getVadSales = async ({ companyCode, companyName }: Vad, country: string): Promise<VadSale[]> => {
  try {
    const body = { companyCode, companyName, country: country.trim() };
    return demandDone(await askPartners<VadSale>(Urls.partnerIntlPath.getVadList, body)).data ?? [];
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
