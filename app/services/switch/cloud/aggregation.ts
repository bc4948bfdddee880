import { Urls } from '#/core/constants/Urls';
import { tryLater } from '#/core/text/tryLater';
import type { CloudRequest } from '#/services/cloud/cloudCall';
import type { AggregateGroup, GroupPort } from '#/services/switch/SwitchPort';
import { switchRead, switchWrite } from './calls';

const { nimboPath } = Urls;

/** One port in a group of joined ports. */
export type AggregateRow = { portId: number; alias: string; aggregateId: number; sn: string };

/** All groups of the switch. `data` may be missing if there are none. */
export const getAggregationSetNimbo = switchRead(
  tryLater,
  (sn: string): CloudRequest<{ agPorts: AggregateRow[] }> => ({
    method: 'GET',
    route: nimboPath.getAggregationSet(sn),
    mayLack: ['agPorts'],
  }),
  ({ agPorts }) => agPorts ?? undefined,
);

/** `agPorts` replaces all groups of the switch: begin with a fresh, successful read. */
export const _setAggregationPortFromNimbo = switchWrite(
  tryLater,
  (data: { agPorts: AggregateRow[]; sn?: string }, sn: string) => ({
    method: 'PUT',
    route: nimboPath.aggregationSet(sn),
    data,
    quiet: true,
  }),
);

/** A group as a port. `portGroupId` is its own number, higher than the numbers of the real ports. */
type GroupRow = { portGroupId: number; agId: number } & Pick<
  GroupPort,
  'alias' | 'portName' | 'type' | 'vlan' | 'vlanList'
>;

/** Every group that the switch can have, including groups without members. */
export const getAggregationListFromNimbo = switchRead(
  tryLater,
  (sn: string, pageSize?: number, pageIndex?: number): CloudRequest<{ portList: GroupRow[] }> => ({
    method: 'GET',
    route: nimboPath.getAggregationList(sn, pageSize ?? 20, pageIndex ?? 1),
    mayLack: ['portList'],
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

/** Collects rows of members into groups. */
export const resetAggreProtList = (rows: { aggregateId: number; portId: number }[]): AggregateGroup[] =>
  [...new Set(rows.map(({ aggregateId }) => aggregateId))].map((aggregateport) => ({
    aggregateport,
    lpid: rows.filter(({ aggregateId }) => aggregateId === aggregateport).map(({ portId }) => portId),
  }));
