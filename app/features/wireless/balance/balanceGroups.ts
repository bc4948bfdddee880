import type { DocumentAccess } from '#/core/changes/readModifyWrite';
import { type ChangeProgress, editing, runSteps } from '#/core/changes/runSteps';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { keyOfNetwork } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  addOrUpdateStaLoadBalanceGroup,
  type BalanceGroup,
  deleteStaLoadBalanceGroup,
  getStaLoadBalanceList,
} from '#/services/cloud/loadBalance';
import { DeviceError } from '#/services/device/DeviceError';
import { dataOf } from '#/services/device/deviceCommand';
import {
  addOrUpKestroStaLoadBalance,
  deleteKestroStaLoadBalance,
  getKestroStaLoadBalance,
} from '#/services/device/staLoadBalance';
import { membersRange } from './groupRules';

export const balanceGroupsKey = keyOfNetwork('balanceGroups');

// The access controller stores the groups. It is asked through the cloud or on site.

/** `fromNimbo`: through the cloud. */
export type Owner = { network: NetworkRecord; fromNimbo: boolean };

export const MAX_GROUPS = 32;

/** Controllers may leave out an empty list, of groups as well as of their members. */
const groupsIn = ({ groupInfo }: { groupInfo?: BalanceGroup[] }): BalanceGroup[] =>
  (groupInfo ?? []).map((group) => ({ ...group, deviceList: group.deviceList ?? [] }));

export const readGroups = async ({ network, fromNimbo }: Owner): Promise<BalanceGroup[]> => {
  if (fromNimbo) return groupsIn(await atCloud(network, getStaLoadBalanceList));
  const data = await atMainDevice(network, (_, sid) => dataOf(getKestroStaLoadBalance(sid)));
  // From a busy device. It doesn't mean "no groups".
  if (data === undefined || data === null) throw new DeviceError(I18n.t('utils.deviceBusy'), 0, 'busy');
  return groupsIn(data);
};

const write = ({ network, fromNimbo }: Owner, group: BalanceGroup, isThere: boolean): Promise<unknown> =>
  fromNimbo
    ? atCloud(network, (groupId) => addOrUpdateStaLoadBalanceGroup(groupId, group))
    : atMainDevice(network, (_, sid) => dataOf(addOrUpKestroStaLoadBalance(sid, group, isThere)));

export const deleteGroups = async (owner: Owner, names: string[]): Promise<void> => {
  const { network, fromNimbo } = owner;
  const isDone = async () => !(await readGroups(owner)).some(({ groupName }) => names.includes(groupName));
  if (fromNimbo) return changeAtCloud(network, (groupId) => deleteStaLoadBalanceGroup(groupId, names), isDone);
  const groups = names.map((groupName) => ({ groupName }));
  await makeChange(() => atMainDevice(network, (_, sid) => dataOf(deleteKestroStaLoadBalance(sid, groups))), isDone);
};

const figures = ['mode', 'startThr', 'abs', 'accessDenial'] as const;
const sameFigures = (a: BalanceGroup, b: BalanceGroup) => figures.every((field) => `${a[field]}` === `${b[field]}`);
const membersOf = ({ deviceList }: BalanceGroup) => new Set(deviceList.map(({ devSN }) => devSN));

/** Applies the user's changes since `seen` to the present group, which another user may have changed. */
const merge = (seen: BalanceGroup, edited: BalanceGroup, now: BalanceGroup): BalanceGroup => {
  const [before, wants, has] = [seen, edited, now].map(membersOf) as [Set<string>, Set<string>, Set<string>];
  const isUntouched = (sn: string) => before.has(sn) === wants.has(sn);
  const { mode, startThr, abs, accessDenial } = sameFigures(seen, edited) ? now : edited;
  const kept = edited.deviceList.filter(({ devSN }) => has.has(devSN) || !isUntouched(devSN));
  const added = now.deviceList.filter(({ devSN }) => !wants.has(devSN) && isUntouched(devSN));
  return { ...now, mode, startThr, abs, accessDenial, deviceList: [...kept, ...added] };
};

const isSame = (a: BalanceGroup, b: BalanceGroup) =>
  a.groupName === b.groupName && sameFigures(a, b) && `${[...membersOf(a)].sort()}` === `${[...membersOf(b)].sort()}`;

const refuse = (key: string, params?: object): never => {
  throw new Error(I18n.t(`StaLoadBalance.${key}`, params));
};

/** Throws if the controller would refuse the group. */
const check = ({ deviceList }: BalanceGroup, others: BalanceGroup[]) => {
  const { length } = deviceList;
  if (length < membersRange.least || length > membersRange.most) refuse('apNumberRnage');
  for (const other of others) {
    const members = membersOf(other);
    const taken = deviceList.find(({ devSN }) => members.has(devSN));
    if (taken) refuse('deviceExist', { name: taken.devSN, groupName: other.groupName });
  }
};

const addGroup = async (owner: Owner, group: BalanceGroup) => {
  const groups = await readGroups(owner);
  if (groups.some((one) => isSame(one, group))) return;
  if (groups.some(({ groupName }) => groupName === group.groupName)) refuse('groupNameExist');
  if (groups.length >= MAX_GROUPS) refuse('maxLoadBalanceGroup');
  check(group, groups);
  await write(owner, group, false);
};

/** Also reads the other groups: no access point can be in two. */
const groupNamed = (owner: Owner, name: string): DocumentAccess<BalanceGroup> => {
  let others: BalanceGroup[] = [];
  return {
    read: async () => {
      const groups = await readGroups(owner);
      others = groups.filter(({ groupName }) => groupName !== name);
      return groups.find(({ groupName }) => groupName === name) ?? refuse('groupGone');
    },
    write: async (next) => {
      check(next, others);
      await write(owner, next, true);
    },
    isSame,
  };
};

const changing = (owner: Owner, seen: BalanceGroup, edited: BalanceGroup) =>
  editing(
    groupNamed(owner, seen.groupName),
    (now) => merge(seen, edited, now),
    (now) => merge(edited, seen, now),
  );

const adding = (owner: Owner, group: BalanceGroup) => ({
  run: () => addGroup(owner, group),
  isDone: async () => (await readGroups(owner)).some((one) => isSame(one, group)),
  undo: { run: () => deleteGroups(owner, [group.groupName]) },
});

/** Adds a group, or changes the one that was read as `before`. Throws with a text for the user. */
export const saveGroup = async (
  owner: Owner,
  edited: BalanceGroup,
  before?: BalanceGroup,
  begun: ChangeProgress = {},
): Promise<void> => {
  if (owner.fromNimbo) await demandWriting(owner.network);
  await runSteps(begun, edited, async () => [before ? changing(owner, before, edited) : adding(owner, edited)]);
};
