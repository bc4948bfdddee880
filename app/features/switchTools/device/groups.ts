import { askSwitch } from '#/components/switch/askSwitch';
import { demand, demandDone } from '#/components/switch/demand';
import { groupRows } from '#/components/switch/groupRows';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { I18n } from '#/core/text/I18n';
import { callInTenant } from '#/services/cloud/tenants';
import {
  _setAggregationPortFromNimbo,
  type AggregateRow,
  resetAggreProtList,
} from '#/services/switch/cloud/aggregation';
import type { AggregateGroup, SwitchPort } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon, kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { _getAggregationPort } from '#/services/switch/webApi/switchReads';
import { readRouted } from './layer3';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'routeAbility'>;

/** The cloud takes all groups of a switch at once. */
const writeInCloud = ({ network, item: { serialNumber: sn } }: Switch, agPorts: AggregateRow[]) =>
  callInTenant(network, () => _setAggregationPortFromNimbo({ sn, agPorts }, sn));

const readOnSite = async (device: Switch): Promise<AggregateGroup[]> => {
  const reply = await askSwitch(device, (ip, kestroUserToken) =>
    _getAggregationPort({ item: { ip, kestroUserToken } }),
  );
  const groups = demand(reply, 'switch.aggrUnread').data ?? [];
  return groups.map(({ aggregateport, lpid }) => ({ aggregateport: Number(aggregateport), lpid: lpid.map(Number) }));
};

/** The switch's aggregate ports that have members, as they are now. Fails when they can't be read. */
const readGroups = async (device: Switch): Promise<AggregateGroup[]> => {
  const groups = device.fromNimbo ? resetAggreProtList(await groupRows(device)) : await readOnSite(device);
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

/** Joins ports under a number that is free. */
export const addGroup = async (device: Switch, number: number, ports: SwitchPort[]) => {
  const { serialNumber: sn } = device.item;
  const lpid = ports.map(({ port }) => port);
  const rows = device.fromNimbo ? await groupRows(device) : [];
  const groups = device.fromNimbo ? resetAggreProtList(rows) : await readGroups(device);
  if (groups.some(({ aggregateport }) => aggregateport === number))
    throw new Error(I18n.t('switch.aggrNoHasExi', { vlanValueEn: number }));
  const joined = groups.find((group) => group.lpid.some((member) => lpid.includes(member)));
  if (joined) throw new Error(I18n.t('switch.aggrIDExist', { aggregate_portEn: joined.aggregateport }));

  const added = ports.map(({ port, alias }) => ({ portId: port, alias, aggregateId: number, sn }));
  const group = { lpid, aggregateport: number };
  const reply = await (device.fromNimbo
    ? writeInCloud(device, [...added, ...rows])
    : askSwitch(device, (ip, login) =>
        kestroUpdatePortCommon(ip, login, 'devConfig.update', 'aggregate_port', [group]),
      ));
  const isIt = ({ aggregateport, lpid: members }: AggregateGroup) =>
    aggregateport === number && lpid.every((one) => members.includes(one));
  await demandDone(reply, async () => (await readGroups(device)).some(isIt), 'switch.portAggrFail');
};

/** Separates the ports of a group. */
export const removeGroup = async (device: Switch, number: number) => {
  const others = async () => (await groupRows(device)).filter(({ aggregateId }) => Number(aggregateId) !== number);
  const reply = await (device.fromNimbo
    ? writeInCloud(device, await others())
    : askSwitch(device, (ip, login) =>
        kestroGetPortCommon(ip, login, 'devConfig.del', 'aggregate_port', { del_ap: [number] }, true),
      ));
  const isIt = ({ aggregateport }: AggregateGroup) => aggregateport === number;
  await demandDone(reply, async () => !(await readGroups(device)).some(isIt), 'switch.aggrDelFail');
};
