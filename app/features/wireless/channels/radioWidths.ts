/*
 * Reads and saves the channel widths and the country of a network's radios, either through the
 * cloud or at the main device, as `fromNimbo` decides. Reading yields the current widths together
 * with those offered in the current country; `readOfferedWidths` gets the offer for another
 * country. Saving takes just the changes, not the state that was read. Radios are counted from 0
 * here, but from 1 in the cloud's fields and in the device's `radioIndex`.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { changeRadioPlan } from '#/model/settings/changeRadioPlan';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand } from '#/services/cloud/cloudCall';
import { type Country, readRadioCountries, readRadioPlan } from '#/services/cloud/radioCountry';
import { withTenant } from '#/services/cloud/tenants';
import { kestroAcRadioSet, kestroBandwidthByCountry, kestroCountryChannelList } from '#/services/device/country';
import type { DeviceNetwork } from '#/services/device/deviceNetwork';
import { kestroGetWireless } from '#/services/device/wireless';

/** The widths that a country allows for each radio, "auto" first; a radio without any can't be used there. */
type OfferedWidths = [low: string[], high: string[], second: string[]];

/** Widths in MHz or "auto", as text; empty for a radio that isn't there. */
export type Widths = [string, string, string];

/**
 * `widths` and `offeredWidths` have the same order of radios, and the offer belongs to
 * `countryCode`.
 */
export type RadioState = {
  countries: Country[];
  countryCode: string;
  widths: Widths;
  offeredWidths: OfferedWidths;
};

/** What the user has changed; a radio that isn't named stays as it is. */
export type RadioChange = { countryCode?: string; widths: { [radio in 0 | 1 | 2]?: string } };

const allWidths = ['20', '40', '80', '160'];
/**
 * An empty list stays empty instead of becoming "auto" alone, because emptiness marks a radio that
 * can't be used.
 */
const withAuto = (widths: string[]) => (widths.length ? ['auto', ...widths] : []);

/**
 * Looks up a key for each band and width: if `channel5g20` and `channel5g80` are the table's
 * filled 5 GHz entries, the 5 GHz offer is "auto", "20", "80".
 */
const readWidthsFromCloud = async (network: NetworkRecord, code: string): Promise<OfferedWidths> => {
  const table = await withTenant(network, () =>
    demand<Record<string, string>>({
      method: 'GET',
      route: Urls.nimboPath.getRadioListIndoor(code.toLowerCase(), 'indoor'),
      timeout: 8000,
    }),
  );
  const allowedWidths = (band: string) => withAuto(allWidths.filter((width) => table[`channel${band}${width}`]));
  const high = allowedWidths('5g');
  // Only access points of the enterprise line have a third radio and the widest channels.
  const isWide = (network.mixSceneData?.kumaApOnline ?? 0) > 0;
  // The third radio shares the 5 GHz offer. With 20 to 160 allowed, a network without such access
  // points gets "auto", 20, 40 and 80 for the second radio and nothing for the third.
  return [allowedWidths('2g'), isWide ? high : high.filter((width) => width !== '160'), isWide ? high : []];
};

/**
 * Takes the first number of each text, "40" from "40MHz", and drops texts without one. A missing
 * list counts as empty.
 */
const numbersIn = (list: string[] = []) => list.flatMap((text) => /\d+/.exec(text)?.[0] ?? []);

/**
 * Must run within `atMainDevice`, which both callers see to. If the device names no 2.4 GHz
 * widths, 20 and 40 are offered; an empty 5 GHz list stays empty.
 */
const readWidthsFromDevice = async (network: DeviceNetwork, code: string): Promise<OfferedWidths> => {
  const { bandwidth_2G, bandwidth_5G } = await kestroBandwidthByCountry(network, code);
  const low = numbersIn(bandwidth_2G);
  return [withAuto(low.length ? low : ['20', '40']), withAuto(numbersIn(bandwidth_5G)), []];
};

export const readOfferedWidths = (network: NetworkRecord, fromNimbo: boolean, code: string) =>
  fromNimbo ? readWidthsFromCloud(network, code) : atMainDevice(network, () => readWidthsFromDevice(network, code));

const readFromCloud = async (network: NetworkRecord): Promise<RadioState> => {
  // Without the list of countries the widths can still be set.
  const countries = await readRadioCountries().catch(() => []);
  // The plan comes before the offer because the offer depends on its country. Unlike the list of
  // countries, a plan that can't be read fails the whole read.
  const { countryCode, bandWidthRadio1, bandWidthRadio2, bandWidthRadio3 } = await readRadioPlan(network);
  return {
    countries,
    countryCode,
    widths: [bandWidthRadio1, bandWidthRadio2, bandWidthRadio3],
    offeredWidths: await readWidthsFromCloud(network, countryCode),
  };
};

const readFromDevice = async (network: NetworkRecord): Promise<RadioState> => {
  const countries: Country[] = await kestroCountryChannelList(network);
  const { radioList: radios = [] } = await kestroGetWireless(network);
  // Without this, an empty list would look like a network whose three radios are all missing.
  if (!radios.length) throw new Error(I18n.t('netInfo.getChannelWidthFailed'));
  const countryCode = radios[0]?.country ?? '';
  // Finds a radio by its index, not by its place in the list, and compares as text so that 1 and
  // "1" both match. Of duplicates the last one counts.
  const widthOf = (index: string) => radios.findLast(({ radioIndex }) => `${radioIndex}` === index)?.bandWidth ?? '';
  return {
    countries,
    countryCode,
    widths: [widthOf('1'), widthOf('2'), widthOf('3')],
    offeredWidths: await readWidthsFromDevice(network, countryCode),
  };
};

export const readRadioState = (network: NetworkRecord, fromNimbo: boolean) =>
  fromNimbo ? readFromCloud(network) : atMainDevice(network, () => readFromDevice(network));

/**
 * What the user hasn't changed is passed as undefined: `{ 0: '20' }` fills `bandWidthRadio1` and
 * nothing else.
 */
const saveInCloud = (network: NetworkRecord, { countryCode, widths }: RadioChange) =>
  changeRadioPlan(network, {
    countryCode,
    bandWidthRadio1: widths[0],
    bandWidthRadio2: widths[1],
    bandWidthRadio3: widths[2],
  });

/**
 * Builds an entry for each of the three radios. For `{ 0: '20' }` without a country, entry "1" has
 * the width 20, and all other widths and countries are undefined.
 */
const saveOnSite = (network: NetworkRecord, { countryCode, widths }: RadioChange) => {
  const newRadios = ([0, 1, 2] as const).map((radio) => ({
    radioIndex: `${radio + 1}`,
    bandWidth: widths[radio],
    country: countryCode,
  }));
  // Reads the radios again and compares just the requested values. An undefined one falls back to
  // the radio's own value and so matches, whatever somebody else has set meanwhile.
  const isSet = async () => {
    const { radioList = [] } = await atMainDevice(network, () => kestroGetWireless(network));
    return radioList.every((radio) => {
      const { bandWidth, country } = newRadios.find(({ radioIndex }) => radioIndex === `${radio.radioIndex}`) ?? {};
      return (bandWidth ?? radio.bandWidth) === radio.bandWidth && (country ?? radio.country) === radio.country;
    });
  };
  // Writing and checking each enter `atMainDevice` separately, so the check doesn't depend on the
  // session that the write used.
  return makeChange(() => atMainDevice(network, () => ensureSuccess(kestroAcRadioSet(network, newRadios))), isSet);
};

export const saveRadioState = (network: NetworkRecord, fromNimbo: boolean, change: RadioChange): Promise<void> =>
  (fromNimbo ? saveInCloud : saveOnSite)(network, change);
