import { useEffect, useRef, useState } from 'react';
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
  const [loading, setLoading] = useState(false);
  const [countryVads, setCountryVads] = useState<{ countryCode?: string; vads: Vad[] }>({ vads: [] });
  const [vad, setVad] = useState<Vad>();
  const [sales, setSales] = useState<VadSale[]>([]);
  const [sale, setSale] = useState<VadSale>();
  const latestRequest = useRef<unknown>(undefined);

  const clearChoice = () => {
    setVad(undefined);
    setSales([]);
    setSale(undefined);
  };

  /** Reads the distributors of a country. Ignores the answer if the user has chosen another country meanwhile. */
  const loadVads = async ({ code }: Country) => {
    latestRequest.current = code;
    setLoading(true);
    try {
      const vads = await getVads(code);
      if (latestRequest.current !== code) return;
      setCountryVads({ countryCode: code, vads });
      if (!vads.length) toast.showCenterTips(I18n.t('Partner.vadNull'));
    } catch (error) {
      if (latestRequest.current !== code) return;
      if (error instanceof AccountRefused) toast.showCenterTips(I18n.t('Partner.vadFail'));
      else {
        // Turning the switch on again repeats the request.
        setShown(false);
        toast.showCenterTips(sentences(I18n.t('Partner.vadFail'), reasonOf(error)), 5000);
      }
    }
    setLoading(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another country has other distributors
  useEffect(() => {
    clearChoice();
    if (showPartner && country && countryVads.countryCode !== country.code) void loadVads(country);
    return () => {
      latestRequest.current = undefined;
      setLoading(false);
    };
  }, [country, showPartner]);

  const areVadsRead = !!country && countryVads.countryCode === country.code;
  const vads = areVadsRead ? countryVads.vads : [];
  /** Returns the key of the note about the distributors, or undefined while they are read or can be chosen. */
  const note = () => {
    if (!showPartner) return 'Partner.registerTip';
    if (!country) return 'Partner.countryFirst';
    if (loading || vads.length) return undefined;
    return areVadsRead ? 'Partner.vadNull' : 'Partner.vadFail';
  };

  return {
    showPartner,
    loading,
    note: note(),
    vad: showPartner ? vad : undefined,
    vads: showPartner ? vads : [],
    sale: showPartner ? sale : undefined,
    sales: showPartner ? sales : [],
    toggle: setShown,
    chooseVad: async (newVad: Vad) => {
      clearChoice();
      setVad(newVad);
      latestRequest.current = newVad;
      setLoading(true);
      const newSales = await getVadSales(newVad, country?.name ?? '');
      if (latestRequest.current !== newVad) return;
      setSales(newSales);
      setLoading(false);
    },
    chooseSale: setSale,
  };
};
