import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { isLastReadWay } from '#/model/devices/lastReadWay';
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
const CHANGEABLE = ['networkName', 'timezone', 'businessType', 'sceneType', 'syncNimboStatus'] as const;

/** The phone's networks as they were when the cloud was asked for a list. */
type Snapshot = Map<string, NetworkRecord>;

export const takeSnapshot = (): Snapshot =>
  new Map(networkStore.queryNetwork().map((record) => [record.lnid, { ...record }]));

/** The fields that follow from a network's devices. Its page always updates all of them. */
const deviceFieldNames = () => Object.keys({ ...devicesOf([]), mixSceneData: undefined });

/**
 * Updates the record with what the cloud told. Keeps what has changed on the phone since the cloud was asked: fields that
 * the user has changed, and those of the devices if they have been read on site.
 */
export const updateRecord = (
  record: NetworkRecord,
  before: NetworkRecord | undefined,
  reportedFields: Partial<NetworkRecord>,
): void => {
  const changedFields = CHANGEABLE.filter((field) => record[field] !== before?.[field]);
  // Each time the devices are read, the record gets a new list of skills.
  const areDevicesReadOnSite = record.skills !== before?.skills && isLastReadWay(record, false);
  const fieldsToKeep = areDevicesReadOnSite ? [...changedFields, ...deviceFieldNames()] : changedFields;
  const newerFields = fieldsToKeep.map((field) => [field, record[field as keyof NetworkRecord]]);
  Object.assign(record, reportedFields, Object.fromEntries(newerFields));
};

const recordsOf = (lnids: Set<string>): Map<string, NetworkRecord> =>
  new Map(networkStore.queryNetwork({ filter: ({ lnid }) => lnids.has(lnid) }).map((record) => [record.lnid, record]));

/** Returns the fields that only one of the cloud's lists has, or has in its own form. */
type FieldsOf<G> = (group: G) => Partial<NetworkRecord>;

/** A home uses its router's time zone, which the cloud doesn't know. */
const zoneOf = ({ timezone }: CloudGroup, record: NetworkRecord) =>
  Constant.isHomeApp() && record.timezoneConfigId ? record.timezone : (timezone ?? record.timezone);

/**
 * Stores in a network's record what the cloud's list says about it (`group`, `cloudFields`). If the network is new on
 * the phone, the record has only an `lnid` before. `snapshot`: the records when the list was requested; what has
 * changed on the phone since stays.
 */
const updateFromGroup = (
  run: SyncRun,
  group: CloudGroup,
  cloudFields: Partial<NetworkRecord>,
  record: NetworkRecord,
  snapshot: Snapshot,
) => {
  const ownTenantId = store.getState().app.defaultTenantId ?? -1;
  const now = Date.now();
  const hasNameOfCloud = isRenamedByNimbo2('SYNCOK', record.cloudResetName, cloudFields.networkName);
  updateRecord(record, snapshot.get(record.lnid), {
    ...cloudFields,
    lgid: group.lgid || '0',
    nimboGroupId: group.groupId,
    nimboUserId: run.account,
    timezone: zoneOf(group, record),
    businessType: group.businessType ?? record.businessType,
    createTime: group.createTime ?? record.createTime,
    isShared: ownTenantId !== -1 && ownTenantId !== cloudFields.tenantId,
    syncNimboStatus: 'SYNCOK',
    // The message that the cloud has renamed the network stays as long as it has that name.
    syncErrorMsg: (hasNameOfCloud && record.syncErrorMsg) || '',
    syncNimboTime: now,
    lastAccessTime: now,
    sceneType: cloudFields.sceneType ?? record.sceneType ?? 'COMMON',
  });
  if (record.totalCount) delete record.awaitsFirst;
  record.syncMsg = getSyncMsg(record);
  networkStore.upsertNetworkInMem(record, true);
};

/**
 * Updates the phone's records with a page of the cloud's list of networks, and adds those that are missing. Skips
 * networks that were added or removed on the phone since the list was requested (`snapshot`), and those whose
 * removal the cloud doesn't know yet.
 */
export const takeGroups = async <G extends CloudGroup>(
  run: SyncRun,
  groups: G[],
  fieldsOf: FieldsOf<G>,
  snapshot: Snapshot,
): Promise<void> => {
  const lnids = new Set(groups.map(lnidOf));
  const isOwn = isOwnedBy(run.account);
  // Another user's record is usually hidden. If it was in a part of the storage that couldn't be read for a while, it
  // is here until the next run hides it.
  const mustStay = (record: NetworkRecord) => !isOwn(record) || record.syncNimboStatus === 'DELETE';
  let resumedAt = Date.now();
  let records = recordsOf(lnids);
  let hasNewNetworks = false;
  for (const group of groups) {
    // Long lists let the screen react in between.
    if (Date.now() - resumedAt > MAX_BLOCKING_MS) {
      await commonDelay(0);
      if (run.over) return;
      resumedAt = Date.now();
      records = recordsOf(lnids);
    }
    const lnid = lnidOf(group);
    const record = records.get(lnid);
    const isAddedOrRemoved = !!record !== snapshot.has(lnid);
    if (isAddedOrRemoved || (record && mustStay(record))) continue;
    if (!record) hasNewNetworks = true;
    updateFromGroup(run, group, fieldsOf(group), record ?? { lnid }, snapshot);
  }
  // What has changed in known networks is stored once the whole list has been read.
  if (hasNewNetworks) void networkStore.flushDb();
  else networkStore.announce();
};
