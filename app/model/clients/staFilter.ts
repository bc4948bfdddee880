import { askTwice, ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { CompareTwoObj } from '#/core/helpers/data';
import { formatMac, macKey } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { noteWrite, type ReadList, readToReplace, readToShow } from '#/model/cloud/omittedLists';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { failed } from '#/services/cloud/cloudCall';
import { getGroupTemplatesInfo } from '#/services/cloud/configTemplates';
import {
  getGlobalMacFilterList,
  getSsidMacFilterList,
  setMacFilterList,
  setSsidMacFilterList,
} from '#/services/cloud/macFilter';
import { DeviceError } from '#/services/device/DeviceError';
import type { DeviceResult, Sid } from '#/services/device/deviceCommand';
import {
  getKestroSsidMacFilter,
  getKestroWirelessMacFilter,
  setKestroSsidMacFilter,
  setKestroWirelessMacFilter,
} from '#/services/device/macFilter';
import { stamp } from '#/services/device/stamp';

/** `mac` has colons, or is the first three bytes alone, which stand for all devices of a maker. */
export type MacEntry = { mac: string; name: string };

/** The clients that may not join a Wi-Fi, or the only ones that may. */
export type StaFilter = { type: 'deny' | 'allow'; macList: MacEntry[] };

type Id = string | number;
type SsidFilter = StaFilter & { wlanId: Id };

type StaFilters = {
  code: number;
  success: boolean;
  msg: string;
  /** For all of the network's Wi-Fi. */
  globalData?: StaFilter;
  ssidMacList?: SsidFilter[];
};

/** The filter of one SSID, or without `wlanId` that of the whole network. */
export type StaFilterChange = StaFilter & { wlanId?: Id; templateId?: Id };

const isSameId = (a?: Id, b?: Id) => `${a}` === `${b}`;

/** Some devices write an empty list as a record. */
const listOf = <T>(storedItems: T[] | undefined): T[] => (Array.isArray(storedItems) ? storedItems : []);

const filterOf = (storedFilter?: Partial<StaFilter>): StaFilter => ({
  type: storedFilter?.type === 'allow' ? 'allow' : 'deny',
  macList: listOf(storedFilter?.macList).map(({ mac, name }) => ({ mac: formatMac(mac), name: name ?? '' })),
});

const runAtMainDevice = <T>(network: NetworkRecord, command: (sid: Sid) => Promise<DeviceResult<T>>) =>
  atMainDevice(network, (_, sid) => ensureSuccess(command(sid)));

/** Throws if the answer lacks the document, as from a busy device: it isn't empty, and must not be written over. */
const readDocument = async <T>(network: NetworkRecord, command: (sid: Sid) => Promise<DeviceResult<T>>) => {
  const { data } = await runAtMainDevice(network, command);
  if (data === undefined || data === null) throw new DeviceError(I18n.t('utils.deviceBusy'), 0, 'busy');
  return data;
};

/** The name under which the phone notes whether the cloud has a filter: that of the network, or those of its SSIDs. */
const listNameOf = ({ nimboGroupId }: NetworkRecord, isOfSsids: boolean) =>
  `${isOfSsids ? 'SSID' : 'network'} filters ${nimboGroupId}`;

/** The filter of the whole network. Fails with the text to show. */
export const readNetworkFilter = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  readList: ReadList = readToShow,
): Promise<StaFilter> => {
  if (!fromNimbo) return filterOf(await readDocument(network, getKestroWirelessMacFilter));
  const ask = () => atCloud(network, getGlobalMacFilterList);
  return filterOf((await readList(listNameOf(network, false), ask, ({ info }) => info?.macList)).info);
};

const readSsidFilters = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  readList: ReadList = readToShow,
): Promise<SsidFilter[]> => {
  const ask = () => atCloud(network, getSsidMacFilterList);
  const list = fromNimbo
    ? (await readList(listNameOf(network, true), ask, ({ data }) => data)).data
    : (await readDocument(network, getKestroSsidMacFilter)).list;
  return listOf<SsidFilter>(list).map((storedFilter) => ({ ...filterOf(storedFilter), wlanId: storedFilter.wlanId }));
};

/** The network's filters, from the cloud or from its main device. Never fails: look at `success`. */
export const getAllWirelessStaFilter = async (network: NetworkRecord, fromNimbo: boolean): Promise<StaFilters> => {
  try {
    const globalData = await readNetworkFilter(network, fromNimbo);
    return { code: 0, success: true, msg: '', globalData, ssidMacList: await readSsidFilters(network, fromNimbo) };
  } catch (error) {
    return { ...failed(error), code: -1 };
  }
};

const writeInCloud = (network: NetworkRecord, { wlanId, templateId = 0, ...filter }: StaFilterChange) => {
  noteWrite(listNameOf(network, wlanId !== undefined), filter.macList);
  return atCloud(network, (group_id) =>
    wlanId === undefined
      ? setMacFilterList(group_id, { group_id, ...filter })
      : setSsidMacFilterList(group_id, templateId, { group_id, wlanId, ...filter }),
  );
};

/**
 * Writes the filter of one SSID, or of the whole network. The device keeps the filters of all SSIDs in one document:
 * those of the others are written back as they are.
 */
const writeOnSite = async (network: NetworkRecord, { wlanId, type, macList }: StaFilterChange) => {
  if (wlanId === undefined) {
    const current = await readDocument(network, getKestroWirelessMacFilter);
    return runAtMainDevice(network, (sid) => setKestroWirelessMacFilter(sid, stamp({ ...current, type, macList })));
  }
  const current = await readDocument(network, getKestroSsidMacFilter);
  const otherFilters = listOf<SsidFilter>(current.list).filter((filter) => !isSameId(filter.wlanId, wlanId));
  const list = macList.length ? [...otherFilters, { wlanId, type, macList }] : otherFilters;
  return runAtMainDevice(network, (sid) => setKestroSsidMacFilter(sid, stamp({ ...current, list })));
};

type FilterOutcome = { code: number; success: boolean; msg: string; isUnanswered?: true };

/** Writes one filter whole; an empty deny list ends it. `msg` is for the user in either case. Never fails. */
export const setAllWirelessStaFilter = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  { wlanId, templateId, type, macList }: StaFilterChange,
  _ssidList?: unknown,
): Promise<FilterOutcome> => {
  const change: StaFilterChange = { wlanId, templateId, type, macList };
  try {
    await (fromNimbo ? writeInCloud : writeOnSite)(network, change);
    return { code: 0, success: true, msg: I18n.t('StaBlackWhiteDetail.saved') };
  } catch (error) {
    return { ...failed(error), code: -1 };
  }
};

/** Returns the filter of one SSID, or that of the whole network. */
export const filterFor = (
  { globalData, ssidMacList = [] }: Pick<StaFilters, 'globalData' | 'ssidMacList'>,
  wlanId?: Id,
): StaFilter =>
  filterOf(wlanId === undefined ? globalData : ssidMacList.find((filter) => isSameId(filter.wlanId, wlanId)));

const isListed = ({ macList }: StaFilter, { mac }: MacEntry) =>
  macList.some((entry) => macKey(entry.mac) === macKey(mac));

/**
 * Joins two changes of the list of clients that may, or may not, join a Wi-Fi: the user's own (`editedFilter`) and
 * those of other users (`currentFilter`). Both began with `before`. Returns undefined if they can't be joined: a list
 * of allowed clients would mix with one of blocked clients, or no client could join any more.
 */
export const withOthersEdits = (
  before: StaFilter,
  editedFilter: StaFilter,
  currentFilter: StaFilter,
): StaFilter | undefined => {
  const addedByOthers = currentFilter.macList.filter(
    (entry) => !isListed(before, entry) && !isListed(editedFilter, entry),
  );
  const isRemovedByOthers = (entry: MacEntry) => isListed(before, entry) && !isListed(currentFilter, entry);
  const macList = [...editedFilter.macList.filter((entry) => !isRemovedByOthers(entry)), ...addedByOthers];

  const isTypeChangedByOthers = currentFilter.type !== before.type;
  const isTypeEdited = editedFilter.type !== before.type;
  const wouldMix = isTypeChangedByOthers ? currentFilter.macList.length > 0 : isTypeEdited && addedByOthers.length > 0;
  const admitsNobody = editedFilter.type === 'allow' && !macList.length;
  return wouldMix || admitsNobody ? undefined : { type: editedFilter.type, macList };
};

/** The most entries that one list takes. */
export const limitOf = ({ AP_LIMIT }: { AP_LIMIT?: number | string }): number => Number(AP_LIMIT) || 256;

const isSame = (filter: StaFilter, otherFilter: StaFilter) => {
  const linesOf = ({ macList }: StaFilter) => macList.map(({ mac, name }) => `${macKey(mac)} ${name}`).sort();
  return filter.type === otherFilter.type && CompareTwoObj(linesOf(filter), linesOf(otherFilter));
};

type FilterTarget = NetworkTarget & { wlanId?: Id; templateId?: Id };

/** How the filter is read and written, for `readModifyWrite`. */
const accessTo = ({ network, fromNimbo, wlanId, templateId }: FilterTarget): DocumentAccess<StaFilter> => ({
  read: async () => {
    if (wlanId === undefined) return readNetworkFilter(network, fromNimbo, readToReplace);
    const ssidMacList = await readSsidFilters(network, fromNimbo, readToReplace);
    return filterFor({ ssidMacList }, wlanId);
  },
  write: (filter) => ensureSuccess(setAllWirelessStaFilter(network, fromNimbo, { ...filter, wlanId, templateId })),
  isSame,
});

/** Throws if the list has become longer than devices take. */
const demandRoom = (nextFilter: StaFilter, currentFilter: StaFilter) => {
  const limitNum = limitOf({});
  if (nextFilter.macList.length > Math.max(limitNum, currentFilter.macList.length)) {
    throw new Error(I18n.t('StaBlackWhiteDetail.outRange', { limitNum }));
  }
};

/**
 * Changes the list of clients that may, or may not, join a Wi-Fi. `edit` gets the current list, so that what other
 * users write at the same time is kept; it must return an equal list if its change is already there. Never throws: the
 * result tells.
 */
export const changeFilter = async (
  target: FilterTarget,
  edit: (currentFilter: StaFilter) => StaFilter,
): Promise<FilterOutcome> => {
  const filterAccess = accessTo(target);
  const editWithinLimit = (currentFilter: StaFilter) => {
    const nextFilter = edit(currentFilter);
    demandRoom(nextFilter, currentFilter);
    return nextFilter;
  };
  try {
    if (target.fromNimbo) await demandWriting(target.network);
    await makeChange(
      () => readModifyWrite(filterAccess, editWithinLimit),
      () => isChanged(filterAccess, editWithinLimit),
    );
    return { code: 0, success: true, msg: I18n.t('StaBlackWhiteDetail.saved') };
  } catch (error) {
    return { ...failed(error), code: -1 };
  }
};

/** In the cloud the filter of an SSID belongs to the network's template. */
const replaceFilter = async (network: NetworkRecord, fromNimbo: boolean, filter: StaFilter, wlanId?: Id) => {
  const { tempList } = fromNimbo ? await atCloud(network, getGroupTemplatesInfo) : {};
  const target = { network, fromNimbo, wlanId, templateId: Number(tempList?.[0]?.id) || 0 };
  await ensureSuccess(changeFilter(target, () => filter));
};

/** Removes the filter of one SSID, or of the whole network. */
export const endFilter = (network: NetworkRecord, fromNimbo: boolean, wlanId?: Id): Promise<void> =>
  replaceFilter(network, fromNimbo, { type: 'deny', macList: [] }, wlanId);

/** Only access points in wall sockets keep filters. As long as no devices are known there may be some. */
const mayHaveFilters = ({ layers }: NetworkRecord) =>
  !layers?.length ||
  layers.some(({ members }) => members.some(({ productType, totalCount }) => productType === 'HUX' && totalCount > 0));

/** Reads the filters of the SSIDs. If no access point keeps any, a refusal says that there are none. */
const readIfAny = (network: NetworkRecord, fromNimbo: boolean, readList?: ReadList): Promise<SsidFilter[]> =>
  askTwice(() => readSsidFilters(network, fromNimbo, readList)).catch((error) => {
    if (error instanceof Refused && !mayHaveFilters(network)) return [];
    throw error;
  });

/**
 * Removes the filters that former SSIDs have left: a new SSID may get the number of a former one, and would get its
 * filter, too. `numbers`: those of the new SSIDs.
 */
export const removeFormerFilters = async (network: NetworkRecord, fromNimbo: boolean, numbers: Id[]): Promise<void> => {
  const filters = numbers.length ? await readIfAny(network, fromNimbo) : [];
  const formerFilters = filters.filter(
    ({ wlanId, macList }) => macList.length && numbers.some((number) => isSameId(number, wlanId)),
  );
  for (const { wlanId } of formerFilters) await endFilter(network, fromNimbo, wlanId);
};

/** Moves the filter of an SSID that is about to get another number. */
export const takeFilterAlong = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  oldNumber: Id | undefined,
  newNumber: Id,
) => {
  const movedFilter = (await readIfAny(network, fromNimbo, readToReplace)).find(({ wlanId }) =>
    isSameId(wlanId, oldNumber),
  );
  if (movedFilter?.macList.length) await replaceFilter(network, fromNimbo, movedFilter, newNumber);
  else await removeFormerFilters(network, fromNimbo, [newNumber]);
};

/**
 * Saves the user's edit of the list of clients that may, or may not, join a Wi-Fi. Keeps what other users have changed
 * since it was read as `before`, and fails if that contradicts the edit. Never throws: the result tells. `earlierSave`:
 * notes whether the form has sent a list. From then on it replaces the whole list, which may be its own.
 */
export const saveFilter = async (
  target: FilterTarget,
  before: StaFilter,
  editedFilter: StaFilter,
  earlierSave: { isSent?: boolean } = {},
): Promise<FilterOutcome> => {
  const outcome = await changeFilter(target, (currentFilter) => {
    const nextFilter =
      earlierSave.isSent || isSame(currentFilter, editedFilter)
        ? editedFilter
        : withOthersEdits(before, editedFilter, currentFilter);
    if (!nextFilter) throw new Error(I18n.t('StaBlackWhiteDetail.changedMeanwhile'));
    return nextFilter;
  });
  earlierSave.isSent ||= outcome.success || outcome.isUnanswered;
  return outcome;
};

const NAME_LENGTH = 32;

/** Returns an entry for a client. Leaves out characters that devices refuse in names. */
export const entryOf = (mac: string, name: string): MacEntry => ({
  mac: formatMac(mac),
  name: name
    .replace(/[\p{Cc}"\\<>]/gu, '')
    .trim()
    .slice(0, NAME_LENGTH),
});
