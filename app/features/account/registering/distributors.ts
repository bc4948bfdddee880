import { Urls } from '#/core/constants/Urls';
import type { ProxyRequest } from '#/services/cloud/cloudCall';
import { nimboPostIntl } from '#/services/cloud/transport';
import { demandDone, type Reply } from '../shared/refusals';
import { retryUnanswered } from '../shared/retryUnanswered';

/** A distributor. */
export type Vad = { companyCode: string; companyName: string };
/** One of a distributor's sales people. */
export type VadSale = { userId: string; userName: string };

type Search = Partial<Vad> & { countryCode?: string; country?: string };

const askPartners = <T>(route: string, data: Search): Promise<Reply & { data?: T[] }> => {
  const body: ProxyRequest = { method: 'POST', route, data, timeout: 8000 };
  return nimboPostIntl(Urls.nimboPath.partnerProxy, body);
};

/** The country's distributors. */
export const getVads = async (countryCode: string): Promise<Vad[]> => {
  const reply = await retryUnanswered(() => askPartners<Vad>(Urls.partnerIntlPath.getVadAll, { countryCode }));
  return demandDone(reply).data ?? [];
};

/** Returns the distributor's sales people, or none if they can't be read. */
export const getVadSales = async ({ companyCode, companyName }: Vad, country: string): Promise<VadSale[]> => {
  try {
    const body: Search = { companyCode, companyName, country: country.trim() };
    return demandDone(await askPartners<VadSale>(Urls.partnerIntlPath.getVadList, body)).data ?? [];
  } catch {
    return [];
  }
};
