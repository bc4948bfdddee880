import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WifiEntry } from '#/platform/wifi';
import { findPoint, getDevInfoNetRoaming, scanRoamingDataFromNimbo, setFrequency } from './accessPoints';
import type { BssidMapEntry, RoamApRecord, RoamRadioInfo } from './RoamingEvent';

/** A BSSID where the phone has been. `point` and `radios` are completed later. */
export type VisitedPoint = { bssid: string; point: RoamApRecord; radios?: RoamRadioInfo; askAgainAt?: number };

/**
 * The places of a walk. At the first one, the cloud is asked about all that `scan` hears. `patience`: milliseconds before
 * it is asked again for an access point that it didn't know.
 */
export const createPlaces = (network: NetworkRecord, scan: () => Promise<WifiEntry[]>, patience: number) => {
  const places = new Map<string, VisitedPoint>();
  let known: Promise<BssidMapEntry[]> | undefined;
  const readKnown = async () => (await scanRoamingDataFromNimbo(network, await scan())).data ?? [];

  const identify = async (visitedPoint: VisitedPoint) => {
    const isFirst = places.size === 1;
    known ??= readKnown();
    const point = await findPoint(network, visitedPoint.bssid, await known);
    if (!point) return;
    visitedPoint.point = point;
    const radios = await getDevInfoNetRoaming(network, !isFirst, [{ sn: point.serial_num, bssid: visitedPoint.bssid }]);
    // The phone may have gone on to the next one meanwhile.
    if (!radios.directAP || radios.directAP.serial_num !== point.serial_num) return;
    visitedPoint.point = { ...point, ...radios.directAP };
    visitedPoint.radios = radios;
  };

  return {
    at: (bssid: string): VisitedPoint => {
      const visitedPoint = places.get(bssid) ?? {
        bssid,
        point: { serial_num: '', product_class: '', sys_mac: '', bssid },
      };
      places.set(bssid, visitedPoint);
      return visitedPoint;
    },
    /** Reads what isn't known yet. The phone must be there. */
    look: async (visitedPoint: VisitedPoint): Promise<void> => {
      if (visitedPoint.radios || Date.now() < (visitedPoint.askAgainAt ?? 0)) return;
      visitedPoint.askAgainAt = Number.POSITIVE_INFINITY;
      await identify(visitedPoint).catch((error) => console.log('access point not identified', `${error}`));
      visitedPoint.askAgainAt = visitedPoint.point.serial_num ? 0 : Date.now() + patience;
    },
  };
};

/** Returns the access point's settings for the phone's band. */
export const radioOf = ({ radios }: VisitedPoint, frequency: number) => {
  const name = setFrequency(frequency);
  if (!name) return { power: '', coverage: '', threshold: '' };
  const band = name === '5G' ? '5' : '24';
  return {
    power: radios?.[`txpower${band}Value`] ?? '',
    coverage: radios?.[`coverage${band}Value`] ?? '',
    threshold: radios?.[`devRespRssi${band}Value`] ?? '',
  };
};
