import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall, type GroupId } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { type DayQuery, fillDay, lastDay, type Reading, type Span } from './fillDay';

/** How many clients were served how well, with a value for each label. */
export type Experience = { labels: string[]; best: number[]; good: number[]; bad: number[] };

type Counts = { fineCount: number; badCount: number };

type CollectTime = { collectTimeStart: number; collectTimeEnd: number };

const slow = { timeout: 30000, wait: 30000, quiet: true };

/** For networks that only the cloud knows. */
const getExperienceWithoutId = cloudCall(
  (
    groupId: number,
    { start, end }: Span,
  ): CloudRequest<{ data: (Counts & { storageTimestamp: number; videoCount: number })[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.kumaStaExperience(groupId, start, end),
    data: { collectTimeStart: start, collectTimeEnd: end } satisfies CollectTime,
    ...slow,
  }),
);

const getExperience = cloudCall(
  (
    buildingId: GroupId,
    { start, end }: Span,
  ): CloudRequest<{ list: (Counts & { updateTime: number; middleCount: number })[] }> => ({
    method: 'POST',
    route: Urls.nimboPath.staExperience,
    data: { buildingId, startDate: start, endDate: end } satisfies DayQuery,
    ...slow,
  }),
);

/** Reads how many clients were served how well: best, good, bad. */
const readCounts = async (network: NetworkRecord, groupId: number, span: Span): Promise<Reading[]> => {
  const readingOf = (time: number, ...counts: number[]): Reading => ({
    time,
    values: counts.map((count) => count || 0),
  });
  if (network.lnid.includes('old_')) {
    const { data = [] } = await ensureSuccess(callInTenant(network, () => getExperienceWithoutId(groupId, span)));
    return data.map((row) => readingOf(row.storageTimestamp, row.videoCount, row.fineCount, row.badCount));
  }
  const { list = [] } = await ensureSuccess(callInTenant(network, () => getExperience(groupId, span)));
  return list.map((row) => readingOf(row.updateTime, row.fineCount, row.middleCount, row.badCount));
};

export const readExperience = async (network: NetworkRecord): Promise<Experience> => {
  const span = lastDay();
  const { nimboGroupId, timezone } = network;
  const day = nimboGroupId ? fillDay(await readCounts(network, nimboGroupId, span), span) : [];
  const valuesAt = (index: number) => day.map(({ values }) => values[index] ?? 0);
  return {
    labels: day.map(({ time }) => formatTimezoneTime(time, timezone).time),
    best: valuesAt(0),
    good: valuesAt(1),
    bad: valuesAt(2),
  };
};
