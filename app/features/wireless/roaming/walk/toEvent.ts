import { getUUID } from '#/core/helpers/ids';
import { I18n } from '#/core/text/I18n';
import type { RoamingEvent } from './RoamingEvent';
import type { ChangeSamples } from './series';
import { radioOf, type VisitedPoint } from './visitedPoints';

/** To which access point the phone was joined at a moment. */
export type Sighting = { visitedPoint: VisitedPoint; moment: number; frequency: number; channel: number };

/** Adds the name of an access point to earlier changes there. */
export const withPoint = (history: RoamingEvent[], { bssid, point }: VisitedPoint): RoamingEvent[] =>
  history.map((event) => ({
    ...event,
    preDirectAP: event.prevBssid === bssid && !event.preDirectAP?.serial_num ? point : event.preDirectAP,
    directAP: event.nextBssid === bssid && !event.directAP.serial_num ? point : event.directAP,
  }));

/**
 * Returns the record of the phone's change from one access point to the next: when it happened, both access points with
 * the settings of their radios, and what was measured around it.
 */
export const toEvent = (from: Sighting, to: Sighting, samples: ChangeSamples): RoamingEvent => {
  const oldRadio = radioOf(from.visitedPoint, from.frequency);
  const newRadio = radioOf(to.visitedPoint, to.frequency);
  return {
    type: 'roaming',
    measureId: getUUID(),
    prevMoment: from.moment,
    nextMoment: to.moment,
    prevBssid: from.visitedPoint.bssid,
    nextBssid: to.visitedPoint.bssid,
    prevChannel: from.channel,
    nextChannel: to.channel,
    prevFrequency: from.frequency,
    nextFrequency: to.frequency,
    preDirectAP: from.visitedPoint.point,
    directAP: to.visitedPoint.point,
    preDevPwr: oldRadio.power,
    preDevCoverage: oldRadio.coverage,
    preDevRespRssi: oldRadio.threshold,
    nextDevPwr: newRadio.power,
    nextDevCoverage: newRadio.coverage,
    nextDevRespRssi: newRadio.threshold,
    ...samples,
    // The verdicts that the user can choose: the phone changed in time, or held on to the old access point for too
    // long.
    roamingTips: ['netRoaming.accurate', 'netRoaming.sticky'].map((key) => ({ value: I18n.t(key), isChecked: false })),
  };
};
