import { atCloud } from '#/model/cloud/atCloud';
import { type ReadList, readToShow } from '#/model/cloud/omittedLists';
import { type AggregateRow, getAggregationSetNimbo } from '#/services/switch/cloud/aggregation';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { SwitchTarget } from './SwitchTarget';

const NO_GROUP = -1;

type Member = Pick<SwitchPort, 'aggregate_port'>;

/** Returns the aggregate port that a port belongs to, or -1. */
export const groupOf = ({ aggregate_port }: Member) => Number(aggregate_port || NO_GROUP);

export const isGrouped = (port: Member) => groupOf(port) !== NO_GROUP;

/** The name under which the phone notes whether a switch has groups. */
export const groupListNameOf = ({ item }: Pick<SwitchTarget, 'item'>) => `groups ${item.serialNumber}`;

/** The members of a switch's groups as the cloud has them now. */
export const readGroupRows = async (
  { network, item }: Pick<SwitchTarget, 'network' | 'item'>,
  readList: ReadList = readToShow,
): Promise<AggregateRow[]> => {
  const ask = () => atCloud(network, () => getAggregationSetNimbo(item.serialNumber));
  return (await readList(groupListNameOf({ item }), ask, ({ data }) => data)).data ?? [];
};
