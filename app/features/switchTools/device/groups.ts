import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { I18n } from '#/core/text/I18n';
import { callInTenant } from '#/services/cloud/tenants';
import {
  _setAggregationPortFromNimbo,
  getAggregationSetNimbo,
  resetAggreProtList,
} from '#/services/switch/cloud/aggregation';
import { getL3InterfaceInfoNimbo, type L3Interface } from '#/services/switch/cloud/layer3';
import { type AggregateGroup, type SwitchPort, switchCodes } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon, kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { _getAggregationPort, getL3InterfaceInfo } from '#/services/switch/webApi/switchReads';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'routeAbility'>;

/** The phone doesn't reach the switch. */
export class Unreached extends Error {}

export const demand = <T extends { code?: number; msg?: string }>(reply: T, failure = 'common.failed'): T => {
  if (reply.code === switchCodes.unreachable) throw new Unreached(reply.msg);
  if (reply.code) throw new Error(reply.msg || I18n.t(failure));
  return reply;
};

const rowsInCloud = async ({ network, item }: Switch) =>
  demand(await callInTenant(network, () => getAggregationSetNimbo(item.serialNumber))).data ?? [];

/** The switch's aggregate ports with their members, as they are now. Fails when they can't be read. */
export const readGroups = async (device: Switch): Promise<AggregateGroup[]> => {
  if (device.fromNimbo) return resetAggreProtList(await rowsInCloud(device));
  const groups = demand(await _getAggregationPort(device)).data ?? [];
  return groups.map(({ aggregateport, lpid }) => ({ aggregateport: Number(aggregateport), lpid: lpid.map(Number) }));
};

export type ShownGroup = AggregateGroup & {
  /** It routes: its interface has to go first. */
  isL3Ag: boolean;
};

/** Those that have members, by their numbers. */
export const readShownGroups = async (device: Switch): Promise<ShownGroup[]> => {
  const { item, network, fromNimbo, routeAbility } = device;
  const groups = (await readGroups(device)).filter(({ lpid }) => lpid.length);
  const readInterfaces = async (): Promise<L3Interface[]> => {
    if (!routeAbility?.isSupport) return [];
    if (fromNimbo) return (await callInTenant(network, () => getL3InterfaceInfoNimbo(item.serialNumber))).data ?? [];
    return (await getL3InterfaceInfo(item.ip ?? '', item.kestroUserToken ?? '')).data?.list ?? [];
  };
  const interfaces = await readInterfaces();
  const routes = (group: number) => interfaces.some(({ iftype, lpid }) => iftype === 'ap' && Number(lpid) === group);
  return groups
    .sort((a, b) => a.aggregateport - b.aggregateport)
    .map((group) => ({ ...group, isL3Ag: routes(group.aggregateport) }));
};

/** Joins ports under a number that is free. The cloud takes all groups at once, so they are read anew before. */
export const addGroup = async (device: Switch, number: number, ports: SwitchPort[]) => {
  const { item, network, fromNimbo } = device;
  const { serialNumber: sn, ip = '', kestroUserToken: login = '' } = item;
  const members = ports.map(({ port }) => port);
  const groups = await readGroups(device);
  if (groups.some(({ aggregateport, lpid }) => aggregateport === number && lpid.length))
    throw new Error(I18n.t('switch.aggrNoHasExi', { vlanValueEn: number }));
  const joined = groups.find(({ lpid }) => lpid.some((member) => members.includes(member)));
  if (joined) throw new Error(I18n.t('switch.aggrIDExist', { aggregate_portEn: joined.aggregateport }));
  if (!fromNimbo) {
    const group = [{ lpid: members, aggregateport: number }];
    demand(await kestroUpdatePortCommon(ip, login, 'devConfig.update', 'aggregate_port', group), 'switch.portAggrFail');
    return;
  }
  const rows = ports.map(({ port, alias }) => ({ portId: port, alias, aggregateId: number, sn }));
  const agPorts = [...rows, ...(await rowsInCloud(device))];
  demand(await callInTenant(network, () => _setAggregationPortFromNimbo({ sn, agPorts }, sn)), 'switch.portAggrFail');
};

/** Separates the ports of a group. A switch that loses its link over it has done it all the same: it is asked again. */
export const removeGroup = async (device: Switch, number: number) => {
  const { item, network, fromNimbo } = device;
  const { serialNumber: sn, ip = '', kestroUserToken: login = '' } = item;
  const remove = async () => {
    if (!fromNimbo) {
      const gone = { del_ap: [number] };
      return kestroGetPortCommon(ip, login, 'devConfig.del', 'aggregate_port', gone, true);
    }
    const agPorts = (await rowsInCloud(device)).filter(({ aggregateId }) => aggregateId !== number);
    return callInTenant(network, () => _setAggregationPortFromNimbo({ agPorts }, sn));
  };
  const reply = await remove();
  if (reply.code === 0) return;
  const isThere = (await readGroups(device)).some(({ aggregateport, lpid }) => aggregateport === number && lpid.length);
  if (isThere) demand(reply, 'switch.aggrDelFail');
};
