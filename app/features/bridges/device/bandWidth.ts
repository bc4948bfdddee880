import { Canceled } from '#/core/Canceled';
import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import {
  nbGetCountryCode,
  nbGetPykWireless,
  nbSetPykBandWidth,
  nbSetPykCountryCode,
} from '#/services/device/bridges/bridgeDocuments';
import type { useBridge } from '../access/useBridge';
import { type Country, readCountries } from './countries';
import { writeOverLink } from './writeOverLink';

type Ask = ReturnType<typeof useBridge>;

export type BandWidth = {
  /** MHz. */
  choices: string[];
  bandWidth: string;
  /** Empty where nobody chooses one, or where they can't be read. */
  countries: Country[];
  /** The country that the bridges have by now, if any. */
  code?: string;
  /** The one that is chosen; undefined: it stays as it is. */
  country?: string;
};

const widths: Record<string, string[]> = { '2.4G': ['20', '40'], '5G': ['20', '40', '80'] };

/** Where bridges of the domestic edition stand. */
const HOME = 'CN';

/** For bridges without a country: the user's own, if they can be set to it. */
const usualCountry = (list: Country[]) => {
  const { address } = store.getState().app.nimboAuth ?? {};
  const named = (wanted: unknown) => list.find(({ name }) => name === wanted);
  return (named(address) ?? named('United States') ?? list[0])?.shortName;
};

const presentCountry = async (ask: Ask) =>
  (await ask((weburl, sid) => nbGetCountryCode(weburl, sid, true))).radioList?.[0]?.country;

const readCountry = async (ask: Ask): Promise<Pick<BandWidth, 'countries' | 'code' | 'country'>> => {
  const isIntl = Constant.isIntlVersion();
  try {
    if (!isIntl) return { countries: [], code: await presentCountry(ask), country: HOME };
    const { list, code } = await readCountries(ask);
    return { countries: list, code, country: code ?? usualCountry(list) };
  } catch (error) {
    if (error instanceof Canceled) throw error;
    return { countries: [], country: isIntl ? undefined : HOME };
  }
};

const readWidth = async (ask: Ask, sn: string) =>
  (await ask((weburl, sid) => nbGetPykWireless(weburl, sid, true, sn))).radioList?.[0];

export const readBandWidth = async (ask: Ask, sn: string): Promise<BandWidth> => {
  const { type = '', bandWidth = '20' } = (await readWidth(ask, sn)) ?? {};
  return { choices: widths[type] ?? [], bandWidth, ...(await readCountry(ask)) };
};

export type Changes = { bandWidth?: string; country?: string };

/** Writes what the bridges don't have yet: the country of all, then the width of this one's link. */
export const saveBandWidthConfig = async (ask: Ask, sn: string, { bandWidth, country }: Changes): Promise<void> => {
  const hasCountry = async () => (await presentCountry(ask)) === country;
  const hasWidth = async () => (await readWidth(ask, sn))?.bandWidth === bandWidth;
  // Both are asked for before the first of them breaks the links off.
  const newCountry = country && !(await hasCountry()) ? country : undefined;
  const newWidth = bandWidth && !(await hasWidth()) ? bandWidth : undefined;
  if (newCountry) {
    await writeOverLink(() => ask((weburl, sid) => nbSetPykCountryCode(weburl, sid, newCountry, true)), hasCountry);
  }
  if (newWidth) {
    await writeOverLink(() => ask((weburl, sid) => nbSetPykBandWidth(weburl, sid, newWidth, true, sn)), hasWidth);
  }
};
