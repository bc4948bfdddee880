/*
 * Holds the state of a form part in which the user picks a distributor for the country and then a
 * person there. An effect fetches the distributors once the part is shown and a country is set,
 * and `chooseVad` fetches the people of the chosen one. Both requests share `asked`, which names
 * the latest question, so that a late answer to an older one is dropped.
 */
import { useEffect, useRef, useState } from 'react';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { type Country, getVadSales, getVads, type Vad, type VadSale } from './registration';

/** The distributor with whom the user works, and the person there. They belong to the country. */
export const usePartner = (country: Country | undefined) => {
  const [showPartner, setShown] = useState(false);
  const [loading, setLoading] = useState(false);
  // `of` is the country code the list belongs to. An empty list is kept too, so that country isn't
  // asked again.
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
      // Leaves `loading` alone, because it now belongs to whoever changed `asked`.
      if (asked.current !== code) return;
      setFound({ of: code, vads });
      if (!vads.length) toast.showCenterTips(I18n.t('Partner.vadNull'));
    } catch (error) {
      if (asked.current !== code) return;
      // Hiding the part lets the user retry by showing it again, since `found` still lacks this
      // country.
      setShown(false);
      toast.showCenterTips(`${I18n.t('Partner.vadFail')} ${(error as Error).message}`, 5000);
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

  return {
    showPartner,
    loading,
    vad: showPartner ? vad : undefined,
    vads: found.of === country?.code ? found.vads : [],
    sale: showPartner ? sale : undefined,
    sales,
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
