import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

// One device of a network, its `master`, finds better channels and powers for all access points.

type OptimisedNetwork = {
  /** Absent when the network can't be optimised. */
  master?: string;
  /** Whether every access point takes part. */
  allApSupport: boolean;
  /** Why the other access points can't take part: their firmware or their model. */
  apDetails: { serialNumber: string; versionSupport: boolean; productSupport: boolean }[];
};

export const getZarEnableSn = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: OptimisedNetwork }> => ({
    method: 'GET',
    route: route`/service/api/ovra/zar/master?groupId=${groupId}&access_token=`,
    data: {},
  }),
);

export type ZarStatus = {
  isRunning: boolean;
  status: unknown;
  checkRet: unknown;
  scanEstimateTime: number;
  scanDegree: number;
  calcuDegree: number;
  algEstimateTime: number;
  /** How many access points the last run optimised. */
  optimizeApnum: number;
  runEndTime: number;
  percent: number;
};

export const getZarStatus = cloudCall(
  (groupId: GroupId, sn: string): CloudRequest<{ data: ZarStatus }> => ({
    method: 'GET',
    route: route`/service/api/ovra/zar/state?groupId=${groupId}&sn=${sn}&access_token=`,
    data: {},
  }),
);

/** What the last run changed, radio by radio. */
export const getZarLastResult = cloudCall(
  (groupId: GroupId, sn: string): CloudRequest<{ data: { sn: string; radioId: number }[] }> => ({
    method: 'GET',
    route: route`/service/api/ovra/zar/result?groupId=${groupId}&sn=${sn}&access_token=`,
    data: {},
  }),
);

export const setStartZar = cloudCall((groupId: GroupId, sn: string) => ({
  method: 'POST',
  route: route`/service/api/ovra/zar/start?groupId=${groupId}&sn=${sn}&access_token=`,
  data: {},
}));

/** When optimisation starts automatically: `week` is a day from 1 to 7, `time` is "hh:mm". */
export type ZarSchedule = { enable: 0 | 1; week: number; time: string };

const schedule = (groupId: GroupId, sn: string) => route`/service/api/zartime/${sn}?groupId=${groupId}&access_token=`;

export const getZarTime = cloudCall(
  (groupId: GroupId, sn: string): CloudRequest<{ data: ZarSchedule }> => ({
    method: 'GET',
    route: schedule(groupId, sn),
    data: {},
  }),
);

export const setZarTime = cloudCall((groupId: GroupId, sn: string, data: ZarSchedule) => ({
  method: 'POST',
  route: schedule(groupId, sn),
  data,
}));

/** `start_time` and `end_time` in milliseconds since the epoch; the last 24 hours when absent. */
export type ChannelHistoryQuery = { sn: string; radio_id: string | number; start_time?: number; end_time?: number };

/** How busy the channels around a radio were. Adds missing times to the caller's query. */
export const getApChnlutiHistory = cloudCall((query: ChannelHistoryQuery): CloudRequest<Record<string, unknown>> => {
  query.start_time ??= Date.now() - 24 * 60 * 60 * 1000;
  query.end_time ??= Date.now();
  const { sn, radio_id, start_time, end_time } = query;
  return {
    method: 'GET',
    route: route`/service/api/chnluti/dev/${sn}/channel/nodes?radio_id=${radio_id}&start_time=${start_time}&end_time=${end_time}&access_token=`,
    data: {},
    timeout: 15000,
    wait: 15000,
    quiet: true,
  };
});
