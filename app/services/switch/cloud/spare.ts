import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import type { CloudRequest } from '#/services/cloud/cloudCall';
import type { AggregateGroup, SwitchPort } from '#/services/switch/SwitchPort';
import { type AggregateRow, getAggregationSetNimbo, resetAggreProtList } from './aggregation';
import { dataOf, switchRead, switchWrite } from './calls';

// Nobody uses these today.

const { nimboPath } = Urls;

/**
 * The members of these groups as `_setAggregationPortFromNimbo` takes them. A port that isn't on screen stays a member.
 */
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

export const rebootDev = switchWrite('utils.devRebootFail', (data: { snList: string[] }) => ({
  method: 'POST',
  route: nimboPath.rebootDev,
  data,
  quiet: true,
}));

/** Power in watts. */
type PoePort = { alias: string; powerUsed: number; pdClass?: string };

export const poeInfo = switchRead(
  'utils.getPoeListFail',
  (sn: string, pageSize: number, pageIndex: number, state?: string): CloudRequest<{ data: PoePort[] }> => ({
    method: 'GET',
    route: nimboPath.poeInfo(sn, pageSize, pageIndex, state),
    quiet: true,
  }),
  dataOf,
);

export const refreshPorts = switchWrite(
  'utils.updateSinglePortFail',
  (data: object, sn: string, port: number | string) => ({
    method: 'PUT',
    route: nimboPath.refreshPorts(sn, port),
    data,
    quiet: true,
  }),
);
