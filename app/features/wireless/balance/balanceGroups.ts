import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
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

// The groups are the access controller's; it is asked through the cloud or on site.

/** With `fromNimbo` through the cloud. */
export type Owner = { network: NetworkRecord; fromNimbo: boolean };

export const MOST_GROUPS = 32;

const need = async <R>(answer: Promise<CloudResult<R>>) => {
  const reply = await answer;
  if (!reply.success) throw new Error(reply.msg);
  return reply;
};

/** A group that comes without its members has none. */
const groupsIn = ({ groupInfo }: { groupInfo?: BalanceGroup[] }): BalanceGroup[] =>
  (groupInfo ?? []).map((group) => ({ ...group, deviceList: group.deviceList ?? [] }));

export const readGroups = async ({ network, fromNimbo }: Owner): Promise<BalanceGroup[]> => {
  if (fromNimbo) return groupsIn(await need(inGroup(network, getStaLoadBalanceList)));
  const data = await atMainDevice(network, (_, sid) => dataOf(getKestroStaLoadBalance(sid)));
  // So a busy device answers: that is no empty list.
  if (data === undefined || data === null) throw new DeviceError(I18n.t('utils.deviceBusy'), 0, 'busy');
  return groupsIn(data);
};

const write = ({ network, fromNimbo }: Owner, group: BalanceGroup, isThere: boolean): Promise<unknown> =>
  fromNimbo
    ? need(inGroup(network, (groupId) => addOrUpdateStaLoadBalanceGroup(groupId, group)))
    : atMainDevice(network, (_, sid) => dataOf(addOrUpKestroStaLoadBalance(sid, group, isThere)));

export const deleteGroups = ({ network, fromNimbo }: Owner, names: string[]): Promise<unknown> =>
  fromNimbo
    ? need(inGroup(network, (groupId) => deleteStaLoadBalanceGroup(groupId, names)))
    : atMainDevice(network, (_, sid) =>
        dataOf(
          deleteKestroStaLoadBalance(
            sid,
            names.map((groupName) => ({ groupName })),
          ),
        ),
      );

const figures = ['mode', 'startThr', 'abs', 'accessDenial'] as const;
const sameFigures = (a: BalanceGroup, b: BalanceGroup) => figures.every((field) => `${a[field]}` === `${b[field]}`);
const membersOf = ({ deviceList }: BalanceGroup) => new Set(deviceList.map(({ devSN }) => devSN));

/**
 * What was edited, in the group as it is by now: a colleague may have changed it. `seen`: how the editor has read and sent
 * it. Until an answer comes, nobody knows which of the user's changes are there: in another try they hold.
 */
const merge = (edited: BalanceGroup, seen: BalanceGroup[], now: BalanceGroup): BalanceGroup => {
  const [wants, has, ...others] = [edited, now, ...seen].map(membersOf) as [Set<string>, Set<string>, ...Set<string>[]];
  const isUntouched = (sn: string) => others.every((members) => members.has(sn) === wants.has(sn));
  const { mode, startThr, abs, accessDenial } = seen.every((one) => sameFigures(one, edited)) ? now : edited;
  const kept = edited.deviceList.filter(({ devSN }) => has.has(devSN) || !isUntouched(devSN));
  const added = now.deviceList.filter(({ devSN }) => !wants.has(devSN) && isUntouched(devSN));
  return { ...now, mode, startThr, abs, accessDenial, deviceList: [...kept, ...added] };
};

const isSame = (a: BalanceGroup, b: BalanceGroup) =>
  a.groupName === b.groupName && sameFigures(a, b) && `${[...membersOf(a)].sort()}` === `${[...membersOf(b)].sort()}`;

const refuse = (key: string, params?: object): never => {
  throw new Error(I18n.t(`StaLoadBalance.${key}`, params));
};

/**
 * Adds a group, or with `before` changes the one that was read so. Fails with the text to show. `tries`: what the editor has
 * sent so far, though no answer came; it is kept up to date.
 */
export const saveGroup = async (
  owner: Owner,
  edited: BalanceGroup,
  before?: BalanceGroup,
  tries: BalanceGroup[] = [],
): Promise<void> => {
  const groups = await readGroups(owner);
  const now = groups.find(({ groupName }) => groupName === edited.groupName);
  if (!before && now && isSame(edited, now)) return;
  /** The new group from an earlier try, perhaps under another name. */
  const made = before ? [] : groups.filter((group) => tries.some((one) => isSame(one, group)));
  const others = groups.filter((group) => group !== now && !made.includes(group));
  if (before && !now) refuse('groupGone');
  if (!before && now && !made.includes(now)) refuse('groupNameExist');
  if (!now && others.length >= MOST_GROUPS) refuse('maxLoadBalanceGroup');
  const group = now ? merge(edited, before ? [before, ...tries] : tries, now) : edited;
  const { length } = group.deviceList;
  if (length < membersRange.least || length > membersRange.most) refuse('apNumberRnage');
  const members = membersOf(group);
  for (const other of others) {
    const taken = other.deviceList.find(({ devSN }) => members.has(devSN));
    if (taken) refuse('deviceExist', { name: taken.devSN, groupName: other.groupName });
  }
  const renamed = made.filter((one) => one !== now).map(({ groupName }) => groupName);
  if (renamed.length) await deleteGroups(owner, renamed);
  tries.push(edited);
  await write(owner, group, !!now);
};
