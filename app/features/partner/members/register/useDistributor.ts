import { useState } from 'react';
import { tell } from '#/components/overlay/tell';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { getVadAll, getVadList, type VadCompany, type VadSale } from '../../accounts/partnerCalls';
import { failsWith } from '../../failsWith';
import type { PartnerApplication } from './application';

type Region = { code: string; name: string };

export type Distributor = {
  country?: Region;
  vads: VadCompany[];
  vad?: VadCompany;
  /** The distributor's sales people. Undefined until they are read. */
  sales?: VadSale[];
  sale?: VadSale;
};

const readVads = async (country: Region): Promise<VadCompany[]> =>
  (await failsWith('Partner.vadFail', ensureSuccess(getVadAll(country.code)))).data ?? [];

const readSales = async (vad: VadCompany, country: Region): Promise<VadSale[]> =>
  (await failsWith('Partner.vadSalesFail', ensureSuccess(getVadList(vad, country.name)))).data ?? [];

/** Returns the distributor of an earlier application, if he still exists. What can't be read has to be chosen anew. */
export const readDistributor = async (application: PartnerApplication): Promise<Distributor> => {
  const { countryCode: code, countryName: name = '', vadCode, vadSale } = application;
  if (!code) return { vads: [] };
  const country = { code, name };
  const vads = await readVads(country).catch(() => []);
  const vad = vads.find(({ companyCode }) => companyCode === vadCode);
  const sales = vad ? await readSales(vad, country).catch(() => undefined) : undefined;
  return { country, vads, vad, sales, sale: sales?.find(({ userId }) => userId === vadSale) };
};

/**
 * Holds the chosen country, one of its distributors (`vad`), and one of the distributor's sales people, with functions
 * to choose them. A new choice clears those below it and reads what can be chosen next.
 */
export const useDistributor = (firstDistributor: Distributor) => {
  const [chosenDistributor, setChosenDistributor] = useState(firstDistributor);
  const readingVads = useWrite(
    async (country: Region) => ({ country, vads: await readVads(country) }),
    [],
    (choice) => (choice.vads.length ? setChosenDistributor(choice) : tell('Common.Notice', I18n.t('Partner.vadNull'))),
  );
  const readingSales = useWrite(readSales, [], (sales) => setChosenDistributor((current) => ({ ...current, sales })));
  return {
    ...chosenDistributor,
    isBusy: readingVads.isBusy || readingSales.isBusy,
    chooseCountry: readingVads.run,
    chooseVad: (vad: VadCompany | undefined) => {
      setChosenDistributor(({ country, vads }) => ({ country, vads, vad }));
      if (vad && chosenDistributor.country) readingSales.run(vad, chosenDistributor.country);
    },
    chooseSale: (sale: VadSale | undefined) => setChosenDistributor((current) => ({ ...current, sale })),
  };
};
