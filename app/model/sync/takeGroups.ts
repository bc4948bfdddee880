import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { getSyncMsg } from '#/model/store/getSyncMsg';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRenamedByNimbo2 } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import type { SyncRun } from './syncRun';

/** How long the records of a page are gone through before the screens get their turn, in milliseconds. */
const TURN = 16;

/** What the cloud's lists tell of every network. */
export type CloudGroup = {
  groupId: number;
  lnid?: string;
  lgid?: string;
  timezone?: string;
  businessType?: string;
  createTime?: number;
};

/** Networks that were created before there were local ids are known by their group. */
export const lnidOf = ({ lnid, groupId }: CloudGroup): string => lnid || `old_${groupId}`;

export const knownLnids = (): Set<string> => new Set(networkStore.queryNetwork().map(({ lnid }) => lnid));

const recordsOf = (lnids: Set<string>): Map<string, NetworkRecord> =>
  new Map(networkStore.queryNetwork({ filter: ({ lnid }) => lnids.has(lnid) }).map((record) => [record.lnid, record]));

/** Writes into the record what only one of the cloud's lists tells, or tells in its own way. */
type Fill<G> = (group: G, record: NetworkRecord) => void;

/** Brings the record of one network in line with the cloud's, or makes it. */
const take = <G extends CloudGroup>(run: SyncRun, group: G, fill: Fill<G>, existing: NetworkRecord | undefined) => {
  const home = store.getState().app.defaultTenantId ?? -1;
  const record: NetworkRecord = existing ?? { lnid: lnidOf(group) };
  fill(group, record);
  const isRenamed = isRenamedByNimbo2('SYNCOK', record.cloudResetName, record.networkName);
  const now = Date.now();
  Object.assign(record, {
    lgid: group.lgid || '0',
    nimboGroupId: group.groupId,
    nimboUserId: run.account,
    timezone: group.timezone ?? record.timezone,
    businessType: group.businessType ?? record.businessType,
    createTime: group.createTime ?? record.createTime,
    isShared: home !== -1 && home !== record.tenantId,
    syncNimboStatus: 'SYNCOK',
    syncErrorMsg: (isRenamed && record.syncErrorMsg) || '',
    syncNimboTime: now,
    lastAccessTime: now,
    sceneType: record.sceneType ?? 'COMMON',
  });
  record.syncMsg = getSyncMsg(record);
  networkStore.upsertNetworkInMem(record, true);
};

/**
 * Takes over a page of networks. A network that the user removes stays removed, unless the cloud has `refused` to let
 * go of it; so does one that was `known` when the list was asked for and is gone by now.
 */
export const takeGroups = async <G extends CloudGroup>(
  run: SyncRun,
  groups: G[],
  fill: Fill<G>,
  known: Set<string>,
  refused: NetworkRecord[] = [],
): Promise<void> => {
  const lnids = new Set(groups.map(lnidOf));
  const isOwn = isOwnedBy(run.account);
  let began = Date.now();
  let records = recordsOf(lnids);
  for (const group of groups) {
    if (Date.now() - began > TURN) {
      await commonDelay(0);
      if (run.over) return;
      began = Date.now();
      records = recordsOf(lnids);
    }
    const lnid = lnidOf(group);
    const existing = records.get(lnid);
    const isRemoved = existing
      ? existing.syncNimboStatus === 'DELETE' && isOwn(existing) && !refused.includes(existing)
      : known.has(lnid);
    if (!isRemoved) take(run, group, fill, existing);
  }
  void networkStore.flushDb();
};
