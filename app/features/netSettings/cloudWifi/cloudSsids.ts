import { Refused } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { inTurn } from '#/core/helpers/inTurn';
import { I18n } from '#/core/text/I18n';
import { endFormerFilters } from '#/model/clients/staFilter';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { keyOfNetwork } from '#/model/readKeys';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { takePosterAlong } from '#/model/settings/posterAndPage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import { type CloudRequest, demand, route } from '#/services/cloud/cloudCall';
import { fetchKUMAACDeviceInfo } from '#/services/cloud/devices';
import type { Ssid } from '#/services/device/wireless';
import { hasGuestNumber, withArrivedTries } from '../wifi/ssids';
import { recordBeforeWrite, updateDependents, type WifiFormState } from '../wifi/wifiFormState';

export const cloudWifiKey = keyOfNetwork('cloudWifi');

type Id = string | number;

/** Where the cloud keeps a network's SSIDs: in its template, or with its access controller. */
export type SsidSource = { templateId: Id } | { controller: string };

export type CloudSsid = Ssid & { id: Id; wlanId: Id };

const TIMEOUT_MS = 8000;

const isController = (source: SsidSource): source is { controller: string } => 'controller' in source;

/** How many SSIDs there is room for. */
const roomOf = (source: SsidSource) => (isController(source) ? 4094 : 16);

const isSame = (one: Id, other: Id) => `${one}` === `${other}`;

const rowOf = (source: SsidSource, id?: Id) => {
  if (!isController(source)) {
    const { templateId } = source;
    return id === undefined
      ? route`/service/api/conf/template/${templateId}/ssid?access_token=`
      : route`/service/api/conf/template/${templateId}/ssid/${id}?access_token=`;
  }
  return id === undefined
    ? route`/service/api/ac/${source.controller}/ssid?access_token=`
    : route`/service/api/ac/${source.controller}/ssid/${id}?access_token=`;
};

/** Sends a request within the network's tenant. Throws the cloud's message. */
const ask = <R>(network: NetworkRecord, row: CloudRequest<R>) => atCloud(network, () => demand(row));

/** The first template of the network. */
export const findTemplate = (network: NetworkRecord): Promise<SsidSource> =>
  atCloud(network, async (groupId) => {
    const row: CloudRequest<{ tempList: { id: Id }[] }> = {
      method: 'GET',
      route: Urls.nimboPath.getWiFiGroupTemplate(groupId),
      timeout: TIMEOUT_MS,
    };
    const [template] = (await demand(row)).tempList ?? [];
    if (!template) throw new Error(I18n.t('WifiSettingIntl.ssidTemplateErr'));
    return { templateId: template.id };
  });

/** The first access controller that is online. */
export const findController = async (network: NetworkRecord): Promise<SsidSource> => {
  const { success, msg, deviceList = [] } = await fetchKUMAACDeviceInfo(network, {});
  if (!success) throw new Error(msg);
  const controller = deviceList.find(
    ({ commonType, productType, onlineStatus }) =>
      (commonType === 'AC' || productType === 'AC') && onlineStatus === 'ON',
  );
  if (!controller) throw new Error(I18n.t('OptimizeIntl.noACOnline'));
  return { controller: controller.serialNumber };
};

export const readSsids = async (network: NetworkRecord, source: SsidSource): Promise<CloudSsid[]> => {
  const row: CloudRequest<{ ssidList: CloudSsid[] }> = {
    method: 'GET',
    route: isController(source)
      ? route`/service/api/ac/${source.controller}/ssids?access_token=`
      : Urls.nimboPath.getWiFiList(source.templateId),
    timeout: TIMEOUT_MS,
    mayLack: ['ssidList'],
  };
  return (await ask(network, row)).ssidList ?? [];
};

/** Returns why there is no room for another SSID, or undefined if there is. */
export const fullReason = (source: SsidSource, count: number): string | undefined => {
  const most = roomOf(source);
  return count < most ? undefined : I18n.t('WifiSettingIntl.full', { most });
};

/** The lowest free number; a trailing comma in the cloud's list leaves an empty piece. */
export const freeSlot = (used: string[], most: number): number | undefined => {
  const taken = new Set(used.filter(Boolean).map(Number));
  for (let slot = 1; slot <= most; slot++) if (!taken.has(slot)) return slot;
  return undefined;
};

const usedSlots = async (network: NetworkRecord, source: SsidSource, list: CloudSsid[]): Promise<string[]> => {
  if (isController(source)) return list.map(({ wlanId }) => `${wlanId}`);
  const row: CloudRequest<{ wlanIds: string }> = {
    method: 'GET',
    route: Urls.nimboPath.getWiFiTemplate(source.templateId),
    timeout: TIMEOUT_MS,
  };
  const { wlanIds } = await ask(network, row);
  // Without the list every number would look free.
  if (wlanIds === undefined) throw new Error(I18n.t('WifiSettingIntl.wlanIdFailed'));
  return wlanIds.split(',');
};

const has = async (network: NetworkRecord, source: SsidSource, fields: Partial<CloudSsid>) =>
  (await readSsids(network, source)).some((ssid) => isObjectContained(fields, ssid));

const rewrite = (network: NetworkRecord, source: SsidSource, existingSsid: CloudSsid, changes: Partial<Ssid>) => {
  const { id } = existingSsid;
  return changeAtCloud(
    network,
    () => demand({ method: 'PUT', route: rowOf(source, id), data: { ...existingSsid, ...changes } }),
    () => has(network, source, { ...changes, id }),
  );
};

const radiosOf = ({ relatedRadio }: Partial<Ssid>) => `${relatedRadio ?? ''}`.split(',');

/** Phones can't tell two SSIDs with one name on the same radio apart. */
const demandFreeName = (otherSsids: CloudSsid[], wantedSsid: Ssid) => {
  const radios = radiosOf(wantedSsid);
  const isTaken = otherSsids.some(
    (ssid) => ssid.ssidName === wantedSsid.ssidName && radiosOf(ssid).some((radio) => radios.includes(radio)),
  );
  if (isTaken) throw new Error(I18n.t('customizeScene.wifiNameDuplicate'));
};

/** Lives as long as a form. */
export type CloudSsidDraft = WifiFormState & {
  /** The number of a new SSID that the form may have created. */
  wlanId?: Id;
  /** What the form has sent. It may not have arrived. */
  earlierTries: Partial<Ssid>[];
};

/** The project's page may have given the SSID to guests. */
const areGuests = (ssid: Ssid) => hasGuestNumber(ssid) && [ssid.isGuest, ssid.guest].includes('true');

const recordBefore = async (
  network: NetworkRecord,
  source: SsidSource,
  tries: CloudSsidDraft,
  existingSsid: Ssid,
  nextSsid?: Partial<Ssid>,
) => {
  if (!isController(source)) await recordBeforeWrite(network, true, tries, existingSsid, nextSsid);
};

const updateAfter = async (network: NetworkRecord, source: SsidSource, tries: WifiFormState, currentSsid?: Ssid) => {
  if (!isController(source)) await updateDependents(network, tries, areGuests, currentSsid);
};

/**
 * Changes an SSID as it is now. Finds it by its id, because its number may belong to another one by now. Throws if another user
 * has changed the same fields since it was read.
 */
export const changeSsid = async (
  network: NetworkRecord,
  source: SsidSource,
  shownSsid: CloudSsid,
  changes: Partial<Ssid>,
  tries: CloudSsidDraft = { earlierTries: [] },
) => {
  const { earlierTries } = tries;
  tries.ssid = shownSsid;
  const list = await readSsids(network, source);
  const existingSsid = list.find((ssid) => isSame(ssid.id, shownSsid.id));
  if (!existingSsid) throw new Error(I18n.t('WifiSettingIntl.gone'));
  demandUnchanged<Ssid>(
    shownSsid.ssidName,
    existingSsid,
    withArrivedTries<Ssid>(shownSsid, earlierTries, existingSsid),
    changes,
  );
  if ('ssidName' in changes || 'relatedRadio' in changes) {
    demandFreeName(
      list.filter((ssid) => ssid !== existingSsid),
      { ...existingSsid, ...changes },
    );
  }
  await recordBefore(network, source, tries, existingSsid, changes);
  earlierTries.push(changes);
  await rewrite(network, source, existingSsid, changes);
  await updateAfter(network, source, tries, { ...existingSsid, ...changes });
  return existingSsid.wlanId;
};

const add = async (network: NetworkRecord, source: SsidSource, ssid: Ssid, tries: CloudSsidDraft): Promise<Id> => {
  const list = await readSsids(network, source);
  const made = list.find(
    ({ wlanId, ssidName }) =>
      isSame(wlanId, tries.wlanId ?? '') && tries.earlierTries.some((otherSsid) => otherSsid.ssidName === ssidName),
  );
  demandFreeName(
    list.filter((otherSsid) => otherSsid !== made),
    ssid,
  );
  if (made) await recordBefore(network, source, tries, made, ssid);
  tries.earlierTries.push(ssid);
  if (made) {
    await rewrite(network, source, made, ssid);
    return made.wlanId;
  }
  const most = roomOf(source);
  const wlanId = freeSlot(await usedSlots(network, source, list), most);
  if (!wlanId) throw new Error(fullReason(source, most));
  if (!isController(source)) await endFormerFilters(network, true, [wlanId]);
  tries.wlanId = wlanId;
  const data = { ...ssid, wlanId };
  await changeAtCloud(
    network,
    () => demand({ method: 'POST', route: rowOf(source), data }),
    () => has(network, source, data),
  ).catch((error) => {
    // A refused SSID wasn't created.
    if (error instanceof Refused) tries.earlierTries.pop();
    throw error;
  });
  return wlanId;
};

/** Creates an SSID, or changes the one that an earlier try has created. Runs one at a time: two would get the same number. */
export const addSsid = async (
  network: NetworkRecord,
  source: SsidSource,
  ssid: Ssid,
  tries: CloudSsidDraft,
): Promise<Id> => {
  const wlanId = await inTurn(`cloud wifi ${network.lnid}`, () => add(network, source, ssid, tries));
  await updateAfter(network, source, tries, { ...ssid, wlanId });
  if (!isController(source)) await takePosterAlong(network, Number(wlanId));
  return wlanId;
};

/** Succeeds also if the SSID is gone already. */
export const deleteSsid = async (
  network: NetworkRecord,
  source: SsidSource,
  removedSsid: CloudSsid,
  tries: CloudSsidDraft = { earlierTries: [] },
): Promise<void> => {
  tries.ssid = removedSsid;
  const find = async () => (await readSsids(network, source)).find(({ id }) => isSame(id, removedSsid.id));
  const isGone = async () => !(await find());
  const existingSsid = await find();
  if (existingSsid) {
    await recordBefore(network, source, tries, existingSsid);
    await changeAtCloud(network, () => demand({ method: 'DELETE', route: rowOf(source, removedSsid.id) }), isGone);
  }
  await updateAfter(network, source, tries);
};
