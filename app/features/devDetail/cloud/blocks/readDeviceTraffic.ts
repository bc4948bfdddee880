import { Urls } from '#/core/constants/Urls';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { type CloudRequest, cloudCall, demandList } from '#/services/cloud/cloudCall';
import { type FlowQuery, getKovFlowtrend } from '#/services/cloud/gateway';
import { askAbout, type CloudDevice } from './deviceFigures';
import { figureOf } from './figureOf';
import { HOUR_MS } from './timeline';

/** In Mbps. */
export type TrafficSample = { gatherTime: number; upRate: number; downRate: number };

const megabits = (rate: unknown) => Number(((figureOf(rate) ?? 0) / 1024 / 1024).toFixed(2));

const getTraffic = cloudCall(
  (
    sn: string,
    start: number,
    end: number,
  ): CloudRequest<{ data: { gatherTime: number; inputRate: number; outputRate: number }[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.vuFlowTrend(start, end, sn, 'all', 'day'),
    timeout: 30000,
    wait: 30000,
    quiet: true,
  }),
);

/**
 * Reads from the cloud what a device sent and received during the last day, in Mbps. Command-line routers have a
 * request of their own. Throws if it can't be read.
 */
export const readDeviceTraffic = async (device: CloudDevice): Promise<TrafficSample[]> => {
  const end = Date.now();
  const start = end - 24 * HOUR_MS;
  const { productClass, softwareVersion } = device.item;
  const isCommandLineRouter = isKumaKov(productClass, softwareVersion);
  if (!isCommandLineRouter) {
    const { data } = await askAbout(device, (sn) => getTraffic(sn, start, end));
    return demandList(data).map(({ gatherTime, inputRate, outputRate }) => ({
      gatherTime,
      upRate: megabits(outputRate),
      downRate: megabits(inputRate),
    }));
  }
  const query: FlowQuery = { intfShort: 'global', type: 'day', start, end };
  const { data } = await askAbout(device, (sn) => getKovFlowtrend(sn, query));
  return demandList(data).map(({ gatherTime, maxPassIn, maxPassOut }) => ({
    gatherTime,
    upRate: megabits(maxPassOut),
    downRate: megabits(maxPassIn),
  }));
};
