import { I18n } from '#/core/text/I18n';
import type { NetCheckRoamEvent, NetCheckSpotResult } from './NetCheckTest';
import { type Score, singleDotSpeedTestScore, singleRoamingScore } from './scores';

const words = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);

const signalTips: Record<Score, string> = {
  1: 'signalBadTip',
  2: 'signalOridinaryTip',
  3: 'signalWellTip',
  4: 'signalVeryGoodTip',
};

export const rssiOverview = (samples: number[], score: Score): string =>
  samples.length
    ? `${words('testNum', { length: samples.length })} ${words(signalTips[score])}`
    : words('noSignalTested');

export const dotSpeedTestOverview = (spots: NetCheckSpotResult[]): string => {
  if (!spots.length) return words('noSpotTested');
  const named = (wanted: Score) => spots.filter((spot) => singleDotSpeedTestScore(spot) === wanted);
  const ordinary = named('2');
  if (named('1').length) return words(ordinary.length ? 'testReportNeedCare' : 'testReportBad');
  if (!ordinary.length) return words('testReportGood');
  return words('testReportNeedImprove', { str: ordinary.map(({ remark }) => remark).join(words('comma')) });
};

/** The names of the two spots between which something happened. */
export const calcRoamMapSpeedTestDots = (spots: NetCheckSpotResult[], moment: number): [string, string] => {
  const isAfterAll = spots.every(({ endTime }) => endTime <= moment);
  const next = spots.findIndex(({ endTime }, place) => endTime > moment || (place > 0 && endTime === moment));
  const at = isAfterAll ? spots.length : next;
  return [spots[at - 1]?.remark ?? words('start'), spots[at]?.remark ?? words('end')];
};

export const dotRoamOverview = (roams: NetCheckRoamEvent[], spots: NetCheckSpotResult[]): string => {
  if (!roams.length) return words('noRoamSeen');
  const bad = roams.filter((roam) => singleRoamingScore(roam) === '1');
  if (!bad.length) return words('suitableForRoaming');
  const places = bad.map(({ prevMoment }) => calcRoamMapSpeedTestDots(spots, prevMoment).join(words('and')));
  return words('roamImproveTip', { str: [...new Set(places)].join(words('comma')) });
};

/** A spot's signal in one word. */
export const rssiMapText = (dbm: number): string => {
  if (dbm < -70) return words('signalBad');
  if (dbm < -60) return words('signalOridinary');
  return words(dbm < -50 ? 'signalWell' : 'signalVeryWell');
};

/** Whether other Wi-Fis disturb a spot. */
export const interferenceText = ({ isInterfereOk }: Pick<NetCheckSpotResult, 'isInterfereOk'>): string => {
  if (isInterfereOk === undefined) return words('notMeasured');
  return words(isInterfereOk ? 'none' : 'have');
};
