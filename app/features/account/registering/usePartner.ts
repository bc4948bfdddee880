import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { Country } from '../places/countries';
import { AccountRefused } from '../shared/refusals';
import { getVadSales, getVads, type Vad, type VadSale } from './distributors';

const reasonOf = (error: unknown) => {
  const { message, code } = error as { message: string; code?: number };
  return code ? `${message} (${code})` : message;
};

/**
 * Lets the user name the distributor that he works with (`vad`) and a sales person there (`sale`). Reads the
 * distributors of the country once he wants to, and the sales people once he has chosen a distributor.
 */
export const usePartner = (country: Country | undefined) => {
  const [showPartner, setShown] = useState(false);
  const [chosenVad, chooseVad] = useState<Vad>();
  const [chosenSale, chooseSale] = useState<VadSale>();

  const vadsQuery = useQuery({
    queryKey: ['distributors of a country', country?.code],
    queryFn: async () => {
      try {
        const countryVads = await getVads(country?.code ?? '');
        if (!countryVads.length) toast.showCenterTips(I18n.t('Partner.vadNull'));
        return countryVads;
      } catch (error) {
        if (error instanceof AccountRefused) toast.showCenterTips(I18n.t('Partner.vadFail'));
        else {
          // Turning the switch on again repeats the request.
          setShown(false);
          toast.showCenterTips(sentences(I18n.t('Partner.vadFail'), reasonOf(error)), 5000);
        }
        throw error;
      }
    },
    enabled: showPartner && !!country,
  });
  const vads = (showPartner && vadsQuery.data) || [];
  // Another country has other distributors.
  const vad = vads.find(({ companyCode }) => companyCode === chosenVad?.companyCode);

  const salesQuery = useQuery({
    queryKey: ['sales people of a distributor', vad?.companyCode, country?.name],
    queryFn: async () => (vad ? getVadSales(vad, country?.name ?? '') : []),
    enabled: !!vad,
  });
  const sales = (vad && salesQuery.data) || [];

  const loading = vadsQuery.isFetching || salesQuery.isFetching;
  /** Returns the key of the note about the distributors, or undefined while they are read or can be chosen. */
  const note = () => {
    if (!showPartner) return 'Partner.registerTip';
    if (!country) return 'Partner.countryFirst';
    if (loading || vads.length) return undefined;
    return vadsQuery.isError ? 'Partner.vadFail' : 'Partner.vadNull';
  };

  return {
    showPartner,
    loading,
    note: note(),
    vad,
    vads,
    sale: sales.find(({ userId }) => userId === chosenSale?.userId),
    sales,
    toggle: setShown,
    chooseVad,
    chooseSale,
  };
};
