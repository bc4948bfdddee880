import { dayPattern } from '#/core/helpers/format';
import { inZone } from '#/core/helpers/timezone';
import { atCloud } from '#/model/cloud/atCloud';
import { demandGateway } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { type FlowQuery, getKovFlowtrend } from '#/services/cloud/gateway';
import { megabits } from '../internetLines';

const HOUR_MS = 3600000;

/** `type` tells the cloud how far apart the points are. */
const periods = {
  hour: { span: HOUR_MS, type: 'day', timeFormat: 'HH:mm' },
  day: { span: 24 * HOUR_MS, type: 'day', timeFormat: 'HH:mm' },
  week: { span: 7 * 24 * HOUR_MS, type: 'week', timeFormat: 'MM-DD HH:mm' },
  month: { span: 30 * 24 * HOUR_MS, type: 'month', timeFormat: 'MM-DD HH:mm' },
};

export type Period = keyof typeof periods;

/** In Mbps, with a value for each label. */
export type LineTraffic = { labels: string[]; up: number[]; down: number[] };

/**
 * Reads the traffic of an Internet line over the last hour, day, week or month. Without `lineAlias`, the line's short
 * name, reads that of all lines together.
 */
export const readLineTraffic = async (
  network: NetworkRecord,
  period: Period,
  lineAlias = 'global',
): Promise<LineTraffic> => {
  const { span, type, timeFormat } = periods[period];
  const end = Date.now();
  const query: FlowQuery = { intfShort: lineAlias, start: end - span, end, type };
  const { data } = await atCloud(network, () => getKovFlowtrend(demandGateway(network), query));
  const points = [...demandList(data)].sort((a, b) => a.gatherTime - b.gatherTime);
  const rate = (value: number) => Number(megabits(value || 0).toFixed(2));
  return {
    labels: points.map(({ gatherTime }) => inZone(gatherTime, network.timezone).format(dayPattern(timeFormat))),
    up: points.map(({ maxPassOut }) => rate(maxPassOut)),
    down: points.map(({ maxPassIn }) => rate(maxPassIn)),
  };
};
