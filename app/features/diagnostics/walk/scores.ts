import { isOf, WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import type { ApEntry } from '#/services/device/deviceLists';
import type { CheckMark, NetCheckOutage, NetCheckRoamEvent, NetCheckSpotResult, NetCheckTest } from './walkTypes';

/** "1": needs improvement, "2": ordinary, "3": good, "4": very good. */
export type Score = '1' | '2' | '3' | '4';

const count = <T>(list: T[], test: (item: T) => boolean) => list.filter(test).length;

/** Returns the score of a walk's signals, in dBm. Few weak ones are tolerated. */
export const rssiScore = (samples: number[]): Score => {
  const sampleCount = samples.length;
  if (!sampleCount) return '3';
  const weakCount = count(samples, (dbm) => dbm < -72);
  if (!weakCount) return count(samples, (dbm) => dbm > -64) >= 0.9 * sampleCount ? '4' : '3';
  return weakCount <= 0.3 * sampleCount && samples.every((dbm) => dbm >= -77) ? '2' : '1';
};

export const singleRoamingScore = ({ packetLoss }: NetCheckRoamEvent): Score =>
  packetLoss > 3 ? '1' : packetLoss > 1 ? '2' : '3';

export const singleDotSpeedTestScore = ({ downloadSpeed }: NetCheckSpotResult): Score => {
  const speed = Number(downloadSpeed);
  if (speed >= 8) return '4';
  if (speed >= 2) return '3';
  return speed >= 1 ? '2' : '1';
};

/** Returns a common score for several ones. `share`: the part of them that may be ordinary in a good result. */
const scoreOf = (singleScores: Score[], share: number): Score => {
  if (singleScores.includes('1')) return '1';
  const ordinaryCount = count(singleScores, (score) => score === '2');
  if (!ordinaryCount) return '4';
  return ordinaryCount <= Math.floor(share * singleScores.length) ? '3' : '2';
};

export const roamingScore = (roams: NetCheckRoamEvent[]) => scoreOf(roams.map(singleRoamingScore), 0.2);
export const dotSpeedTestScore = (spots: NetCheckSpotResult[]) => scoreOf(spots.map(singleDotSpeedTestScore), 0.25);

/** Returns the percentage without problems, rounded down. `failed`: the number of tests without a result. */
export const qualifyOf = (singleScores: Score[], failed = 0): number => {
  const all = singleScores.length + failed;
  return all ? Math.floor((100 * count(singleScores, (score) => score !== '1')) / all) : 100;
};

/** Half a minute of walking. With fewer signals a Wi-Fi can't be judged. */
const MIN_SIGNALS = 30;

/** Returns the number of signals, or the length of the walk in seconds if the phone tells no signal. */
const lengthOf = ({ rssiAllyData, checkStart, checkEnd }: NetCheckTest) =>
  rssiAllyData.length || (checkEnd.time - checkStart.time) / 1000;

/** A phone that changes its access point may be without Wi-Fi for a moment. */
const NOTICEABLE_OUTAGE_MS = 3000;

/** Returns the outages that people would have noticed. */
export const noticeableOutages = (outages: NetCheckOutage[] = []) =>
  outages.filter(({ from, to }) => to - from > NOTICEABLE_OUTAGE_MS);

export const isShort = (test: NetCheckTest) => lengthOf(test) < MIN_SIGNALS;

/** Signal, roaming and speed. */
const SCORE_COUNT = 3;

/** Returns the text for the whole walk, and the score that colours it. `scores`: those of the measured parts. */
export const verdictOf = (test: NetCheckTest, scores: Score[]): { text: string; score?: Score } => {
  const [worstScore] = [...scores].sort();
  if (!worstScore) return { text: 'nothingMeasured' };
  if (scores.length < SCORE_COUNT && isShort(test)) return { text: 'tooLittleMeasured' };
  const hasGaps = noticeableOutages(test.outages).length > 0 || !!test.failedSpots?.length;
  return hasGaps && worstScore > '2'
    ? { text: 'goodWithGaps', score: '2' }
    : { text: `verdict${worstScore}`, score: worstScore };
};

export type TimelineEntry = CheckMark | NetCheckRoamEvent | NetCheckSpotResult;

const timeOf = (event: NetCheckRoamEvent | NetCheckSpotResult) =>
  'prevMoment' in event ? event.prevMoment : event.endTime;

/**
 * Returns the events of the walk in order. Adds its start or end if the first or last event is a change of access
 * point.
 */
export const sortRoamAndSpeedTest = (test: NetCheckTest): TimelineEntry[] => {
  const entries = [...test.speedTestResult, ...test.historyRoaming].sort((a, b) => timeOf(a) - timeOf(b));
  return [
    ...(entries[0]?.type === 'roaming' ? [test.checkStart] : []),
    ...entries,
    ...(entries.at(-1)?.type === 'roaming' ? [test.checkEnd] : []),
  ];
};

const BUSY_CHANNEL_PERCENT = 80;

const isPoint = ({ product = '', deviceType = '' }: ApEntry) =>
  product.includes('AP') || isOf(product, 'AP') || deviceType.includes(WIRELESS_ROUTER_GATEWAY_MODEL);

/** Counts the access points on a busy channel. `show` is false if none of them tells how busy it is. */
export const channelState = (list: ApEntry[]) => {
  const knownDevices = list.filter((device) => isPoint(device) && device.chutil);
  const isBusy = ({ chutil = '' }: ApEntry) => chutil.split(',').some((share) => Number(share) >= BUSY_CHANNEL_PERCENT);
  return { show: knownDevices.length > 0, count: count(knownDevices, isBusy) };
};
