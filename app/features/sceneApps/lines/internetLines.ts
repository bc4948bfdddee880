import { withUnit } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { demandGateway } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type FlowQuery, getKovFlowtrend } from '#/services/cloud/gateway';
import { getBandWidthConfig, type WanLine } from '#/services/cloud/monitor';
import { callInTenant } from '#/services/cloud/tenants';

export type InternetLines = { lines: WanLine[]; totalMbps: number };

export const linesKey = ({ lnid }: NetworkRecord) => ['internetLines', lnid];

export const readLines = async (network: NetworkRecord): Promise<InternetLines> => {
  const reply = await atCloud(network, () => getBandWidthConfig(network));
  return { lines: reply.wanList ?? [], totalMbps: reply.totalMbps ?? 0 };
};

export const lineTitle = ({ alias, intfName, wanName }: Partial<WanLine>) =>
  `${alias ?? ''}(${intfName ?? ''})_${wanName ?? ''}`;

export const megabits = (rate: number) => rate / 1_000_000;

/** The peak traffic of a line, in Mbps. */
export type LineUsage = { up: number; down: number };

const RECENT_MS = 20 * 60000;

/**
 * Returns the latest traffic of each Internet line, by the line's short name. If the cloud has no recent figures for a
 * line, those of `lastUsage` stay.
 */
export const readUsage = async (
  network: NetworkRecord,
  lines: WanLine[],
  lastUsage: Record<string, LineUsage>,
): Promise<Record<string, LineUsage>> => {
  const gatewaySn = demandGateway(network);
  const usage = { ...lastUsage };
  for (const { alias } of lines) {
    if (!alias) continue;
    const end = Date.now();
    // The points of the type "day" are the closest together.
    const query: FlowQuery = { intfShort: alias, start: end - RECENT_MS, end, type: 'day' };
    const reply = await callInTenant(network, () => getKovFlowtrend(gatewaySn, query));
    const points = (reply.success && reply.data) || [];
    const [newestPoint] = [...points].sort((a, b) => b.gatherTime - a.gatherTime);
    if (newestPoint) {
      usage[alias] = { up: megabits(newestPoint.maxPassOut || 0), down: megabits(newestPoint.maxPassIn || 0) };
    }
  }
  return usage;
};

/** Shown for unknown values, which are never shown as 0. */
export const UNKNOWN = '–';

export const percentOf = (rate: number | undefined, total: number): string =>
  rate === undefined || !(total > 0) ? UNKNOWN : withUnit((rate / total) * 100, '%', 2);
