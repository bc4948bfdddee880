/*
 * Reads and changes a switch's port groups by one of two ways, the cloud or the switch itself, as
 * `fromNimbo` decides. Both ways give the same shape, a group number with its member ports, so
 * sorting and checking need only one version. Adding and removing share one function, which takes
 * an edit of all rows for the cloud, a single command for the switch, and a check that reads the
 * groups again to see whether the change has arrived.
 */
import { ensureSuccess, sayNothingSent } from '#/core/changes/ensureSuccess';
import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { noteWrite, readToReplace } from '#/model/cloud/omittedLists';
import { keyOfDevice } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import { askSwitch, type SwitchRequest } from '#/model/switch/askSwitch';
import { changeOnSite } from '#/model/switch/atSwitch';
import { groupListNameOf, readGroupRows } from '#/model/switch/portGroup';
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
  // Later comparisons use `===` and `includes`, where "5" would not match 5, so all numbers are
  // converted here.
  return data.map(({ aggregateport, lpid }) => ({ aggregateport: Number(aggregateport), lpid: lpid.map(Number) }));
};

/** The switch's aggregate ports that have members, as they are now. Throws if they can't be read. */
const readGroups = async (device: Switch): Promise<AggregateGroup[]> => {
  const groups = device.fromNimbo ? resetAggreProtList(await readGroupRows(device)) : await readOnSite(device);
  // A group without ports counts as not there. If group 3 is left with an empty `lpid`, the check
  // after its removal succeeds, and its number is free again.
  return groups.filter(({ lpid }) => lpid.length);
};

export type ShownGroup = AggregateGroup & {
  /** It has a layer-3 interface, which has to be deleted first. */
  isL3Ag: boolean;
};

/** Returns the switch's groups, sorted by their numbers. */
export const readShownGroups = async (device: Switch): Promise<ShownGroup[]> => {
  const groups = await readGroups(device);
  const routing = await readRouted(device);
  // `sort` reorders in place, which is harmless here, as `filter` in `readGroups` has made a new
  // array. With groups 1 and 2 and `routing.groups` [2], only group 2 is marked.
  return groups
    .sort((a, b) => a.aggregateport - b.aggregateport)
    .map((group) => ({ ...group, isL3Ag: routing.groups.includes(group.aggregateport) }));
};

/**
 * Group and port identify a row: port 5 in group 2 gives "2 5". Rows that differ only in `alias`
 * or `sn` count as the same.
 */
const rowKeyOf = ({ aggregateId, portId }: AggregateRow) => `${aggregateId} ${portId}`;

/**
 * Both lists of keys are sorted first, so the order of the rows doesn't matter.
 */
const isSame = (some: AggregateRow[], others: AggregateRow[]) =>
  CompareTwoObj(some.map(rowKeyOf).sort(), others.map(rowKeyOf).sort());

/** The cloud takes all groups of a switch at once. */
const writeInCloud = (device: Switch, edit: (rows: AggregateRow[]) => AggregateRow[]) => {
  // What is written replaces the whole list, so `edit` must return the rows to keep along with the
  // changed ones.
  const { network, item } = device;
  const { serialNumber: sn } = item;
  const write = (agPorts: AggregateRow[]) => {
    noteWrite(groupListNameOf(device), agPorts);
    return atCloud(network, () => _setAggregationPortFromNimbo({ sn, agPorts }, sn));
  };
  return readModifyWrite({ read: () => readGroupRows(device, readToReplace), write, isSame }, edit);
};

/** Changes the groups: in the cloud by `edit`, at the switch itself by the command that `ask` sends. */
const changeGroups = async (
  device: Switch,
  edit: (rows: AggregateRow[]) => AggregateRow[],
  ask: SwitchRequest<Pick<ServiceResult, 'code'>>,
  isDone: () => Promise<boolean>,
): Promise<void> => {
  if (!device.fromNimbo) return changeOnSite(device, ask, isDone);
  // If this throws, nothing has been written.
  await demandWriting(device.network);
  await makeChange(() => writeInCloud(device, edit), isDone);
};

/**
 * The order of the ports is ignored: [1, 2] equals [2, 1]. Without the test of the lengths, [1]
 * would also equal [1, 2].
 */
const isSameGroup = (group: AggregateGroup, otherGroup: AggregateGroup) =>
  group.aggregateport === otherGroup.aggregateport &&
  group.lpid.length === otherGroup.lpid.length &&
  group.lpid.every((port) => otherGroup.lpid.includes(port));

/** Returns whether the group has been added already. Throws if another group has its number or one of its ports. */
const isAdded = (groups: AggregateGroup[], newGroup: AggregateGroup): boolean => {
  // Has to come first: the same group, saved earlier, would otherwise be refused because of its
  // own number.
  if (groups.some((group) => isSameGroup(group, newGroup))) return true;
  const { aggregateport: number, lpid: ports } = newGroup;
  if (groups.some(({ aggregateport }) => aggregateport === number))
    throw new Error(I18n.t('switch.aggrNoHasExi', { vlanValueEn: number }));
  // One shared port is enough. New ports 3 and 4 clash with a group 2 of ports 4 and 5, and the
  // message names group 2.
  const joinedGroup = groups.find((group) => group.lpid.some((port) => ports.includes(port)));
  if (joinedGroup) throw new Error(I18n.t('switch.aggrIDExist', { aggregate_portEn: joinedGroup.aggregateport }));
  return false;
};

/** Joins ports to a group with a free number. */
export const addGroup = async (device: Switch, number: number, ports: SwitchPort[]): Promise<void> => {
  const { serialNumber: sn } = device.item;
  const newGroup: AggregateGroup = { lpid: ports.map(({ port }) => port), aggregateport: number };
  // An earlier save has arrived, though its answer got lost.
  if (!device.fromNimbo && isAdded(await readGroups(device).catch(sayNothingSent), newGroup)) return;

  // The cloud keeps one row per member: ports 3 and 4 in group 2 become two rows with
  // `aggregateId` 2.
  const newRows = ports.map(({ port, alias }) => ({ portId: port, alias, aggregateId: number, sn }));
  // For the cloud, `isAdded` runs inside the edit, on the very rows that are about to be replaced.
  // If the group is there already, they are returned unchanged.
  await changeGroups(
    device,
    (rows) => (isAdded(resetAggreProtList(rows), newGroup) ? rows : [...newRows, ...rows]),
    (ip, login) => kestroUpdatePortCommon(ip, login, 'devConfig.update', 'aggregate_port', [newGroup]),
    async () => (await readGroups(device)).some((group) => isSameGroup(group, newGroup)),
  );
};

/**
 * Dropping all rows with this number frees the group's ports. A number that doesn't exist leaves
 * the rows as they are, and the check then holds as well.
 */
export const removeGroup = (device: Switch, number: number): Promise<void> =>
  changeGroups(
    device,
    (rows) => rows.filter(({ aggregateId }) => Number(aggregateId) !== number),
    (ip, login) => kestroGetPortCommon(ip, login, 'devConfig.del', 'aggregate_port', { del_ap: [number] }, true),
    async () => !(await readGroups(device)).some(({ aggregateport }) => aggregateport === number),
  );
