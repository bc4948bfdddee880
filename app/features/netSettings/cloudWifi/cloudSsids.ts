import { Refused } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { inTurn } from '#/core/helpers/inTurn';
import { I18n } from '#/core/text/I18n';
import { removeFormerFilters } from '#/model/clients/staFilter';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { type ReadList, readToReplace, readToShow } from '#/model/cloud/omittedLists';
import { keyOfNetwork } from '#/model/readKeys';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { takePosterAlong } from '#/model/settings/posterAndPage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import { type CloudRequest, demand, route } from '#/services/cloud/cloudCall';
import { fetchKUMAACDeviceInfo } from '#/services/cloud/devices';
import type { Ssid } from '#/services/device/wireless';
import { hasGuestNumber } from '../wifi/ssids';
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

const isSameId = (id: Id, otherId: Id) => `${id}` === `${otherId}`;

/** Where new SSIDs are sent to. */
const newSsidRoute = (source: SsidSource) =>
  isController(source)
    ? route`/service/api/ac/${source.controller}/ssid?access_token=`
    : route`/service/api/conf/template/${source.templateId}/ssid?access_token=`;

/** Where an SSID is changed and deleted. */
const ssidRoute = (source: SsidSource, id: Id) =>
  isController(source)
    ? route`/service/api/ac/${source.controller}/ssid/${id}?access_token=`
    : route`/service/api/conf/template/${source.templateId}/ssid/${id}?access_token=`;

/** Sends a request within the network's tenant. Throws the cloud's message. */
const sendInTenant = <R>(network: NetworkRecord, request: CloudRequest<R>) => atCloud(network, () => demand(request));

/** The first template of the network. */
export const findTemplate = (network: NetworkRecord): Promise<SsidSource> =>
  atCloud(network, async (groupId) => {
    const request: CloudRequest<{ tempList: { id: Id }[] }> = {
      method: 'GET',
      route: Urls.nimboPath.getWiFiGroupTemplate(groupId),
      timeout: TIMEOUT_MS,
    };
    const [template] = (await demand(request)).tempList ?? [];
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

/**
 * Returns the Wi-Fis that the cloud keeps for a network, from its access controller or its template (`source`).
 * `readList`: `readToShow` or, before the list is written anew, `readToReplace`, which throws if the list is missing.
 */
export const readSsids = async (
  network: NetworkRecord,
  source: SsidSource,
  readList: ReadList = readToShow,
): Promise<CloudSsid[]> => {
  const request: CloudRequest<{ ssidList: CloudSsid[] }> = {
    method: 'GET',
    route: isController(source)
      ? route`/service/api/ac/${source.controller}/ssids?access_token=`
      : Urls.nimboPath.getWiFiList(source.templateId),
    timeout: TIMEOUT_MS,
    // The cloud leaves out an empty list.
    mayLack: ['ssidList'],
  };
  const ask = () => sendInTenant(network, request);
  return (await readList(`SSIDs ${request.route}`, ask, ({ ssidList }) => ssidList)).ssidList ?? [];
};

/** Returns why there is no room for another SSID, or undefined if there is. */
export const fullReasonOf = (source: SsidSource, count: number): string | undefined => {
  const most = roomOf(source);
  return count < most ? undefined : I18n.t('WifiSettingIntl.full', { most });
};

/** The lowest free number; a trailing comma in the cloud's list leaves an empty piece. */
export const findFreeSlot = (usedSlots: string[], most: number): number | undefined => {
  const takenSlots = new Set(usedSlots.filter(Boolean).map(Number));
  for (let slot = 1; slot <= most; slot++) if (!takenSlots.has(slot)) return slot;
  return undefined;
};

const readUsedSlots = async (network: NetworkRecord, source: SsidSource, ssidList: CloudSsid[]): Promise<string[]> => {
  if (isController(source)) return ssidList.map(({ wlanId }) => `${wlanId}`);
  const request: CloudRequest<{ wlanIds: string }> = {
    method: 'GET',
    route: Urls.nimboPath.getWiFiTemplate(source.templateId),
    timeout: TIMEOUT_MS,
  };
  const { wlanIds } = await sendInTenant(network, request);
  // Without the list every number would look free.
  if (wlanIds === undefined) throw new Error(I18n.t('WifiSettingIntl.wlanIdFailed'));
  return wlanIds.split(',');
};

const hasSsidWith = async (network: NetworkRecord, source: SsidSource, fields: Partial<CloudSsid>) =>
  (await readSsids(network, source)).some((ssid) => isObjectContained(fields, ssid));

const rewriteSsid = (network: NetworkRecord, source: SsidSource, currentSsid: CloudSsid, changes: Partial<Ssid>) => {
  const { id } = currentSsid;
  return changeAtCloud(
    network,
    () => demand({ method: 'PUT', route: ssidRoute(source, id), data: { ...currentSsid, ...changes } }),
    () => hasSsidWith(network, source, { ...changes, id }),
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
const hasGuests = (ssid: Ssid) => hasGuestNumber(ssid) && [ssid.isGuest, ssid.guest].includes('true');

// What depends on an SSID, such as the speed limit of its VLAN, follows only the SSIDs of a template.

/** Notes a Wi-Fi before it is changed or deleted: `updateDependentsIfTemplate` compares it with the new one. */
const recordOldIfTemplate = async (
  network: NetworkRecord,
  source: SsidSource,
  draft: CloudSsidDraft,
  currentSsid: Ssid,
  changes?: Partial<Ssid>,
) => {
  if (!isController(source)) await recordBeforeWrite(network, true, draft, currentSsid, changes);
};

const updateDependentsIfTemplate = async (
  network: NetworkRecord,
  source: SsidSource,
  draft: CloudSsidDraft,
  currentSsid?: Ssid,
) => {
  if (!isController(source)) await updateDependents(network, draft, hasGuests, currentSsid);
};

/**
 * Changes a Wi-Fi in the cloud and returns its number. Finds it by its id, because its number may belong to another one
 * by now. Throws if another user has deleted it, or has changed the same fields since it was read. If it is in the
 * network's template, then updates what depends on it, such as speed limits. `draft`: notes what the form has already
 * sent.
 */
export const changeSsid = async (
  network: NetworkRecord,
  source: SsidSource,
  shownSsid: CloudSsid,
  changes: Partial<Ssid>,
  draft: CloudSsidDraft = { earlierTries: [] },
) => {
  const { earlierTries } = draft;
  draft.ssid = shownSsid;
  const ssidList = await readSsids(network, source);
  const currentSsid = ssidList.find((ssid) => isSameId(ssid.id, shownSsid.id));
  if (!currentSsid) throw new Error(I18n.t('WifiSettingIntl.gone'));
  // After an earlier try, the changes may be the form's own.
  if (!earlierTries.length) demandUnchanged<Ssid>(shownSsid.ssidName, currentSsid, shownSsid, changes);
  if ('ssidName' in changes || 'relatedRadio' in changes) {
    const otherSsids = ssidList.filter((ssid) => ssid !== currentSsid);
    demandFreeName(otherSsids, { ...currentSsid, ...changes });
  }

  await recordOldIfTemplate(network, source, draft, currentSsid, changes);
  earlierTries.push(changes);
  await rewriteSsid(network, source, currentSsid, changes);
  await updateDependentsIfTemplate(network, source, draft, { ...currentSsid, ...changes });
  return currentSsid.wlanId;
};

/**
 * Creates a Wi-Fi in the cloud under a free number, and returns that number. Notes it in `draft`, so that the form's
 * next try finds the Wi-Fi. First removes the client filter that a former Wi-Fi with this number may have left. Throws
 * if there is no free number.
 */
const createSsid = async (
  network: NetworkRecord,
  source: SsidSource,
  ssid: Ssid,
  draft: CloudSsidDraft,
  ssidList: CloudSsid[],
): Promise<Id> => {
  const most = roomOf(source);
  const wlanId = findFreeSlot(await readUsedSlots(network, source, ssidList), most);
  if (!wlanId) throw new Error(fullReasonOf(source, most));
  if (!isController(source)) await removeFormerFilters(network, true, [wlanId]);
  draft.wlanId = wlanId;
  const data = { ...ssid, wlanId };
  await changeAtCloud(
    network,
    () => demand({ method: 'POST', route: newSsidRoute(source), data }),
    () => hasSsidWith(network, source, data),
  ).catch((error) => {
    // A refused Wi-Fi wasn't created, so the try that `createOrChange` has noted doesn't count.
    if (error instanceof Refused) draft.earlierTries.pop();
    throw error;
  });
  return wlanId;
};

/**
 * Creates a Wi-Fi in the cloud, and returns its number. If an earlier try of the same form has created it already,
 * changes that one instead. Throws if another Wi-Fi has the same name on the same radio. `draft`: notes what the form
 * has already sent.
 */
const createOrChange = async (network: NetworkRecord, source: SsidSource, ssid: Ssid, draft: CloudSsidDraft) => {
  const { earlierTries } = draft;
  // Throws if the cloud leaves out the list: every number would look free.
  const ssidList = await readSsids(network, source, readToReplace);
  const createdSsid = ssidList.find(
    ({ wlanId, ssidName }) =>
      isSameId(wlanId, draft.wlanId ?? '') && earlierTries.some((attempt) => attempt.ssidName === ssidName),
  );
  const otherSsids = ssidList.filter((otherSsid) => otherSsid !== createdSsid);
  demandFreeName(otherSsids, ssid);

  if (createdSsid) await recordOldIfTemplate(network, source, draft, createdSsid, ssid);
  earlierTries.push(ssid);
  if (!createdSsid) return createSsid(network, source, ssid, draft, ssidList);
  await rewriteSsid(network, source, createdSsid, ssid);
  return createdSsid.wlanId;
};

/** Adds an SSID, and returns its number. Runs one at a time: two would get the same number. */
export const addSsid = async (
  network: NetworkRecord,
  source: SsidSource,
  ssid: Ssid,
  draft: CloudSsidDraft,
): Promise<Id> => {
  const wlanId = await inTurn(`cloud wifi ${network.lnid}`, () => createOrChange(network, source, ssid, draft));
  await updateDependentsIfTemplate(network, source, draft, { ...ssid, wlanId });
  if (!isController(source)) await takePosterAlong(network, Number(wlanId));
  return wlanId;
};

/**
 * Deletes a Wi-Fi in the cloud. Succeeds also if it is gone already. If it was in the network's template, then updates
 * what depends on it, such as speed limits. `draft`: notes what the form has already sent.
 */
export const deleteSsid = async (
  network: NetworkRecord,
  source: SsidSource,
  removedSsid: CloudSsid,
  draft: CloudSsidDraft = { earlierTries: [] },
): Promise<void> => {
  const { id } = removedSsid;
  draft.ssid = removedSsid;
  const findCurrent = async () => (await readSsids(network, source)).find((ssid) => isSameId(ssid.id, id));
  const isGone = async () => !(await findCurrent());
  const currentSsid = await findCurrent();
  if (currentSsid) {
    await recordOldIfTemplate(network, source, draft, currentSsid);
    await changeAtCloud(network, () => demand({ method: 'DELETE', route: ssidRoute(source, id) }), isGone);
  }
  await updateDependentsIfTemplate(network, source, draft);
};
