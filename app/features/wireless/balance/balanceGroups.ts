/*
 * Reads, adds, changes and deletes the groups of access points, through the cloud or on site as
 * `fromNimbo` says. `saveGroup` wraps its work in a single step for `runSteps`: `addStep` for a
 * new group, `changeStep` for an existing one. Both read the stored groups before they write, so
 * that repeated saves and changes by other users are noticed, and both can be undone if the user
 * then saves something else with the same progress. Groups are identified by name and members by
 * serial number.
 */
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

export const MAX_GROUPS = 32;

/** Controllers may leave out an empty list, of groups as well as of their members. */
const groupsIn = ({ groupInfo }: { groupInfo?: BalanceGroup[] }): BalanceGroup[] =>
  (groupInfo ?? []).map((group): BalanceGroup => ({ ...group, deviceList: group.deviceList ?? [] }));

export const readGroups = async ({ network, fromNimbo }: NetworkTarget): Promise<BalanceGroup[]> => {
  if (fromNimbo) return groupsIn(await atCloud(network, getStaLoadBalanceList));
  const data = await atMainDevice(network, (_, sid) => dataOf(getKestroStaLoadBalance(sid)));
  // From a busy device. It doesn't mean "no groups".
  if (data === undefined || data === null) throw new DeviceError(I18n.t('utils.deviceBusy'), 0, 'busy');
  return groupsIn(data);
};

/** `exists`: the group is changed, not added. */
const writeGroup = ({ network, fromNimbo }: NetworkTarget, group: BalanceGroup, exists: boolean): Promise<unknown> =>
  fromNimbo
    ? atCloud(network, (groupId) => addOrUpdateStaLoadBalanceGroup(groupId, group))
    : atMainDevice(network, (_, sid) => dataOf(addOrUpKestroStaLoadBalance(sid, group, exists)));

export const deleteGroups = async (target: NetworkTarget, names: string[]): Promise<void> => {
  const { network, fromNimbo } = target;
  // Done means that none of the names is left, so a delete whose answer was lost can be confirmed
  // by reading, and a group that was already gone counts as deleted.
  const isDone = async () => !(await readGroups(target)).some(({ groupName }) => names.includes(groupName));
  if (fromNimbo) return changeAtCloud(network, (groupId) => deleteStaLoadBalanceGroup(groupId, names), isDone);
  const groups = names.map((groupName) => ({ groupName }));
  await makeChange(() => atMainDevice(network, (_, sid) => dataOf(deleteKestroStaLoadBalance(sid, groups))), isDone);
};

const figureNames = ['mode', 'startThr', 'abs', 'accessDenial'] as const;
/**
 * Compares as text, because a figure may be a number in one group and typed text in the other: 10
 * equals "10", but "007" differs from "7".
 */
const hasSameFigures = (a: BalanceGroup, b: BalanceGroup) => figureNames.every((name) => `${a[name]}` === `${b[name]}`);

const membersOf = ({ deviceList }: BalanceGroup) => deviceList.map(({ devSN }) => devSN);

/** Applies the user's changes since `seenGroup` to the present group, which another user may have changed. */
const merge = (seenGroup: BalanceGroup, editedGroup: BalanceGroup, currentGroup: BalanceGroup): BalanceGroup => {
  // The four figures are taken together: if the user changed just one, all come from the edited
  // group. Mixing them could pair the mode of one user with thresholds that another chose for a
  // different mode.
  const { mode, startThr, abs, accessDenial } = hasSameFigures(seenGroup, editedGroup) ? currentGroup : editedGroup;

  const seenMembers = membersOf(seenGroup);
  const editedMembers = membersOf(editedGroup);
  const currentMembers = membersOf(currentGroup);
  const isAddedOrRemoved = (sn: string) => seenMembers.includes(sn) !== editedMembers.includes(sn);
  // Example: seen A and B, edited to A and C, while the present group has A, B and D. A stays
  // because it is still present and C because the user added it; B was removed by the user and D
  // comes from `addedByOthers`, which gives A, C, D. Had another user removed A, it would stay
  // out.
  const members = editedGroup.deviceList.filter(
    ({ devSN }) => currentMembers.includes(devSN) || isAddedOrRemoved(devSN),
  );
  const addedByOthers = currentGroup.deviceList.filter(
    ({ devSN }) => !editedMembers.includes(devSN) && !isAddedOrRemoved(devSN),
  );
  return { ...currentGroup, mode, startThr, abs, accessDenial, deviceList: [...members, ...addedByOthers] };
};

/**
 * The order of members doesn't matter. `membersOf` returns a new array, so sorting it leaves the
 * group as it is.
 */
const isSame = (a: BalanceGroup, b: BalanceGroup) =>
  a.groupName === b.groupName && hasSameFigures(a, b) && `${membersOf(a).sort()}` === `${membersOf(b).sort()}`;

/**
 * The return type `never` lets a call stand after `??` where a group is expected.
 */
const refuse = (key: string, params?: object): never => {
  throw new Error(I18n.t(`StaLoadBalance.${key}`, params));
};

/** Throws if the controller would refuse the group. */
const demandValid = ({ deviceList }: BalanceGroup, otherGroups: BalanceGroup[]) => {
  const { length } = deviceList;
  if (length < membersRange.least || length > membersRange.most) refuse('apNumberRnage');
  for (const otherGroup of otherGroups) {
    const otherMembers = membersOf(otherGroup);
    const sharedMember = deviceList.find(({ devSN }) => otherMembers.includes(devSN));
    if (sharedMember) refuse('deviceExist', { name: sharedMember.devSN, groupName: otherGroup.groupName });
  }
};

const addGroup = async (target: NetworkTarget, group: BalanceGroup) => {
  const groups = await readGroups(target);
  // Must come before the check of the name: a repeated save finds its own group and ends quietly
  // instead of being told that the name is taken.
  if (groups.some((otherGroup) => isSame(otherGroup, group))) return;
  if (groups.some(({ groupName }) => groupName === group.groupName)) refuse('groupNameExist');
  // With 31 groups one more may be added; with 32 it is refused.
  if (groups.length >= MAX_GROUPS) refuse('maxLoadBalanceGroup');
  demandValid(group, groups);
  await writeGroup(target, group, false);
};

/** Reads and writes one group. Also reads the others: no access point can be in two. */
const accessToGroup = (target: NetworkTarget, name: string): DocumentAccess<BalanceGroup> => {
  // Filled by `read` and used by `write`, so a write must follow a read of the same access object.
  // Without one, the list is empty and a member shared with another group would go unnoticed.
  let otherGroups: BalanceGroup[] = [];
  return {
    read: async () => {
      const groups = await readGroups(target);
      otherGroups = groups.filter(({ groupName }) => groupName !== name);
      // If the group was deleted meanwhile, the save fails here instead of creating it again.
      return groups.find(({ groupName }) => groupName === name) ?? refuse('groupGone');
    },
    write: async (nextGroup) => {
      demandValid(nextGroup, otherGroups);
      await writeGroup(target, nextGroup, true);
    },
    isSame,
  };
};

/**
 * The second merge has the two groups swapped and serves as the undo: it takes back only what the
 * user changed. If the edit added C and another user then added D, undoing removes C and keeps D.
 */
const changeStep = (target: NetworkTarget, seenGroup: BalanceGroup, editedGroup: BalanceGroup) =>
  editStep(
    accessToGroup(target, seenGroup.groupName),
    (currentGroup) => merge(seenGroup, editedGroup, currentGroup),
    (currentGroup) => merge(editedGroup, seenGroup, currentGroup),
  );

/**
 * `isDone` looks for the whole group and not just its name, so a different group with that name
 * isn't taken for this one.
 */
const addStep = (target: NetworkTarget, group: BalanceGroup) => ({
  run: () => addGroup(target, group),
  isDone: async () => (await readGroups(target)).some((otherGroup) => isSame(otherGroup, group)),
  undo: { run: () => deleteGroups(target, [group.groupName]) },
});

/** Adds a group, or changes the one that was read as `before`. Throws with a text for the user. */
export const saveGroup = async (
  target: NetworkTarget,
  editedGroup: BalanceGroup,
  before?: BalanceGroup,
  progress: ChangeProgress = {},
): Promise<void> => {
  // Comes before any step, so a refusal leaves the groups untouched. On site it isn't asked.
  if (target.fromNimbo) await demandWriting(target.network);
  // `editedGroup` is handed over beside the steps so that a later call with the same `progress`
  // can be told apart as a repetition or as a save of something else.
  await runSteps(progress, editedGroup, async () => [
    before ? changeStep(target, before, editedGroup) : addStep(target, editedGroup),
  ]);
};
