import { callInTenant } from '#/services/cloud/tenants';
import { type AggregateRow, getAggregationSetNimbo } from '#/services/switch/cloud/aggregation';
import { demand } from './demand';
import type { SwitchScreenParams } from './switchPage';

/** The members of a switch's groups as the cloud has them now. */
export const groupRows = async ({
  network,
  item,
}: Pick<SwitchScreenParams, 'network' | 'item'>): Promise<AggregateRow[]> =>
  demand(await callInTenant(network, () => getAggregationSetNimbo(item.serialNumber)), 'switch.aggrUnread').data ?? [];
