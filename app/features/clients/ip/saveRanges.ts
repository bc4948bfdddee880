import { ensureSuccess, HalfMade, Refused, sayHalfMade, Unanswered } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { noteList, noteWrite, readToReplace } from '#/model/cloud/omittedLists';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  addSmartSceneIpSegs,
  deleteSmartSceneIpSeg,
  getSmartSceneIpSegs,
  type IpSegment,
  rangesOfPool,
} from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { endLimitWithLast } from './bindings';
import { ipRangeKey } from './ipCells';
import { type IpPool, type IpRangeItem, itemsOf, rangeFaultsOf, segmentOf } from './ipRanges';

export const readRanges = (network: NetworkRecord, { vlanId, gwIpAddr }: IpPool) =>
  callInTenant(network, () => getSmartSceneIpSegs(network, vlanId, gwIpAddr));

/**
 * Makes a change, and then lets the pages of all ranges begin anew: what they have read before may be wrong. If nothing
 * was changed, they keep it.
 */
const dropReadAddresses = async <T>(network: NetworkRecord, change: () => Promise<T>): Promise<T> => {
  let mayBeMade = true;
  try {
    return await change();
  } catch (error) {
    mayBeMade = error instanceof Unanswered || error instanceof HalfMade;
    throw error;
  } finally {
    if (mayBeMade) void queryClient.resetQueries({ queryKey: ipRangeKey(network) });
  }
};

/** Tells whether a range in the cloud has the type, addresses and name of a range in the form. */
const hasValuesOf = (range: IpSegment, item: IpRangeItem) =>
  item.type === range.type &&
  item.startIp === range.startIp &&
  item.endIp === range.endIp &&
  item.ipRangeName.trim() === range.remark;

/** Throws the first error that the user's items have beside the ranges of other users. */
const demandValid = (items: IpRangeItem[], otherRanges: IpSegment[], pool: IpPool) => {
  // Negative keys, because the user's items have the positive ones.
  const otherItems = otherRanges.length ? itemsOf(otherRanges, pool).map((item) => ({ ...item, key: -item.key })) : [];
  const allItems = [...items, ...otherItems];
  for (const item of items) {
    const fault = Object.values(rangeFaultsOf(item, allItems, pool, true)).find(Boolean);
    if (fault) throw new Error(fault);
  }
};

/** Gives a range in the form the type, addresses and name that it has in the cloud now. */
const withCurrentValues = (item: IpRangeItem, { type, startIp, endIp, remark }: IpSegment): IpRangeItem => ({
  ...item,
  type,
  startIp,
  endIp,
  ipRangeName: remark,
});

/**
 * Returns the ranges of IP addresses to save: those in the cloud now (`currentRanges`), with the user's changes in the
 * form (`items`). What other users have changed since the form opened (`seenRanges`) stays, except in ranges that this
 * user has edited, too. `wasSent`: the form has sent ranges before, so new ones in the cloud count as its own. Throws if
 * ranges overlap or have other errors.
 */
const withEdits = (
  currentRanges: IpSegment[],
  pool: IpPool,
  items: IpRangeItem[],
  seenRanges: IpSegment[],
  wasSent: boolean,
): IpSegment[] => {
  // Other users have added these, or this form.
  const addedRanges = currentRanges.filter(({ id }) => !seenRanges.some((range) => range.id === id));

  const nextItems: IpRangeItem[] = [];
  for (const item of items) {
    const isNew = item.id === undefined;
    const currentRange = isNew ? undefined : currentRanges.find(({ id }) => id === item.id);
    if (currentRange) nextItems.push(item.isEdited ? item : withCurrentValues(item, currentRange));
    // A range that another user has deleted only comes back if this user has edited it.
    else if (isNew || item.isEdited) {
      nextItems.push({ ...item, id: addedRanges.find((range) => hasValuesOf(range, item))?.id });
    }
  }

  const rangesOfOthers = wasSent ? [] : addedRanges.filter((range) => !nextItems.some(({ id }) => id === range.id));
  demandValid(nextItems, rangesOfOthers, pool);
  return [...nextItems.map((item) => segmentOf(item, pool)), ...rangesOfOthers];
};

const isSame = (ranges: IpSegment[], otherRanges: IpSegment[]) => {
  const keyOf = ({ id, type, startIp, endIp, remark }: IpSegment) => [id, type, startIp, endIp, remark].join();
  const otherKeys = new Set(otherRanges.map(keyOf));
  return ranges.length === otherRanges.length && ranges.every((range) => otherKeys.has(keyOf(range)));
};

/**
 * Saves the ranges of an address pool, as the user has edited them in a form. The cloud only takes all ranges together.
 * What other users have changed since `seenRanges` were read stays, unless this user has edited the same range.
 * `earlierSave`: notes whether the form has sent ranges. Without an answer, the cloud may have them.
 */
export const saveRanges = async (
  network: NetworkRecord,
  pool: IpPool,
  items: IpRangeItem[],
  seenRanges: IpSegment[],
  earlierSave: { isSent?: boolean } = {},
) => {
  const { key } = sceneProgramKeyList.ipManager;
  const listName = `ranges ${network.nimboGroupId} ${pool.vlanId} ${pool.gwIpAddr}`;
  // If the form has stored ranges, an answer without the list is an error. Otherwise the list counts as empty.
  noteList(
    listName,
    items.filter(({ id }) => id !== undefined),
  );
  const ranges: DocumentAccess<IpSegment[]> = {
    read: async () => {
      const ask = () => atCloud(network, () => getSmartSceneIpSegs(network));
      const { data } = await readToReplace(listName, ask, (answer) => answer.data);
      return rangesOfPool(data ?? [], pool.vlanId, pool.gwIpAddr);
    },
    write: (nextRanges) => {
      earlierSave.isSent = true;
      noteWrite(listName, nextRanges);
      return atCloud(network, () => addSmartSceneIpSegs(pool.sn ?? '', nextRanges, key));
    },
    isSame,
  };
  const wasSent = !!earlierSave.isSent;
  const edit = (currentRanges: IpSegment[]) => withEdits(currentRanges, pool, items, seenRanges, wasSent);
  const save = async () => {
    await demandWriting(network);
    await makeChange(
      () => readModifyWrite(ranges, edit),
      () => isChanged(ranges, edit),
    );
  };
  await dropReadAddresses(network, save).catch((error) => {
    throw error instanceof Refused ? new Error(I18n.t('IpManager.saveErr', { msg: error.message })) : error;
  });
};

/**
 * Deletes a saved range, if it still exists. Returns whether this lets all clients in again. Throws `HalfMade` if the
 * range is gone, but clients without a bound address may still be refused.
 */
export const deleteRange = async (network: NetworkRecord, pool: IpPool, id: number | string) => {
  const isGone = async () => {
    const { data = [] } = await ensureSuccess(readRanges(network, pool));
    return !data.some((range) => range.id === id);
  };
  return dropReadAddresses(network, async () => {
    await changeAtCloud(network, () => deleteSmartSceneIpSeg(id), isGone).catch((error) => {
      throw error instanceof Refused ? new Error(I18n.t('IpManager.deleteIpSegFail', { msg: error.message })) : error;
    });
    return endLimitWithLast(network).catch(sayHalfMade(true));
  });
};
