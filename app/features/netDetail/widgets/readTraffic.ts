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
import { getKovFlowtrend } from '#/services/cloud/gateway';
import { callInTenant } from '#/services/cloud/tenants';
import { inOwnWords } from '../networkPage/inOwnWords';
import { fillDay, lastDay, type Reading, type Span } from './fillDay';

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

const readGateway = cloudCall(
  (sn: string, { start, end }: Span): CloudRequest<{ data: RatePoint[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.vuFlowTrend(start, end, sn, 'all', 'day'),
    ...slow,
  }),
);

const readWhole = cloudCall(
  (
    buildingId: GroupId,
    { start, end }: Span,
  ): CloudRequest<{ list: { timeStamp: number; txRate: number; rxRate: number }[] }> => ({
    method: 'POST',
    route: Constant.isIntlVersion() ? Urls.nimboPath.flowTrendHour : Urls.nimboPath.flowTrend,
    data: { buildingId, startDate: start, endDate: end, type: 'day' },
    ...slow,
  }),
);

const user = () => {
  const { userFlag, key } = store.getState().app.nimboAuth ?? {};
  return [userFlag, key] as const;
};

const readBandwidth = cloudCall(
  (sn: string): CloudRequest<{ bandwidth: number }> => ({
    via: 'nimbo4',
    method: 'GET',
    route: Urls.nimbo4Path.getBandwidth(...user(), sn, 'all'),
    wait: 10000,
  }),
);

const setBandwidth = cloudCall((deviceSn: string, bandwidth: number) => ({
  via: 'nimbo4',
  method: 'POST',
  route: Urls.nimbo4Path.setBandwidth(...user()),
  data: { deviceSn, intfName: 'all', bandwidth },
  wait: 8000,
}));

/** From how many Mbps the cloud warns; 0: no limit. */
export const writeBandwidth = async (network: NetworkRecord, sn: string, bandwidth: number) => {
  await demandWriting(network);
  const isSet = async () => (await atCloud(network, () => readBandwidth(sn))).bandwidth === bandwidth;
  const setting = makeChange(() => atCloud(network, () => setBandwidth(sn, bandwidth)), isSet);
  await setting.catch(inOwnWords('NetInfoDetail.setBandwidthFail'));
};

const wholeTraffic = async (network: NetworkRecord, span: Span): Promise<Traffic> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { labels: [], up: [], down: [] };
  const { list = [] } = await atCloud(network, () => readWhole(nimboGroupId, span));
  return {
    labels: list.map(({ timeStamp }) => formatTimezoneTime(timeStamp).time),
    up: list.map(({ txRate }) => txRate),
    down: list.map(({ rxRate }) => rxRate),
  };
};

const megabits = (rate: number) => Number(((rate || 0) / 1024 / 1024).toFixed(2));

/** `configured`: the limit that the user has set, 0 for none, undefined when it could not be read. */
export const gatewayTraffic = (points: RatePoint[], span: Span, zone?: string | null, configured?: number): Traffic => {
  const readings = points.map(
    ({ gatherTime, outputRate, inputRate }): Reading => ({
      time: gatherTime,
      values: [megabits(outputRate), megabits(inputRate)],
    }),
  );
  const day = fillDay(readings, span);
  const [up, down] = [0, 1].map((index) => day.map(({ values }) => values[index] ?? 0)) as [number[], number[]];
  const peak = Math.max(0, ...down);
  return {
    labels: day.map(({ time }) => formatTimezoneTime(time, zone).time),
    up,
    down,
    limit: configured === 0 ? peak : configured,
    isPeak: configured === 0,
    bandwidth: configured === 0 ? Math.max(1, Math.round(peak)) : configured,
  };
};

/** The gateway that reports its own traffic. Without one, the cloud adds up that of the network. */
export const tellingGateway = ({ gwLayerDevices }: NetworkRecord) => {
  const gateway = gwLayerDevices?.find(isOnlineNow);
  if (!gateway) return undefined;
  const { serialNumber: sn, productClass, softwareVersion } = gateway;
  if (productClass.includes('KOV')) return { sn, isRouter: true };
  return productClass.includes('VU') && judgeNewVersion(softwareVersion, 13) ? { sn, isRouter: false } : undefined;
};

const readPoints = async (network: NetworkRecord, sn: string, isRouter: boolean, span: Span): Promise<RatePoint[]> => {
  if (!isRouter) {
    // If the cloud has no figures of the gateway, it may have some of the whole network.
    return (await atCloudIfSupported(network, () => readGateway(sn, span))).data ?? [];
  }
  const query = { intfShort: 'global', type: 'day', ...span };
  const { data = [] } = await atCloud(network, () => getKovFlowtrend(sn, query));
  return data.map(({ gatherTime, maxPassIn, maxPassOut }) => ({
    gatherTime,
    inputRate: maxPassIn,
    outputRate: maxPassOut,
  }));
};

export const readTraffic = async (network: NetworkRecord): Promise<Traffic> => {
  const span = lastDay();
  const gateway = tellingGateway(network);
  if (!gateway) return wholeTraffic(network, span);
  const { sn, isRouter } = gateway;
  const [points, limit] = await Promise.all([
    readPoints(network, sn, isRouter, span),
    callInTenant(network, () => readBandwidth(sn)),
  ]);
  if (!points.length) return wholeTraffic(network, span);
  const configured = limit.success ? (limit.bandwidth ?? 0) : undefined;
  return { ...gatewayTraffic(points, span, network.timezone, configured), sn };
};
