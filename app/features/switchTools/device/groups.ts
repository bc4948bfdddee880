import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { keyOfDevice } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import { type AskSwitch, askSwitch } from '#/model/switch/askSwitch';
import { changeOnSite } from '#/model/switch/atSwitch';
import { readGroupRows } from '#/model/switch/portGroup';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import {
  _setAggregationPortFromNimbo,
  type AggregateRow,
  resetAggreProtList,
} from '#/services/switch/cloud/aggregation';
import type { AggregateGroup, RouteAbility, ServiceResult, SwitchPort } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon, kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { _getAggregationPort } from '#/services/switch/webApi/switchReads';
import { readRouted } from './layer3';

export const switchGroupsKey = keyOfDevice('switchGroups');

type Switch = SwitchTarget & { routeAbility?: RouteAbility };

const readOnSite = async (device: Switch): Promise<AggregateGroup[]> => {
  const { data = [] } = await ensureSuccess(
    askSwitch(device, (ip, kestroUserToken) => _getAggregationPort({ item: { ip, kestroUserToken } })),
  );
  return data.map(({ aggregateport, lpid }) => ({ aggregateport: Number(aggregateport), lpid: lpid.map(Number) }));
};

/** The switch's aggregate ports that have members, as they are now. Throws if they can't be read. */
const readGroups = async (device: Switch): Promise<AggregateGroup[]> => {
  const groups = device.fromNimbo ? resetAggreProtList(await readGroupRows(device)) : await readOnSite(device);
  return groups.filter(({ lpid }) => lpid.length);
};

export type ShownGroup = AggregateGroup & {
  /** It has a layer-3 interface, which has to be deleted first. */
  isL3Ag: boolean;
};

/** Sorted by their numbers. */
export const readShownGroups = async (device: Switch): Promise<ShownGroup[]> => {
  const groups = await readGroups(device);
  const routed = await readRouted(device);
  return groups
    .sort((a, b) => a.aggregateport - b.aggregateport)
    .map((group) => ({ ...group, isL3Ag: routed.groups.includes(group.aggregateport) }));
};

const keyOf = ({ aggregateId, portId }: AggregateRow) => `${aggregateId} ${portId}`;

const isSame = (some: AggregateRow[], others: AggregateRow[]) =>
  CompareTwoObj(some.map(keyOf).sort(), others.map(keyOf).sort());

/** The cloud takes all groups of a switch at once. */
const writeInCloud = (device: Switch, edit: (rows: AggregateRow[]) => AggregateRow[]) => {
  const { network, item } = device;
  const { serialNumber: sn } = item;
  const write = (agPorts: AggregateRow[]) => atCloud(network, () => _setAggregationPortFromNimbo({ sn, agPorts }, sn));
  return readModifyWrite({ read: () => readGroupRows(device), write, isSame }, edit);
};

/** `edit` is for the cloud, `ask` for the switch itself. */
const changeGroups = async (
  device: Switch,
  edit: (rows: AggregateRow[]) => AggregateRow[],
  ask: AskSwitch<Pick<ServiceResult, 'code'>>,
  isDone: () => Promise<boolean>,
): Promise<void> => {
  if (!device.fromNimbo) return changeOnSite(device, ask, isDone);
  await demandWriting(device.network);
  await makeChange(() => writeInCloud(device, edit), isDone);
};

/** Joins ports to a group with a free number. */
export const addGroup = async (device: Switch, number: number, ports: SwitchPort[]): Promise<void> => {
  const { serialNumber: sn } = device.item;
  const lpid = ports.map(({ port }) => port);
  const isIt = ({ aggregateport, lpid: members }: AggregateGroup) =>
    aggregateport === number && members.length === lpid.length && lpid.every((one) => members.includes(one));
  /** Returns whether the group exists already. Throws if its number or one of the ports is in use. */
  const isThere = (groups: AggregateGroup[]) => {
    if (groups.some(isIt)) return true;
    if (groups.some(({ aggregateport }) => aggregateport === number))
      throw new Error(I18n.t('switch.aggrNoHasExi', { vlanValueEn: number }));
    const joined = groups.find((group) => group.lpid.some((member) => lpid.includes(member)));
    if (joined) throw new Error(I18n.t('switch.aggrIDExist', { aggregate_portEn: joined.aggregateport }));
    return false;
  };
  // An earlier save has arrived, though its answer got lost.
  if (!device.fromNimbo && isThere(await readGroups(device))) return;

  const added = ports.map(({ port, alias }) => ({ portId: port, alias, aggregateId: number, sn }));
  const group = { lpid, aggregateport: number };
  await changeGroups(
    device,
    (rows) => (isThere(resetAggreProtList(rows)) ? rows : [...added, ...rows]),
    (ip, login) => kestroUpdatePortCommon(ip, login, 'devConfig.update', 'aggregate_port', [group]),
    async () => (await readGroups(device)).some(isIt),
  );
};

export const removeGroup = (device: Switch, number: number): Promise<void> =>
  changeGroups(
    device,
    (rows) => rows.filter(({ aggregateId }) => Number(aggregateId) !== number),
    (ip, login) => kestroGetPortCommon(ip, login, 'devConfig.del', 'aggregate_port', { del_ap: [number] }, true),
    async () => !(await readGroups(device)).some(({ aggregateport }) => aggregateport === number),
  );
