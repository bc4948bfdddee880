import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import { noticeableOutages, type Score, singleDotSpeedTestScore, singleRoamingScore } from './scores';
import type { NetCheckOutage, NetCheckRoamEvent, NetCheckSpotResult } from './walkTypes';

const words = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);

const signalTips: Record<Score, string> = {
  1: 'signalBadTip',
  2: 'signalOridinaryTip',
  3: 'signalWellTip',
  4: 'signalVeryGoodTip',
};

export const rssiOverview = (samples: number[], score: Score): string =>
  samples.length
    ? sentences(words('testNum', { length: samples.length }), words(signalTips[score]))
    : words('noSignalTested');

/** Sums up the speed tests of a walk in a sentence. */
export const dotSpeedTestOverview = (spots: NetCheckSpotResult[]): string => {
  if (!spots.length) return words('noSpotTested');
  const spotsWith = (wantedScore: Score) => spots.filter((spot) => singleDotSpeedTestScore(spot) === wantedScore);
  const ordinarySpots = spotsWith('2');
  if (spotsWith('1').length) return words(ordinarySpots.length ? 'testReportNeedCare' : 'testReportBad');
  if (!ordinarySpots.length) return words('testReportGood');
  return words('testReportNeedImprove', { str: listed(ordinarySpots.map(({ remark }) => remark)) });
};

/** Returns the names of the spots before and after a moment. */
export const calcRoamMapSpeedTestDots = (spots: NetCheckSpotResult[], moment: number): [string, string] => {
  const isAfterAll = spots.every(({ endTime }) => endTime <= moment);
  const next = spots.findIndex(({ endTime }, position) => endTime > moment || (position > 0 && endTime === moment));
  const index = isAfterAll ? spots.length : next;
  return [spots[index - 1]?.remark ?? words('start'), spots[index]?.remark ?? words('end')];
};

/** Returns between which spots the moments lie, as a list for the user. */
const placesOf = (moments: number[], spots: NetCheckSpotResult[]) =>
  listed([
    ...new Set(
      moments.map((moment) => {
        const [from, to] = calcRoamMapSpeedTestDots(spots, moment);
        return words('and', { from, to });
      }),
    ),
  ]);

/** Says where and how long the phone was off the Wi-Fi. Returns '' if no outage was long enough to be noticed. */
export const outageOverview = (outages: NetCheckOutage[] | undefined, spots: NetCheckSpotResult[]): string => {
  const longOutages = noticeableOutages(outages);
  const seconds = Math.round(longOutages.reduce((sum, { from, to }) => sum + to - from, 0) / 1000);
  const str = placesOf(
    longOutages.map(({ from }) => from),
    spots,
  );
  return longOutages.length ? words('outages', { seconds, str }) : '';
};

/** Says how many speed tests failed, and between which spots. */
export const failedSpotOverview = (moments: number[] = [], spots: NetCheckSpotResult[]): string =>
  moments.length ? words('failedSpots', { count: moments.length, str: placesOf(moments, spots) }) : '';

/** Sums up the changes of access point in a sentence. Names the spots between which they took too long. */
export const dotRoamOverview = (roams: NetCheckRoamEvent[], spots: NetCheckSpotResult[]): string => {
  if (!roams.length) return words('noRoamSeen');
  const badRoams = roams.filter((roam) => singleRoamingScore(roam) === '1');
  const isSlow = roams.some((roam) => singleRoamingScore(roam) === '2');
  if (!badRoams.length) return sentences(words('suitableForRoaming'), isSlow && words('slowRoaming'));
  const moments = badRoams.map(({ prevMoment }) => prevMoment);
  return words('roamImproveTip', { str: placesOf(moments, spots) });
};

/** Returns a spot's signal in words. */
export const rssiMapText = (dbm?: number): string => {
  if (dbm === undefined) return words('notMeasured');
  if (dbm < -70) return words('signalBad');
  if (dbm < -60) return words('signalOridinary');
  return words(dbm < -50 ? 'signalWell' : 'signalVeryWell');
};

/** Says whether other Wi-Fis disturb a spot. */
export const interferenceText = ({ isInterfereOk }: Pick<NetCheckSpotResult, 'isInterfereOk'>): string => {
  if (isInterfereOk === undefined) return words('notMeasured');
  return words(isInterfereOk ? 'none' : 'have');
};
