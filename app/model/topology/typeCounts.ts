/*
 * Keeps the online, offline and total numbers per product type and per model, and sums them up.
 * Entries come from two sources: single devices, which grow an entry by increments, and the
 * cloud's summaries, which are added to the same list as whole numbers. The counting functions
 * change the list they are given, whereas the summing functions below build new objects and accept
 * a missing list. Types are grouped in two separate ways, by common type and by the kind in
 * `countedAs`.
 */
import { byTypeOrder, isOf, productTypes } from '#/core/productTypes';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { Counts, DeviceKindCounts, ProductClassCount, ProductTypeCount } from './TopoLayer';

const commonTypeIcons = new Map([
  ['GATEWAY', 'gateway_new'],
  ['AC', 'ac_new'],
  ['SWITCH', 'switch_new'],
  ['AP', 'ap_new'],
  ['QO', 'wuxianluyou'],
  ['PYK', 'bridgeNew'],
]);
const iconOfCommonType = (commonType: string) => commonTypeIcons.get(commonType) ?? 'zhanwei';
const iconOf = (productType: string) =>
  isOf(productType, 'homeRouter') ? 'jiayong' : iconOfCommonType(getCommonType(productType));

// Counting devices one by one

type Increments = { newTotal: number; newOnline: number; newOffline: number };

/**
 * The total is built from the two parts, so total = online + offline holds for every increment.
 * Any status other than `ON` is offline; with `onlineOnly` such a device yields three zeros.
 */
const incrementsOf = ({ onlineStatus }: DeviceRecord, onlineOnly: boolean): Increments => {
  const newOnline = onlineStatus === 'ON' ? 1 : 0;
  const newOffline = onlineOnly ? 0 : 1 - newOnline;
  return { newTotal: newOnline + newOffline, newOnline, newOffline };
};

export const increase = (counts: Counts, { newTotal, newOnline, newOffline }: Increments): void => {
  counts.totalCount += newTotal;
  counts.onlineCount += newOnline;
  counts.offlineCount += newOffline;
};

export const createCounts = (): Counts => ({ onlineCount: 0, offlineCount: 0, totalCount: 0 });

export const addDeviceToClassCounts = (list: ProductClassCount[], device: DeviceRecord, onlineOnly = false) => {
  const increments = incrementsOf(device, onlineOnly);
  // Leaves before an entry is made, so with `onlineOnly` a model whose devices are all offline
  // never enters the list, unlike its product type.
  if (!increments.newTotal) return increments;
  const { productClass, productType, softwareVersion = '' } = device;
  let entry = list.find((count) => count.productClass === productClass);
  if (!entry) {
    const commonType = getCommonType(device.commonType);
    entry = { productClass, productType, commonType, ...createCounts(), softVersionList: [] };
    list.push(entry);
  }
  increase(entry, increments);
  if (!entry.softVersionList.includes(softwareVersion)) entry.softVersionList.push(softwareVersion);
  return increments;
};

/**
 * Adds a device to the counts of its type in `list`, and with `withClassList` also to those of its model. Returns by
 * how much each count has grown. `onlineOnly`: an offline device adds nothing, but its type gets into the list.
 */
export const addDeviceToTypeCounts = (
  list: ProductTypeCount[],
  device: DeviceRecord,
  withClassList = false,
  onlineOnly = false,
): Increments => {
  const increments = incrementsOf(device, onlineOnly);
  const { productType } = device;
  let entry = list.find((count) => count.productType === productType);
  if (!entry) {
    entry = { productType, commonType: getCommonType(productType), ...createCounts(), iconName: iconOf(productType) };
    if (withClassList) entry.productClassList = [];
    list.push(entry);
  }
  increase(entry, increments);
  // An entry that was first made without a class list never gets one later, so its models stay
  // uncounted even if `withClassList` is set now.
  if (withClassList && entry.productClassList) addDeviceToClassCounts(entry.productClassList, device, onlineOnly);
  return increments;
};

/** The cloud's summary of one product type. */
export type DevTypeDetail = { type: string; onlineCount: number; totalCount: number };

/** Adds the cloud's numbers of devices of each type to the list, and sorts it. Changes `list`. */
export const addDevTypeDetailToProductTypeCountList = (
  list: ProductTypeCount[],
  details: DevTypeDetail[] | null | undefined,
): void => {
  // Anything that isn't a list adds nothing, but the sorting below still happens.
  for (const { type, onlineCount, totalCount } of Array.isArray(details) ? details : []) {
    let entry = list.find((count) => count.productType === type);
    if (!entry) {
      entry = { productType: type, ...createCounts(), iconName: iconOf(type) };
      list.push(entry);
    }
    entry.onlineCount += onlineCount;
    entry.totalCount += totalCount;
    // The cloud sends no offline number, so it is derived from the new sums: 1 of 1 plus 1 of 3
    // gives 2 of 4 online, hence 2 offline.
    entry.offlineCount = entry.totalCount - entry.onlineCount;
  }
  list.sort(byTypeOrder);
};

// Sums over a network's product types

export const sumCounts = (allCounts: Counts[]): Counts => {
  const sum = createCounts();
  for (const { onlineCount, offlineCount, totalCount } of allCounts) {
    sum.onlineCount += onlineCount;
    sum.offlineCount += offlineCount;
    sum.totalCount += totalCount;
  }
  return sum;
};

type List = ProductTypeCount[] | null | undefined;

/** The entry of that type, or one that counts nothing. */
export const getProductTypeInfo = (productTypeCountList: List, productType: string): ProductTypeCount =>
  productTypeCountList?.find((count) => count.productType === productType) ?? {
    productType,
    ...createCounts(),
    iconName: iconOf(productType),
  };

/** One entry for each common type, in order of first appearance. */
export const getCommonTypeInfoList = (productTypeCountList: List) => {
  const groups = new Map<string, Counts[]>();
  for (const entry of Array.isArray(productTypeCountList) ? productTypeCountList : []) {
    // Worked out from the product type, because entries made from cloud summaries carry no
    // `commonType`.
    const commonType = getCommonType(entry.productType);
    groups.set(commonType, [...(groups.get(commonType) ?? []), entry]);
  }
  return [...groups].map(([commonType, entries]) => ({
    ...sumCounts(entries),
    commonType,
    iconName: iconOfCommonType(commonType),
  }));
};

/** Some types belong to no kind and count in the totals alone. */
const kindOf = (type?: string) => {
  if (!type) return 'Unknow';
  // The table of product types decides first; the name is searched only for types without a kind
  // there. `AP` is tried before `AC`, so a name containing both counts as `Ap`.
  const knownKind = productTypes.get(type)?.countedAs;
  if (knownKind) return knownKind;
  if (type.includes('AP')) return 'Ap';
  return type.includes('AC') ? 'Ac' : undefined;
};

const kinds = [...productTypes.values()].flatMap(({ countedAs }) => countedAs ?? []);
/**
 * Puts a zero under each key, so that a kind without devices reads 0 and the additions below don't
 * start from undefined. Kinds shared by several types repeat in the list, but collapse into one
 * key here.
 */
const noKinds = Object.fromEntries(
  [...kinds, 'Unknow'].flatMap((kind) => ['online', 'offline', 'total'].map((count) => [count + kind, 0])),
) as DeviceKindCounts;

export const countProductTypeNum = (productTypeCountList: List): DeviceKindCounts => {
  const allCounts = productTypeCountList ?? [];
  const { onlineCount, totalCount } = sumCounts(allCounts);
  // The spread makes a fresh copy for each call; adding to `noKinds` itself would carry numbers
  // over from one network to the next.
  const result = { ...noKinds, totalCount, onlineCount, oflineCount: totalCount - onlineCount };
  for (const entry of allCounts) {
    const kind = kindOf(entry.productType);
    if (!kind) continue;
    result[`online${kind}`] += entry.onlineCount;
    result[`offline${kind}`] += entry.offlineCount;
    result[`total${kind}`] += entry.totalCount;
  }
  return result;
};
