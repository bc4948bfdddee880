import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WifiEntry } from '#/platform/wifi';
import { findPoint, getDevInfoNetRoaming, scanRoamingDataFromNimbo, setFrequency } from './accessPoints';
import type { BssidMapEntry, RoamApRecord, RoamRadioInfo } from './RoamingEvent';

/** An access point where the phone has been. */
export type VisitedPoint = {
  bssid: string;
  /** Without a serial number until the cloud has identified it. */
  point: RoamApRecord;
  radios?: RoamRadioInfo;
  /** When the cloud may be asked for it again. */
  askAgainAt?: number;
};

/**
 * Keeps the access points to which the phone was joined during a walk, and finds out their names and radios. At the
 * first one, asks the cloud about all that `scan` hears; later only about those that its answer lacked. `retryDelay`:
 * milliseconds before the cloud is asked again for an access point that it didn't know.
 */
export const createVisitedPoints = (network: NetworkRecord, scan: () => Promise<WifiEntry[]>, retryDelay: number) => {
  const visitedPoints = new Map<string, VisitedPoint>();
  let readingMap: Promise<BssidMapEntry[]> | undefined;
  const readBssidMap = async () => (await scanRoamingDataFromNimbo(network, await scan())).data ?? [];

  const readPoint = async (visitedPoint: VisitedPoint) => {
    const isFirst = visitedPoints.size === 1;
    readingMap ??= readBssidMap();
    const point = await findPoint(network, visitedPoint.bssid, await readingMap);
    if (!point) return;
    visitedPoint.point = point;
    const radios = await getDevInfoNetRoaming(network, !isFirst, [{ sn: point.serial_num, bssid: visitedPoint.bssid }]);
    // The phone may have gone on to the next one meanwhile.
    if (!radios.directAP || radios.directAP.serial_num !== point.serial_num) return;
    visitedPoint.point = { ...point, ...radios.directAP };
    visitedPoint.radios = radios;
  };

  return {
    /** Returns the access point with that BSSID, which may be new. */
    at: (bssid: string): VisitedPoint => {
      const visitedPoint = visitedPoints.get(bssid) ?? {
        bssid,
        point: { serial_num: '', product_class: '', sys_mac: '', bssid },
      };
      visitedPoints.set(bssid, visitedPoint);
      return visitedPoint;
    },
    /** Reads the access point's name and radios, unless they are known. The phone must still be joined to it. */
    identify: async (visitedPoint: VisitedPoint): Promise<void> => {
      if (visitedPoint.radios || Date.now() < (visitedPoint.askAgainAt ?? 0)) return;
      // Not while it is being read.
      visitedPoint.askAgainAt = Number.POSITIVE_INFINITY;
      await readPoint(visitedPoint).catch((error) => console.log('access point not identified', `${error}`));
      visitedPoint.askAgainAt = visitedPoint.point.serial_num ? 0 : Date.now() + retryDelay;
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
