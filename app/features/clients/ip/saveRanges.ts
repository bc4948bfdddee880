import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import {
  addSmartSceneIpSegs,
  deleteSmartSceneIpSeg,
  getSmartSceneIpSegs,
  type IpSegment,
} from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { endLimitWithLast } from './bindings';
import { faultsOf, type IpPool, type IpRangeItem, itemsOf, segmentOf } from './ipRanges';

export const readRanges = async (network: NetworkRecord, { vlanId, gwIpAddr }: IpPool) => {
  const reply = await callInTenant(network, () => getSmartSceneIpSegs(network, vlanId, gwIpAddr));
  return reply.success ? { ...reply, data: demandList(reply.data) } : reply;
};

/** Whether the range is the saved item. */
const isSavedForm = (item: IpRangeItem, range: IpSegment) =>
  item.type === range.type &&
  item.startIp === range.startIp &&
  item.endIp === range.endIp &&
  item.ipRangeName.trim() === range.remark;

/** Applies the user's edits since `before` to the present ranges. `sentRanges`: all that was sent, even without an answer. */
const withEdits = (
  currentRanges: IpSegment[],
  pool: IpPool,
  items: IpRangeItem[],
  before: IpSegment[],
  sentRanges: IpRangeItem[],
): IpSegment[] => {
  const known = new Set(before.map(({ id }) => id));
  const added = currentRanges.filter(({ id }) => !known.has(id));
  const there = new Set(currentRanges.map(({ id }) => id));
  const editedRanges = items.flatMap((item) => {
    if (item.id !== undefined && there.has(item.id)) return item;
    // Another user has deleted it.
    if (item.id !== undefined && !item.isEdited) return [];
    const forms = [item, ...sentRanges.filter(({ key }) => key === item.key)];
    return { ...item, id: added.find((range) => forms.some((form) => isSavedForm(form, range)))?.id };
  });
  const removed = sentRanges.filter(({ key }) => !items.some((item) => item.key === key));
  const otherRanges = added.filter(
    (range) => !editedRanges.some(({ id }) => id === range.id) && !removed.some((form) => isSavedForm(form, range)),
  );
  const allRanges = [
    ...editedRanges,
    ...(otherRanges.length ? itemsOf(otherRanges, pool).map((item) => ({ ...item, key: -item.key })) : []),
  ];
  const fault = editedRanges.flatMap((item) => Object.values(faultsOf(item, allRanges, pool, true)).filter(Boolean))[0];
  if (fault) throw new Error(fault);
  return [...editedRanges.map((item) => segmentOf(item, pool)), ...otherRanges];
};

const isSame = (some: IpSegment[], otherRanges: IpSegment[]) => {
  const keyOf = ({ id, type, startIp, endIp, remark }: IpSegment) => [id, type, startIp, endIp, remark].join();
  const keys = new Set(otherRanges.map(keyOf));
  return some.length === otherRanges.length && some.every((range) => keys.has(keyOf(range)));
};

/**
 * Saves the ranges of a pool, which the cloud only takes together. Ranges that other users have added since `before` stay, and
 * those that they have deleted only come back if they were edited here. `sentRanges`: what the form has sent, so that it recognises
 * its own ranges after a lost answer.
 */
export const saveRanges = async (
  network: NetworkRecord,
  pool: IpPool,
  items: IpRangeItem[],
  before: IpSegment[],
  sentRanges: IpRangeItem[] = [],
) => {
  const { key } = sceneProgramKeyList.ipManager;
  const ranges: DocumentAccess<IpSegment[]> = {
    read: async () => (await ensureSuccess(readRanges(network, pool))).data ?? [],
    write: (nextRanges) => atCloud(network, () => addSmartSceneIpSegs(pool.sn ?? '', nextRanges, key)),
    isSame,
  };
  const edit = (currentRanges: IpSegment[]) => withEdits(currentRanges, pool, items, before, sentRanges);
  try {
    await demandWriting(network);
    sentRanges.push(...items);
    await makeChange(
      () => readModifyWrite(ranges, edit),
      () => isChanged(ranges, edit),
    );
  } catch (error) {
    throw error instanceof Refused ? new Error(I18n.t('IpManager.saveErr', { msg: error.message })) : error;
  }
};

/** Deletes a saved range, if it still exists. Returns whether this lets all clients in again. */
export const deleteRange = async (network: NetworkRecord, pool: IpPool, id: number | string) => {
  const isGone = async () => {
    const { data = [] } = await ensureSuccess(readRanges(network, pool));
    return !data.some((range) => range.id === id);
  };
  await changeAtCloud(network, () => deleteSmartSceneIpSeg(id), isGone).catch((error) => {
    throw error instanceof Refused ? new Error(I18n.t('IpManager.deleteIpSegFail', { msg: error.message })) : error;
  });
  return endLimitWithLast(network);
};
