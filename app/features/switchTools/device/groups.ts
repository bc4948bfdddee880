import { demand } from '#/components/switch/demand';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { callInTenant } from '#/services/cloud/tenants';
import {
  _setAggregationPortFromNimbo,
  type AggregateRow,
  getAggregationSetNimbo,
  resetAggreProtList,
} from '#/services/switch/cloud/aggregation';
import type { AggregateGroup, SwitchPort } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon, kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { _getAggregationPort } from '#/services/switch/webApi/switchReads';
import { readRouted } from './layer3';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'routeAbility'>;

const rowsInCloud = async ({ network, item }: Switch): Promise<AggregateRow[]> =>
  demand(await callInTenant(network, () => getAggregationSetNimbo(item.serialNumber)), 'switch.aggrUnread').data ?? [];

/** The cloud takes all groups of a switch at once. */
const writeInCloud = ({ network, item: { serialNumber: sn } }: Switch, agPorts: AggregateRow[]) =>
  callInTenant(network, () => _setAggregationPortFromNimbo({ sn, agPorts }, sn));

const readOnSite = async (device: Switch): Promise<AggregateGroup[]> => {
  const groups = demand(await _getAggregationPort(device), 'switch.aggrUnread').data ?? [];
  return groups.map(({ aggregateport, lpid }) => ({ aggregateport: Number(aggregateport), lpid: lpid.map(Number) }));
};

/** The switch's aggregate ports that have members, as they are now. Fails when they can't be read. */
export const readGroups = async (device: Switch): Promise<AggregateGroup[]> => {
  const groups = device.fromNimbo ? resetAggreProtList(await rowsInCloud(device)) : await readOnSite(device);
  return groups.filter(({ lpid }) => lpid.length);
};

export type ShownGroup = AggregateGroup & {
  /** It routes: its interface has to go first. */
  isL3Ag: boolean;
};

/** By their numbers. */
export const readShownGroups = async (device: Switch): Promise<ShownGroup[]> => {
  const groups = await readGroups(device);
  const routed = await readRouted(device);
  return groups
    .sort((a, b) => a.aggregateport - b.aggregateport)
    .map((group) => ({ ...group, isL3Ag: routed.groups.includes(group.aggregateport) }));
};

/** In milliseconds: so long a switch can be silent when its ports are joined anew. */
const SILENCE = 6000;

type Reply = { code?: number; msg?: string };

/** A switch that is silent after a change has made it all the same: it is asked again. Its refusal is one. */
const settle = async (device: Switch, reply: Reply, failure: string, isDone: (groups: AggregateGroup[]) => boolean) => {
  if (reply.code === 0) return;
  if (Number(reply.code) < 0) {
    await commonDelay(SILENCE);
    if (isDone(await readGroups(device))) return;
  }
  demand(reply, failure);
};

/** Joins ports under a number that is free. */
export const addGroup = async (device: Switch, number: number, ports: SwitchPort[]) => {
  const { serialNumber: sn, ip = '', kestroUserToken: login = '' } = device.item;
  const lpid = ports.map(({ port }) => port);
  const rows = device.fromNimbo ? await rowsInCloud(device) : [];
  const groups = device.fromNimbo ? resetAggreProtList(rows) : await readGroups(device);
  if (groups.some(({ aggregateport }) => aggregateport === number))
    throw new Error(I18n.t('switch.aggrNoHasExi', { vlanValueEn: number }));
  const joined = groups.find((group) => group.lpid.some((member) => lpid.includes(member)));
  if (joined) throw new Error(I18n.t('switch.aggrIDExist', { aggregate_portEn: joined.aggregateport }));

  const added = ports.map(({ port, alias }) => ({ portId: port, alias, aggregateId: number, sn }));
  const group = { lpid, aggregateport: number };
  const reply = await (device.fromNimbo
    ? writeInCloud(device, [...added, ...rows])
    : kestroUpdatePortCommon(ip, login, 'devConfig.update', 'aggregate_port', [group]));
  await settle(device, reply, 'switch.portAggrFail', (now) =>
    now.some(
      ({ aggregateport, lpid: members }) => aggregateport === number && lpid.every((one) => members.includes(one)),
    ),
  );
};

/** Separates the ports of a group. */
export const removeGroup = async (device: Switch, number: number) => {
  const { ip = '', kestroUserToken: login = '' } = device.item;
  const others = async () => (await rowsInCloud(device)).filter(({ aggregateId }) => Number(aggregateId) !== number);
  const reply = await (device.fromNimbo
    ? writeInCloud(device, await others())
    : kestroGetPortCommon(ip, login, 'devConfig.del', 'aggregate_port', { del_ap: [number] }, true));
  await settle(
    device,
    reply,
    'switch.aggrDelFail',
    (now) => !now.some(({ aggregateport }) => aggregateport === number),
  );
};
