import { Urls } from '#/core/constants/Urls';
import type { Row } from '#/services/cloud/cloudCall';
import type { AggregateGroup } from '#/services/switch/SwitchPort';
import { failedForNow, switchRead, switchWrite } from './calls';

const { nimboPath } = Urls;

/** One port in a group of joined ports. */
export type AggregateRow = { portId: number; alias: string; aggregateId: number; sn: string };

/** All groups of the switch. `data` lists nothing when there are none. */
export const getAggregationSetNimbo = switchRead(
  failedForNow,
  (sn: string): Row<{ agPorts: AggregateRow[] }> => ({ method: 'GET', route: nimboPath.getAggregationSet(sn) }),
  ({ agPorts }) => agPorts ?? [],
);

/** `agPorts` replaces all groups of the switch: begin with a fresh, successful read. */
export const _setAggregationPortFromNimbo = switchWrite(
  failedForNow,
  (data: { agPorts: AggregateRow[]; sn?: string }, sn: string) => ({
    method: 'PUT',
    route: nimboPath.aggregationSet(sn),
    data,
    quiet: true,
  }),
);

/** A group as a port: `portGroupId` is its own number, above those of the real ports. */
type GroupPort = {
  portGroupId: number;
  agId: number;
  alias?: string;
  portName?: string;
  type?: string;
  vlan?: unknown;
  vlanList?: unknown;
};

/** Every group that the switch can have, also those without members. */
export const getAggregationListFromNimbo = switchRead(
  failedForNow,
  (sn: string, pageSize?: number, pageIndex?: number): Row<{ portList: GroupPort[] }> => ({
    method: 'GET',
    route: nimboPath.getAggregationList(sn, pageSize ?? 20, pageIndex ?? 1),
  }),
  ({ portList }) =>
    (portList ?? []).map((group) => ({
      ...group,
      port: group.portGroupId,
      order: group.portGroupId + 1,
      aggregate_port: group.agId,
      lpid: group.portGroupId,
    })),
);

/** The groups that rows of members make up, each with its ports. */
export const resetAggreProtList = (rows: { aggregateId: number; portId: number }[]): AggregateGroup[] =>
  [...new Set(rows.map(({ aggregateId }) => aggregateId))].map((aggregateport) => ({
    aggregateport,
    lpid: rows.filter(({ aggregateId }) => aggregateId === aggregateport).map(({ portId }) => portId),
  }));

/** The groups that have members, in the form that switches give on site. */
export const _getAggregationPortReset = async (sn: string) => {
  const { code, msg, success, data } = await getAggregationSetNimbo(sn);
  return { code, msg, success, data: resetAggreProtList(success ? (data ?? []) : []) };
};
