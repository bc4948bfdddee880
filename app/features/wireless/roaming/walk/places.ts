import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WifiEntry } from '#/platform/wifi';
import { findPoint, getDevInfoNetRoaming, scanRoamingDataFromNimbo, setFrequency } from './accessPoints';
import type { BssidMapEntry, RoamApRecord, RoamRadioInfo } from './RoamingEvent';

/** A BSSID where the phone has been. `point` and `radios` are completed later. */
export type Place = { bssid: string; point: RoamApRecord; radios?: RoamRadioInfo; askAgainAt?: number };

/**
 * The places of a walk. At the first one, the cloud is asked about all that `scan` hears. `patience`: milliseconds before
 * it is asked again for an access point that it didn't know.
 */
export const createPlaces = (network: NetworkRecord, scan: () => Promise<WifiEntry[]>, patience: number) => {
  const places = new Map<string, Place>();
  let known: Promise<BssidMapEntry[]> | undefined;
  const readKnown = async () => (await scanRoamingDataFromNimbo(network, await scan())).data ?? [];

  const identify = async (place: Place) => {
    const isFirst = places.size === 1;
    known ??= readKnown();
    const point = await findPoint(network, place.bssid, await known);
    if (!point) return;
    place.point = point;
    const radios = await getDevInfoNetRoaming(network, !isFirst, [{ sn: point.serial_num, bssid: place.bssid }]);
    // The phone may have gone on to the next one meanwhile.
    if (!radios.directAP || radios.directAP.serial_num !== point.serial_num) return;
    place.point = { ...point, ...radios.directAP };
    place.radios = radios;
  };

  return {
    at: (bssid: string): Place => {
      const place = places.get(bssid) ?? { bssid, point: { serial_num: '', product_class: '', sys_mac: '', bssid } };
      places.set(bssid, place);
      return place;
    },
    /** Reads what isn't known yet. The phone must be there. */
    look: async (place: Place): Promise<void> => {
      if (place.radios || Date.now() < (place.askAgainAt ?? 0)) return;
      place.askAgainAt = Number.POSITIVE_INFINITY;
      await identify(place).catch((error) => console.log('access point not identified', `${error}`));
      place.askAgainAt = place.point.serial_num ? 0 : Date.now() + patience;
    },
  };
};

/** Returns the access point's settings for the phone's band. */
export const radioOf = ({ radios }: Place, frequency: number) => {
  const name = setFrequency(frequency);
  if (!name) return { power: '', coverage: '', threshold: '' };
  const band = name === '5G' ? '5' : '24';
  return {
    power: radios?.[`txpower${band}Value`] ?? '',
    coverage: radios?.[`coverage${band}Value`] ?? '',
    threshold: radios?.[`devRespRssi${band}Value`] ?? '',
  };
};
