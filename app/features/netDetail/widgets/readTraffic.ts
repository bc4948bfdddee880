import { makeChange } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { judgeNewVersion } from '#/core/helpers/version';
import { store } from '#/core/store/store';
import { atCloud, atCloudIfSupported } from '#/model/cloud/atCloud';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall, type GroupId } from '#/services/cloud/cloudCall';
import { type FlowQuery, getKovFlowtrend } from '#/services/cloud/gateway';
import { callInTenant } from '#/services/cloud/tenants';
import { inOwnWords } from '../networkPage/inOwnWords';
import { type DayQuery, fillDay, lastDay, type Reading, type Span } from './fillDay';

/** A day of traffic in Mbps, with a value for each label. */
export type Traffic = {
  labels: string[];
  up: number[];
  down: number[];
  /** From where the cloud warns. If no such limit is set, the peak of the day. */
  limit?: number;
  isPeak?: boolean;
  /** The gateway whose limit it is. */
  sn?: string;
  /** The limit as it is shown; undefined when it could not be read. */
  bandwidth?: number;
};

/** In bit/s. */
type RatePoint = { gatherTime: number; inputRate: number; outputRate: number };

const slow = { timeout: 30000, wait: 30000, quiet: true };

const getGatewayTraffic = cloudCall(
  (sn: string, { start, end }: Span): CloudRequest<{ data: RatePoint[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.vuFlowTrend(start, end, sn, 'all', 'day'),
    ...slow,
  }),
);

const getNetworkTraffic = cloudCall(
  (
    buildingId: GroupId,
    { start, end }: Span,
  ): CloudRequest<{ list: { timeStamp: number; txRate: number; rxRate: number }[] }> => ({
    method: 'POST',
    route: Constant.isIntlVersion() ? Urls.nimboPath.flowTrendHour : Urls.nimboPath.flowTrend,
    data: { buildingId, startDate: start, endDate: end, type: 'day' } satisfies DayQuery,
    ...slow,
  }),
);

/** The user's login, as these addresses contain it. */
const loginFields = () => {
  const { userFlag, key } = store.getState().app.nimboAuth ?? {};
  return [userFlag, key] as const;
};

const readBandwidth = cloudCall(
  (sn: string): CloudRequest<{ bandwidth: number }> => ({
    via: 'nimbo4',
    method: 'GET',
    route: Urls.nimbo4Path.getBandwidth(...loginFields(), sn, 'all'),
    wait: 10000,
  }),
);

type BandwidthLimit = { deviceSn: string; intfName: 'all'; bandwidth: number };

const setBandwidth = cloudCall((deviceSn: string, bandwidth: number) => ({
  via: 'nimbo4',
  method: 'POST',
  route: Urls.nimbo4Path.setBandwidth(...loginFields()),
  data: { deviceSn, intfName: 'all', bandwidth } satisfies BandwidthLimit,
  wait: 8000,
}));

/** Sets from how many Mbps the cloud warns; 0: no limit. */
export const writeBandwidth = async (network: NetworkRecord, sn: string, bandwidth: number) => {
  await demandWriting(network);
  const isSet = async () => (await atCloud(network, () => readBandwidth(sn))).bandwidth === bandwidth;
  const setting = makeChange(() => atCloud(network, () => setBandwidth(sn, bandwidth)), isSet);
  await setting.catch(inOwnWords('NetInfoDetail.setBandwidthFail'));
};

/** Reads the traffic of the whole network, as the cloud adds it up. */
const readNetworkTraffic = async (network: NetworkRecord, span: Span): Promise<Traffic> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { labels: [], up: [], down: [] };
  const { list = [] } = await atCloud(network, () => getNetworkTraffic(nimboGroupId, span));
  return {
    labels: list.map(({ timeStamp }) => formatTimezoneTime(timeStamp).time),
    up: list.map(({ txRate }) => txRate),
    down: list.map(({ rxRate }) => rxRate),
  };
};

const megabits = (rate: number) => Number(((rate || 0) / 1024 / 1024).toFixed(2));

/**
 * Returns a gateway's traffic of one day, up and down, as the chart needs it. `userLimit`: the speed in Mbps from which
 * the cloud warns, as the user has set it; undefined if it couldn't be read. If it is 0, he has set none, and the chart
 * shows the day's highest download speed instead.
 */
export const gatewayTraffic = (points: RatePoint[], span: Span, zone?: string | null, userLimit?: number): Traffic => {
  const readings = points.map(
    ({ gatherTime, outputRate, inputRate }): Reading => ({
      time: gatherTime,
      values: [megabits(outputRate), megabits(inputRate)],
    }),
  );
  const day = fillDay(readings, span);
  const up = day.map(({ values }) => values[0] ?? 0);
  const down = day.map(({ values }) => values[1] ?? 0);
  const peak = Math.max(0, ...down);
  const isPeak = userLimit === 0;
  return {
    labels: day.map(({ time }) => formatTimezoneTime(time, zone).time),
    up,
    down,
    limit: isPeak ? peak : userLimit,
    isPeak,
    // What the dialog for the limit starts with: a valid limit is a whole number from 1.
    bandwidth: isPeak ? Math.max(1, Math.round(peak)) : userLimit,
  };
};

/** Returns the gateway that reports its own traffic. Without one, the cloud adds up that of the network. */
export const reportingGateway = ({ gwLayerDevices }: NetworkRecord) => {
  const gateway = gwLayerDevices?.find(isOnlineNow);
  if (!gateway) return undefined;
  const { serialNumber: sn, productClass, softwareVersion } = gateway;
  if (productClass.includes('KOV')) return { sn, isRouter: true };
  return productClass.includes('VU') && judgeNewVersion(softwareVersion, 13) ? { sn, isRouter: false } : undefined;
};

/** Reads the traffic that a gateway has reported. `isRouter`: it is a command-line router. */
const readPoints = async (network: NetworkRecord, sn: string, isRouter: boolean, span: Span): Promise<RatePoint[]> => {
  if (!isRouter) {
    // If the cloud has no figures of the gateway, it may have some of the whole network.
    return (await atCloudIfSupported(network, () => getGatewayTraffic(sn, span))).data ?? [];
  }
  const query: FlowQuery = { intfShort: 'global', type: 'day', ...span };
  const { data = [] } = await atCloud(network, () => getKovFlowtrend(sn, query));
  return data.map(({ gatherTime, maxPassIn, maxPassOut }) => ({
    gatherTime,
    inputRate: maxPassIn,
    outputRate: maxPassOut,
  }));
};

/** Reads the Internet traffic of the last day. */
export const readTraffic = async (network: NetworkRecord): Promise<Traffic> => {
  const span = lastDay();
  const gateway = reportingGateway(network);
  if (!gateway) return readNetworkTraffic(network, span);
  const { sn, isRouter } = gateway;
  const [points, limitReply] = await Promise.all([
    readPoints(network, sn, isRouter, span),
    callInTenant(network, () => readBandwidth(sn)),
  ]);
  if (!points.length) return readNetworkTraffic(network, span);
  const userLimit = limitReply.success ? (limitReply.bandwidth ?? 0) : undefined;
  return { ...gatewayTraffic(points, span, network.timezone, userLimit), sn };
};
