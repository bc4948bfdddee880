import { store } from '#/core/store/store';
import type { AggregateGroup, SwitchPort } from '#/services/switch/SwitchPort';
import { type AggregateRow, getAggregationSetNimbo, resetAggreProtList } from './aggregation';

// Nobody uses these today.

/** The members of these groups as `_setAggregationPortFromNimbo` takes them. A port that isn't on screen stays a member. */
export const _aggregationSetWrap = (groups: AggregateGroup[], sn: string): AggregateRow[] => {
  const ports = store.getState().app.portListData as SwitchPort[];
  return groups.flatMap(({ aggregateport, lpid }) =>
    lpid.map((member) => {
      const portId = Number(member);
      const alias = ports?.find(({ port }) => Number(port) === portId)?.alias ?? '';
      return { portId, alias, aggregateId: Number(aggregateport), sn };
    }),
  );
};

/** The groups that have members, in the form that switches give on site. */
export const _getAggregationPortReset = async (sn: string) => {
  const { code, msg, success, data } = await getAggregationSetNimbo(sn);
  return { code, msg, success, data: resetAggreProtList(success ? (data ?? []) : []) };
};
