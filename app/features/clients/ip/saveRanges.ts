import { I18n } from '#/core/text/I18n';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import {
  addSmartSceneIpSegs,
  deleteSmartSceneIpSeg,
  getSmartSceneIpSegs,
  type IpSegment,
} from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { faultsOf, type IpPool, type IpRangeItem, itemsOf, segmentOf } from './ipRanges';

export const readRanges = async (network: NetworkRecord, { vlanId, gwIpAddr }: IpPool) => {
  const reply = await callInTenant(network, () => getSmartSceneIpSegs(network, vlanId, gwIpAddr));
  return reply.success ? { ...reply, data: demandList(reply.data) } : reply;
};

/** Whether the range is what the item became, by an earlier attempt whose answer got lost. */
const isSavedForm = (item: IpRangeItem, range: IpSegment) =>
  item.id === undefined &&
  item.type === range.type &&
  item.startIp === range.startIp &&
  item.endIp === range.endIp &&
  item.ipRangeName.trim() === range.remark;

/**
 * Saves the ranges of a pool, which the cloud takes all together. What others have added since `before` was read stays,
 * and what they have deleted doesn't come back unless it was edited here.
 */
export const saveRanges = async (network: NetworkRecord, pool: IpPool, items: IpRangeItem[], before: IpSegment[]) => {
  const read = await readRanges(network, pool);
  if (!read.success) throw new Error(I18n.t('IpManager.saveErr', { msg: read.msg }));
  const now = read.data ?? [];
  const known = new Set(before.map(({ id }) => id));
  const added = now.filter(({ id }) => !known.has(id));
  const there = new Set(now.map(({ id }) => id));
  const own = items.flatMap((item) => {
    if (item.id === undefined) return { ...item, id: added.find((range) => isSavedForm(item, range))?.id };
    if (there.has(item.id)) return item;
    return item.isEdited ? { ...item, id: undefined } : [];
  });
  const others = added.filter(({ id }) => !own.some((item) => item.id === id));
  const all = [...own, ...(others.length ? itemsOf(others, pool).map((item) => ({ ...item, key: -item.key })) : [])];
  const fault = own.flatMap((item) => Object.values(faultsOf(item, all, pool, true)).filter(Boolean))[0];
  if (fault) throw new Error(fault);
  const segments = [...own.map((item) => segmentOf(item, pool)), ...others];
  const { key } = sceneProgramKeyList.ipManager;
  const { success, msg } = await callInTenant(network, () => addSmartSceneIpSegs(pool.sn ?? '', segments, key));
  if (!success) throw new Error(I18n.t('IpManager.saveErr', { msg }));
};

/** Deletes a saved range. One that is gone already counts as deleted. */
export const deleteRange = async (network: NetworkRecord, pool: IpPool, id: number | string) => {
  const { success, msg } = await callInTenant(network, () => deleteSmartSceneIpSeg(id));
  if (success) return;
  const { success: isRead, data = [] } = await readRanges(network, pool);
  if (!isRead || data.some((range) => range.id === id)) throw new Error(I18n.t('IpManager.deleteIpSegFail', { msg }));
};
