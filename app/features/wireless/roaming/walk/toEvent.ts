import { getUUID } from '#/core/helpers/ids';
import { I18n } from '#/core/text/I18n';
import { radioOf, type VisitedPoint } from './places';
import type { RoamingEvent } from './RoamingEvent';

/** Where the phone was at a moment. */
export type Seen = { place: VisitedPoint; moment: number; frequency: number; channel: number };

type Measured = Pick<
  RoamingEvent,
  'roamingDataItem' | 'roamingPingItem' | 'rssi_xDataIndex' | 'timeStampCurrent' | 'packetLoss'
>;

/** Adds the access point of a place to earlier changes there, once it is known. */
export const withPlace = (history: RoamingEvent[], { bssid, point }: VisitedPoint): RoamingEvent[] =>
  history.map((event) => ({
    ...event,
    preDirectAP: event.prevBssid === bssid && !event.preDirectAP?.serial_num ? point : event.preDirectAP,
    directAP: event.nextBssid === bssid && !event.directAP.serial_num ? point : event.directAP,
  }));

/** Describes a change from one access point to the next. */
export const toEvent = (from: Seen, to: Seen, measured: Measured): RoamingEvent => {
  const [before, after] = [radioOf(from.place, from.frequency), radioOf(to.place, to.frequency)];
  return {
    type: 'roaming',
    measureId: getUUID(),
    prevMoment: from.moment,
    nextMoment: to.moment,
    prevBssid: from.place.bssid,
    nextBssid: to.place.bssid,
    prevChannel: from.channel,
    nextChannel: to.channel,
    prevFrequency: from.frequency,
    nextFrequency: to.frequency,
    preDirectAP: from.place.point,
    directAP: to.place.point,
    preDevPwr: before.power,
    preDevCoverage: before.coverage,
    preDevRespRssi: before.threshold,
    nextDevPwr: after.power,
    nextDevCoverage: after.coverage,
    nextDevRespRssi: after.threshold,
    ...measured,
    roamingTips: ['netRoaming.accurate', 'netRoaming.sticky'].map((key) => ({ value: I18n.t(key), isChecked: false })),
  };
};
