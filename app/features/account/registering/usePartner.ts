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

/** The distributor that the user works with, and the contact person there. They depend on the country. */
export const usePartner = (country: Country | undefined) => {
  const [showPartner, setShown] = useState(false);
  const [loading, setLoading] = useState(false);
  const [found, setFound] = useState<{ of?: string; vads: Vad[] }>({ vads: [] });
  const [vad, setVad] = useState<Vad>();
  const [sales, setSales] = useState<VadSale[]>([]);
  const [sale, setSale] = useState<VadSale>();
  const asked = useRef<unknown>(undefined);

  const forget = () => {
    setVad(undefined);
    setSales([]);
    setSale(undefined);
  };

  const load = async ({ code }: Country) => {
    asked.current = code;
    setLoading(true);
    try {
      const vads = await getVads(code);
      if (asked.current !== code) return;
      setFound({ of: code, vads });
      if (!vads.length) toast.showCenterTips(I18n.t('Partner.vadNull'));
    } catch (error) {
      if (asked.current !== code) return;
      if (error instanceof AccountRefused) toast.showCenterTips(I18n.t('Partner.vadFail'));
      else {
        setShown(false);
        toast.showCenterTips(sentences(I18n.t('Partner.vadFail'), reasonOf(error)), 5000);
      }
    }
    setLoading(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another country has other distributors
  useEffect(() => {
    forget();
    if (showPartner && country && found.of !== country.code) void load(country);
    return () => {
      asked.current = undefined;
      setLoading(false);
    };
  }, [country, showPartner]);

  const isKnown = !!country && found.of === country.code;
  const vads = isKnown ? found.vads : [];
  /** Returns the key of the note about the distributors, or undefined while they are read or can be chosen. */
  const note = () => {
    if (!showPartner) return 'Partner.registerTip';
    if (!country) return 'Partner.countryFirst';
    if (loading || vads.length) return undefined;
    return isKnown ? 'Partner.vadNull' : 'Partner.vadFail';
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
    chooseVad: async (chosen: Vad) => {
      forget();
      setVad(chosen);
      asked.current = chosen;
      setLoading(true);
      const people = await getVadSales(chosen, country?.name ?? '');
      if (asked.current !== chosen) return;
      setSales(people);
      setLoading(false);
    },
    chooseSale: setSale,
  };
};
