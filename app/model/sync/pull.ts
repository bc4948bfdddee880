import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { getSkillsByProductTypeCountInfos } from '#/model/skills/skills';
import { getSyncMsg } from '#/model/store/getSyncMsg';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRenamedByNimbo2 } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import {
  addDevTypeDetailToProductTypeCountList,
  countProductTypeNum,
  type DevTypeDetail,
} from '#/model/topology/typeCounts';
import type { Reply } from '#/services/cloud/cloudCall';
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

export type Index = Map<string, NetworkRecord>;

export const indexNetworks = (): Index => new Map(networkStore.queryNetwork().map((record) => [record.lnid, record]));

/** Networks that were created before there were local ids are known by their group. */
export const lnidOf = ({ lnid, groupId }: CloudGroup): string => (typeof lnid === 'string' ? lnid : `old_${groupId}`);

const summarise = (details: DevTypeDetail[]) => {
  const productTypeCountList: NonNullable<NetworkRecord['productTypeCountList']> = [];
  addDevTypeDetailToProductTypeCountList(productTypeCountList, details);
  return {
    productTypeCountList,
    isBridgeProject:
      productTypeCountList.length > 0 && productTypeCountList.every(({ productType }) => productType === 'PYK'),
    ...countProductTypeNum(productTypeCountList),
    skills: getSkillsByProductTypeCountInfos(productTypeCountList),
  };
};

const MOST_SUMMARIES = 1000;
const summaries = new Map<string, ReturnType<typeof summarise>>();

/** Many small networks are made of the same devices: these are counted once. What a record may change is its own. */
const devicesIn = (details: DevTypeDetail[] = []) => {
  const key = JSON.stringify(details);
  const summary = summaries.get(key) ?? summarise(details);
  if (summaries.size >= MOST_SUMMARIES) summaries.clear();
  summaries.set(key, summary);
  const { productTypeCountList, skills, ...counts } = summary;
  return {
    ...counts,
    productTypeCountList: productTypeCountList.map((entry) => ({ ...entry })),
    skills: [...skills],
  };
};

type Own = Partial<NetworkRecord> & Required<Pick<NetworkRecord, 'tenantId'>> & { networkName: string };

/** Brings the record of one network in line with the cloud's, or makes it. */
const take = (
  group: CloudGroup,
  details: DevTypeDetail[] | undefined,
  own: Own,
  existing: NetworkRecord | undefined,
  run: SyncRun,
) => {
  const home = store.getState().app.defaultTenantId ?? -1;
  const renamed = isRenamedByNimbo2('SYNCOK', existing?.cloudResetName, own.networkName);
  const now = Date.now();
  const record = {
    lnid: lnidOf(group),
    lgid: group.lgid || '0',
    nimboGroupId: group.groupId,
    nimboUserId: run.account,
    timezone: group.timezone ?? existing?.timezone,
    businessType: group.businessType ?? existing?.businessType,
    createTime: group.createTime ?? existing?.createTime,
    isShared: home !== -1 && home !== own.tenantId,
    syncNimboStatus: 'SYNCOK' as const,
    syncErrorMsg: existing && renamed ? existing.syncErrorMsg : '',
    syncNimboTime: now,
    lastAccessTime: now,
    sceneType: existing?.sceneType ?? 'COMMON',
    ...devicesIn(details),
    ...own,
  };
  const live = existing ?? record;
  networkStore.upsertNetworkInMem(record, true);
  live.syncMsg = getSyncMsg(live);
};

export type Group<G> = { group: G; details: DevTypeDetail[] | undefined; own: Own };

/**
 * Takes over a page of networks. A network that the user removes stays removed, unless the cloud has refused to let
 * go of it; so does one that was there when the page was asked for and is gone by now.
 */
export const takeGroups = async <G extends CloudGroup>(
  groups: G[],
  read: (group: G, existing: NetworkRecord | undefined) => Omit<Group<G>, 'group'>,
  before: Index,
  refused: Set<string>,
  run: SyncRun,
): Promise<void> => {
  let began = Date.now();
  let records = indexNetworks();
  for (const group of groups) {
    if (Date.now() - began > TURN) {
      await commonDelay(0);
      if (run.over) return;
      began = Date.now();
      records = indexNetworks();
    }
    const lnid = lnidOf(group);
    const existing = records.get(lnid);
    const isRemoved = existing ? existing.syncNimboStatus === 'DELETE' : before.has(lnid);
    if (isRemoved && !refused.delete(lnid)) continue;
    const { details, own } = read(group, existing);
    take(group, details, own, existing, run);
  }
};

/** When each of these networks was last heard of. */
export type Unlisted = Map<string, number | undefined>;

export const asUnlisted = (records: Iterable<NetworkRecord>): Unlisted =>
  new Map([...records].map(({ lnid, syncNimboTime }) => [lnid, syncNimboTime]));

/** Removes those networks of which nothing has been heard since. */
export const dropUnlisted = async (unlisted: Unlisted): Promise<void> => {
  const gone = networkStore.queryNetwork({
    filter: ({ lnid, syncNimboStatus, syncNimboTime }) =>
      syncNimboStatus === 'SYNCOK' && unlisted.has(lnid) && unlisted.get(lnid) === syncNimboTime,
  });
  if (gone.length) await networkStore.batchDeleteNetworks(gone);
};

/**
 * Reads page after page until an empty one. True when the list was read to its end, false when a page was refused or
 * the run has to stop. Fails when no answer comes.
 */
export const readPages = async <R, T>(
  run: SyncRun,
  read: (page: number) => Promise<Reply<R>>,
  listOf: (reply: Reply<R>) => T[] | undefined,
  takePage: (list: T[]) => Promise<void> | void,
): Promise<boolean> => {
  for (let page = 1; ; page++) {
    const reply = await read(page);
    if (run.over) return false;
    const given = listOf(reply);
    const list = Array.isArray(given) ? given : [];
    if (list.length) await takePage(list);
    if (run.over || reply.code !== 0) return false;
    if (!list.length) return true;
    if (run.stop) return false;
  }
};
