import type { DocumentAccess } from '#/core/changes/readModifyWrite';
import { type ChangeProgress, editStep, runSteps } from '#/core/changes/runSteps';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { keyOfNetwork } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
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
export type Owner = NetworkTarget;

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

export const deleteGroups = async (target: Owner, names: string[]): Promise<void> => {
  const { network, fromNimbo } = target;
  const isDone = async () => !(await readGroups(target)).some(({ groupName }) => names.includes(groupName));
  if (fromNimbo) return changeAtCloud(network, (groupId) => deleteStaLoadBalanceGroup(groupId, names), isDone);
  const groups = names.map((groupName) => ({ groupName }));
  await makeChange(() => atMainDevice(network, (_, sid) => dataOf(deleteKestroStaLoadBalance(sid, groups))), isDone);
};

const figures = ['mode', 'startThr', 'abs', 'accessDenial'] as const;
const sameFigures = (a: BalanceGroup, b: BalanceGroup) => figures.every((field) => `${a[field]}` === `${b[field]}`);
const membersOf = ({ deviceList }: BalanceGroup) => new Set(deviceList.map(({ devSN }) => devSN));

/** Applies the user's changes since `seenGroup` to the present group, which another user may have changed. */
const merge = (seenGroup: BalanceGroup, edited: BalanceGroup, currentGroup: BalanceGroup): BalanceGroup => {
  const [before, wants, has] = [seenGroup, edited, currentGroup].map(membersOf) as [
    Set<string>,
    Set<string>,
    Set<string>,
  ];
  const isUntouched = (sn: string) => before.has(sn) === wants.has(sn);
  const { mode, startThr, abs, accessDenial } = sameFigures(seenGroup, edited) ? currentGroup : edited;
  const kept = edited.deviceList.filter(({ devSN }) => has.has(devSN) || !isUntouched(devSN));
  const added = currentGroup.deviceList.filter(({ devSN }) => !wants.has(devSN) && isUntouched(devSN));
  return { ...currentGroup, mode, startThr, abs, accessDenial, deviceList: [...kept, ...added] };
};

const isSame = (a: BalanceGroup, b: BalanceGroup) =>
  a.groupName === b.groupName && sameFigures(a, b) && `${[...membersOf(a)].sort()}` === `${[...membersOf(b)].sort()}`;

const refuse = (key: string, params?: object): never => {
  throw new Error(I18n.t(`StaLoadBalance.${key}`, params));
};

/** Throws if the controller would refuse the group. */
const check = ({ deviceList }: BalanceGroup, otherGroups: BalanceGroup[]) => {
  const { length } = deviceList;
  if (length < membersRange.least || length > membersRange.most) refuse('apNumberRnage');
  for (const otherGroup of otherGroups) {
    const members = membersOf(otherGroup);
    const taken = deviceList.find(({ devSN }) => members.has(devSN));
    if (taken) refuse('deviceExist', { name: taken.devSN, groupName: otherGroup.groupName });
  }
};

const addGroup = async (target: Owner, group: BalanceGroup) => {
  const groups = await readGroups(target);
  if (groups.some((otherGroup) => isSame(otherGroup, group))) return;
  if (groups.some(({ groupName }) => groupName === group.groupName)) refuse('groupNameExist');
  if (groups.length >= MAX_GROUPS) refuse('maxLoadBalanceGroup');
  check(group, groups);
  await write(target, group, false);
};

/** Also reads the other groups: no access point can be in two. */
const groupNamed = (target: Owner, name: string): DocumentAccess<BalanceGroup> => {
  let otherGroups: BalanceGroup[] = [];
  return {
    read: async () => {
      const groups = await readGroups(target);
      otherGroups = groups.filter(({ groupName }) => groupName !== name);
      return groups.find(({ groupName }) => groupName === name) ?? refuse('groupGone');
    },
    write: async (nextGroup) => {
      check(nextGroup, otherGroups);
      await write(target, nextGroup, true);
    },
    isSame,
  };
};

const changing = (target: Owner, seenGroup: BalanceGroup, edited: BalanceGroup) =>
  editStep(
    groupNamed(target, seenGroup.groupName),
    (currentGroup) => merge(seenGroup, edited, currentGroup),
    (currentGroup) => merge(edited, seenGroup, currentGroup),
  );

const adding = (target: Owner, group: BalanceGroup) => ({
  run: () => addGroup(target, group),
  isDone: async () => (await readGroups(target)).some((otherGroup) => isSame(otherGroup, group)),
  undo: { run: () => deleteGroups(target, [group.groupName]) },
});

/** Adds a group, or changes the one that was read as `before`. Throws with a text for the user. */
export const saveGroup = async (
  target: Owner,
  edited: BalanceGroup,
  before?: BalanceGroup,
  progress: ChangeProgress = {},
): Promise<void> => {
  if (target.fromNimbo) await demandWriting(target.network);
  await runSteps(progress, edited, async () => [before ? changing(target, before, edited) : adding(target, edited)]);
};
