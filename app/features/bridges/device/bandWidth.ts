import { Canceled } from '#/core/changes/Canceled';
import { Constant } from '#/core/constants/Constant';
import { nbGetPykWireless, nbSetPykBandWidth } from '#/services/device/bridges/bridgeDocuments';
import type { useBridge } from '../access/useBridge';
import {
  type Country,
  initCountryCode,
  isCountryOfAll,
  proposedCountry,
  readCountryCode,
  saveCountryCode,
} from './countries';
import { writeOverLink } from './writeOverLink';

type BridgeRunner = ReturnType<typeof useBridge>;

export type BandWidth = {
  /** In MHz. */
  choices: string[];
  bandWidth: string;
  /** Empty in the domestic edition, or if they can't be read. */
  countries: Country[];
  /** The bridges' current country, if any. */
  code?: string;
  /** The chosen country, at first the current or a proposed one. Undefined keeps the current one. */
  country?: string;
};

const widths: Record<string, string[]> = { '2.4G': ['20', '40'], '5G': ['20', '40', '80'] };

const DOMESTIC_COUNTRY = 'CN';

const readCountry = async (runAtBridge: BridgeRunner): Promise<Omit<BandWidth, 'choices' | 'bandWidth'>> => {
  try {
    if (!Constant.isIntlVersion())
      return { countries: [], code: await readCountryCode(runAtBridge), country: DOMESTIC_COUNTRY };
    const countries = await initCountryCode(runAtBridge);
    const { list, code } = countries;
    return { countries: list, code, country: code || proposedCountry(countries)?.shortName };
  } catch (error) {
    if (error instanceof Canceled) throw error;
    return { countries: [] };
  }
};

const readWidth = async (runAtBridge: BridgeRunner, sn: string) =>
  (await runAtBridge((weburl, sid) => nbGetPykWireless(weburl, sid, true, sn))).radioList?.[0];

export const readBandWidth = async (runAtBridge: BridgeRunner, sn: string): Promise<BandWidth> => {
  const { type = '', bandWidth = '20' } = (await readWidth(runAtBridge, sn)) ?? {};
  return { choices: widths[type] ?? [], bandWidth, ...(await readCountry(runAtBridge)) };
};

export type Changes = { bandWidth?: string; country?: string };

/**
 * Writes the country of all wireless bridges and the channel width of this one's link, but only what they don't have
 * yet.
 */
export const saveBandWidthConfig = async (
  runAtBridge: BridgeRunner,
  sn: string,
  { bandWidth, country }: Changes,
): Promise<void> => {
  const hasWidth = async () => (await readWidth(runAtBridge, sn))?.bandWidth === bandWidth;
  const hasCountry = async () => !country || isCountryOfAll(runAtBridge, country, sn);
  // Both are read first, because the first write interrupts the links.
  const newCountry = (await hasCountry()) ? undefined : country;
  const newWidth = bandWidth && !(await hasWidth()) ? bandWidth : undefined;
  if (newCountry) await saveCountryCode(runAtBridge, newCountry, hasCountry);
  if (newWidth) {
    await writeOverLink(
      () => runAtBridge((weburl, sid) => nbSetPykBandWidth(weburl, sid, newWidth, true, sn)),
      hasWidth,
    );
  }
};
