import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { wasAsked } from '#/model/devices/lastWay';
import { getSyncMsg } from '#/model/store/getSyncMsg';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRenamedByNimbo2 } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { devicesOf } from './devicesOf';
import type { SyncRun } from './syncRun';

const MAX_BLOCKING_MS = 16;

/** The fields that all of the cloud's lists have. */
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

/** Fields of the cloud's lists that the phone can change, too. */
const CHANGEABLE = ['networkName', 'timezone', 'businessType', 'sceneType', 'syncNimboStatus', 'skills'] as const;
type Changeable = Partial<Pick<NetworkRecord, (typeof CHANGEABLE)[number]>>;

/** The phone's networks as they were when the cloud was asked for a list. */
type Known = Map<string, Changeable>;

export const knownNow = (): Known =>
  new Map(
    networkStore
      .queryNetwork()
      .map((record) => [record.lnid, Object.fromEntries(CHANGEABLE.map((field) => [field, record[field]]))]),
  );

/** The fields that follow from a network's devices. Its page always updates all of them. */
const ofDevices = () => Object.keys({ ...devicesOf([]), mixSceneData: undefined });

/**
 * Updates the record with what the cloud told. Keeps fields that have changed here since the cloud was asked, and those
 * that were read from the devices on site.
 */
export const update = (
  record: NetworkRecord,
  before: Changeable | undefined,
  reportedFields: Partial<NetworkRecord>,
): void => {
  const changed = CHANGEABLE.filter((field) => record[field] !== before?.[field]);
  const isReadOnSite = changed.includes('skills') && wasAsked(record, false);
  const newer = isReadOnSite ? [...changed, ...ofDevices()] : changed.filter((field) => field !== 'skills');
  Object.assign(
    record,
    reportedFields,
    Object.fromEntries(newer.map((field) => [field, record[field as keyof NetworkRecord]])),
  );
};

const recordsOf = (lnids: Set<string>): Map<string, NetworkRecord> =>
  new Map(networkStore.queryNetwork({ filter: ({ lnid }) => lnids.has(lnid) }).map((record) => [record.lnid, record]));

/** Returns the fields that only one of the cloud's lists has, or has in its own form. */
type FieldsOf<G> = (group: G) => Partial<NetworkRecord>;

/** A home uses its router's time zone, which the cloud doesn't know. */
const zoneOf = ({ timezone }: CloudGroup, record: NetworkRecord) =>
  Constant.isHomeApp() && record.timezoneConfigId ? record.timezone : (timezone ?? record.timezone);

/** Brings the record of one network in line with the cloud's. */
const updateFromGroup = (
  run: SyncRun,
  group: CloudGroup,
  cloudFields: Partial<NetworkRecord>,
  record: NetworkRecord,
  known: Known,
) => {
  const home = store.getState().app.defaultTenantId ?? -1;
  const now = Date.now();
  const isRenamed = isRenamedByNimbo2('SYNCOK', record.cloudResetName, cloudFields.networkName);
  update(record, known.get(record.lnid), {
    ...cloudFields,
    lgid: group.lgid || '0',
    nimboGroupId: group.groupId,
    nimboUserId: run.account,
    timezone: zoneOf(group, record),
    businessType: group.businessType ?? record.businessType,
    createTime: group.createTime ?? record.createTime,
    isShared: home !== -1 && home !== cloudFields.tenantId,
    syncNimboStatus: 'SYNCOK',
    syncErrorMsg: (isRenamed && record.syncErrorMsg) || '',
    syncNimboTime: now,
    lastAccessTime: now,
    sceneType: cloudFields.sceneType ?? record.sceneType ?? 'COMMON',
  });
  delete record.isSent;
  if (record.totalCount) delete record.awaitsFirst;
  record.syncMsg = getSyncMsg(record);
  networkStore.upsertNetworkInMem(record, true);
};

/**
 * Takes over a page of networks. Skips those that were added or removed here since the list was asked for. One that the
 * user has removed stays removed, unless the cloud `refused` to delete it.
 */
export const takeGroups = async <G extends CloudGroup>(
  run: SyncRun,
  groups: G[],
  fieldsOf: FieldsOf<G>,
  known: Known,
  refused: NetworkRecord[] = [],
): Promise<void> => {
  const lnids = new Set(groups.map(lnidOf));
  const isOwn = isOwnedBy(run.account);
  const isRemoved = (record: NetworkRecord) => record.syncNimboStatus === 'DELETE' && !refused.includes(record);
  // Another user's network appears when a part of the storage can be read again. The next run hides it.
  const isKept = (record: NetworkRecord) => !isOwn(record) || isRemoved(record);
  let began = Date.now();
  let records = recordsOf(lnids);
  for (const group of groups) {
    if (Date.now() - began > MAX_BLOCKING_MS) {
      await commonDelay(0);
      if (run.over) return;
      began = Date.now();
      records = recordsOf(lnids);
    }
    const lnid = lnidOf(group);
    const existing = records.get(lnid);
    if (!!existing !== known.has(lnid) || (existing && isKept(existing))) continue;
    updateFromGroup(run, group, fieldsOf(group), existing ?? { lnid }, known);
  }
  void networkStore.flushDb();
};
