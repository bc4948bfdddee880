import { atMainDevice } from '#/components/network/mainDeviceSession';
import { I18n } from '#/core/text/I18n';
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

export const readGroups = async ({ network, fromNimbo }: Owner): Promise<BalanceGroup[]> => {
  if (fromNimbo) return (await need(inGroup(network, getStaLoadBalanceList))).groupInfo ?? [];
  const data = await atMainDevice(network, (_, sid) => dataOf(getKestroStaLoadBalance(sid)));
  // So a busy device answers: that is no empty list.
  if (data === undefined || data === null) throw new DeviceError(I18n.t('utils.deviceBusy'), 0, 'busy');
  return data.groupInfo ?? [];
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

/** What was edited, in a group that a colleague may have changed since it was read. */
const merge = (before: BalanceGroup, edited: BalanceGroup, now: BalanceGroup): BalanceGroup => {
  const [had, wants, has] = [before, edited, now].map(membersOf) as [Set<string>, Set<string>, Set<string>];
  const { mode, startThr, abs, accessDenial } = sameFigures(before, edited) ? now : edited;
  const kept = edited.deviceList.filter(({ devSN }) => !had.has(devSN) || has.has(devSN));
  const added = now.deviceList.filter(({ devSN }) => !had.has(devSN) && !wants.has(devSN));
  return { ...now, mode, startThr, abs, accessDenial, deviceList: [...kept, ...added] };
};

const isSame = (a: BalanceGroup, b: BalanceGroup) =>
  sameFigures(a, b) && `${[...membersOf(a)].sort()}` === `${[...membersOf(b)].sort()}`;

const refuse = (key: string, params?: object): never => {
  throw new Error(I18n.t(`StaLoadBalance.${key}`, params));
};

/** Adds a group, or with `before` changes the one that was read so. Fails with the text to show. */
export const saveGroup = async (owner: Owner, edited: BalanceGroup, before?: BalanceGroup): Promise<void> => {
  const groups = await readGroups(owner);
  const now = groups.find(({ groupName }) => groupName === edited.groupName);
  if (!before && now) {
    // The first attempt got through, and its answer was lost.
    if (isSame(edited, now)) return;
    refuse('groupNameExist');
  }
  if (!before && groups.length >= MOST_GROUPS) refuse('maxLoadBalanceGroup');
  if (before && !now) refuse('groupGone');
  const group = before && now ? merge(before, edited, now) : edited;
  const { length } = group.deviceList;
  if (length < membersRange.least || length > membersRange.most) refuse('apNumberRnage');
  const members = membersOf(group);
  for (const other of groups) {
    const taken = other !== now && other.deviceList.find(({ devSN }) => members.has(devSN));
    if (taken) refuse('deviceExist', { name: taken.devSN, groupName: other.groupName });
  }
  await write(owner, group, !!before);
};
