import { store } from '#/core/store/store';
import { placeName } from '#/core/text/placeName';
import { nbGetCountryCode, nbGetPykCountryRadio, nbSetPykCountryCode } from '#/services/device/bridges/bridgeDocuments';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type Ask = ReturnType<typeof useBridge>;
export type Country = { name: string; shortName: string };

/** The code of the country whose rules all bridges follow; new ones have none. */
export const readCountryCode = async (ask: Ask) =>
  (await ask((weburl, sid) => nbGetCountryCode(weburl, sid, true))).radioList?.[0]?.country;

/** The countries that bridges can be set to, the one that is set, and the user's own. */
export const initCountryCode = async (ask: Ask) => {
  const list: Country[] = await ask((weburl, sid) => nbGetPykCountryRadio(weburl, sid, 'countrylist', true));
  const code = await readCountryCode(ask);
  const address = store.getState().app.nimboAuth?.address;
  return {
    ...{ list, code },
    present: list.find(({ shortName }) => shortName === code),
    usual: list.find(({ name }) => name === address),
  };
};

/** Tells all bridges their country. */
export const saveCountryCode = (ask: Ask, country: string): Promise<void> =>
  writeOverLink(
    () => ask((weburl, sid) => nbSetPykCountryCode(weburl, sid, country, true)),
    async () => (await readCountryCode(ask)) === country,
  );

export const nameOfCountry = ({ shortName, name }: Country) => placeName(shortName, name);
