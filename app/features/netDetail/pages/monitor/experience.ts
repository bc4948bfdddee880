/*
 * Reads from the cloud how well a network served its clients on one day, and prepares the reply
 * for drawing. `requestOf` turns a day on the network's own calendar into exact moments,
 * `readChart` sends that request in the network's tenant, and `chartOf` derives the bars and their
 * scale from the points. `MonitorStaExperience` passes the request on as JSON text, so it must
 * hold only plain values.
 */
import { Urls } from '#/core/constants/Urls';
import { inZone, zoneOffset } from '#/core/helpers/timezone';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

export type Band = 'all' | '2.4G' | '5G';

type Request = { groupId?: number; collectTimeStart: number; collectTimeEnd: number; radioType?: 0 | 1 };

export type Point = {
  storageTimestamp: number;
  videoCount: number;
  fineCount: number;
  badCount: number;
  notActiveCount: number;
  /** 0 to 100 */
  score?: number;
};

export type ExperienceChart = {
  rawData: Point[];
  maxCount: number;
  barData: number[][];
};

const MINUTE = 60000;
const DAY = 24 * 60 * MINUTE;

/** Returns the moment at which clocks in the zone show this time. `clockTime`: written as if it were UTC. */
const momentOf = (clockTime: number, zone?: string) => {
  // The offset is needed at the real moment, which isn't known yet, so the first lookup uses the
  // clock time as if it were UTC. Near a clock change that can be the wrong side. Say +13 hours
  // becomes +12 at 03:00: for midnight the lookup at 00:00Z finds +12 and guesses 12:00Z the day
  // before, where +13 still holds. The second lookup corrects the result to 11:00Z.
  const guess = clockTime - zoneOffset(clockTime, zone) * MINUTE;
  return clockTime - zoneOffset(guess, zone) * MINUTE;
};

/** Returns today where the network is, as "YYYY-MM-DD". */
export const todayIn = (zone?: string): string => inZone(Date.now(), zone).format('YYYY-MM-DD');

/** Returns the request for one day. `day`: "YYYY-MM-DD" where the network is. */
export const requestOf = ({ nimboGroupId, timezone }: NetworkRecord, day: string, band: Band): Request => {
  const start = Date.parse(`${day}T00:00:00Z`);
  // The end is converted by itself, from 23:59:59.999 on the clock, because a day can have 23 or
  // 25 hours. For 'all' no `radioType` is sent.
  return {
    groupId: nimboGroupId,
    collectTimeStart: momentOf(start, timezone),
    collectTimeEnd: momentOf(start + DAY - 1, timezone),
    ...(band !== 'all' && { radioType: band === '5G' ? 1 : 0 }),
  };
};

const getExperience = cloudCall(
  (data: Request): CloudRequest<{ data: Point[] }> => ({
    via: 'direct',
    method: 'POST',
    route: Urls.nimboPath.getStaExperienceIntl,
    data,
  }),
);

/**
 * A missing count becomes `NaN` and then 0, so one gap can't spoil the sum of a bar. The order
 * here is that of each row in `barData`.
 */
export const countsOf = ({ videoCount, fineCount, badCount, notActiveCount }: Point): number[] =>
  [videoCount, fineCount, badCount, notActiveCount].map((count) => Number(count) || 0);

export const scoreOf = ({ score }: Point): number => Number(score) || 0;

export const chartOf = (rawData: Point[]): ExperienceChart => {
  const barData = rawData.map(countsOf);
  const sums = barData.map((counts) => counts.reduce((sum, count) => sum + count, 0));
  // The 1 keeps the scale above 0 for a day without clients, and also for an empty list, where
  // `Math.max()` alone would give -Infinity.
  return { rawData, barData, maxCount: Math.max(1, ...sums) };
};

/** Returns undefined if the cloud refuses. */
export const readChart = async (network: NetworkRecord, request: Request): Promise<ExperienceChart | undefined> => {
  const reply = await callInTenant(network, () => getExperience(request));
  // A success without a list counts as a refusal.
  return reply.success && Array.isArray(reply.data) ? chartOf(reply.data) : undefined;
};
