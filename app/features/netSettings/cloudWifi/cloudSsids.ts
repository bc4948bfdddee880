import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand, type Row, route } from '#/services/cloud/cloudCall';
import { fetchKUMAACDeviceInfo } from '#/services/cloud/devices';
import type { Ssid } from '#/services/device/wireless';

type Id = string | number;

/** Where the cloud keeps a network's SSIDs: in its template, or with its access controller. */
export type Home = { templateId: Id } | { controller: string };

export type CloudSsid = Ssid & { id: Id; wlanId: Id };

const TIMEOUT = 8000;
const SLOTS = 16;
const CONTROLLER_SLOTS = 4094;

const isController = (home: Home): home is { controller: string } => 'controller' in home;

const rowOf = (home: Home, id?: Id) => {
  if (!isController(home)) {
    const { templateId } = home;
    return id === undefined
      ? route`/service/api/conf/template/${templateId}/ssid?access_token=`
      : route`/service/api/conf/template/${templateId}/ssid/${id}?access_token=`;
  }
  return id === undefined
    ? route`/service/api/ac/${home.controller}/ssid?access_token=`
    : route`/service/api/ac/${home.controller}/ssid/${id}?access_token=`;
};

/** The first template of the network. */
export const findTemplate = (network: NetworkRecord): Promise<Home> =>
  inGroup(network, async (groupId) => {
    const row: Row<{ tempList: { id: Id }[] }> = {
      method: 'GET',
      route: Urls.nimboPath.getWiFiGroupTemplate(groupId),
      timeout: TIMEOUT,
    };
    const [template] = (await demand(row)).tempList ?? [];
    if (!template) throw new Error(I18n.t('WifiSettingIntl.ssidTemplateErr'));
    return { templateId: template.id };
  });

export const findController = async (network: NetworkRecord): Promise<Home> => {
  const { success, msg, deviceList = [] } = await fetchKUMAACDeviceInfo(network, {});
  if (!success) throw new Error(msg);
  const controller = deviceList.find(({ commonType, productType }) => commonType === 'AC' || productType === 'AC');
  if (!controller) throw new Error(I18n.t('OptimizeIntl.noACOnline'));
  return { controller: controller.serialNumber };
};

const listOf = async (home: Home): Promise<CloudSsid[]> => {
  const row: Row<{ ssidList: CloudSsid[] }> = {
    method: 'GET',
    route: isController(home)
      ? route`/service/api/ac/${home.controller}/ssids?access_token=`
      : Urls.nimboPath.getWiFiList(home.templateId),
    timeout: TIMEOUT,
  };
  return (await demand(row)).ssidList ?? [];
};

export const readSsids = (network: NetworkRecord, home: Home) => inGroup(network, () => listOf(home));

/** The lowest free number; a trailing comma in the cloud's list leaves an empty piece. */
export const freeSlot = (used: string[], most = SLOTS): number | undefined => {
  const taken = new Set(used.filter(Boolean).map(Number));
  for (let slot = 1; slot <= most; slot++) if (!taken.has(slot)) return slot;
  return undefined;
};

const chooseSlot = async (home: Home, list: CloudSsid[]) => {
  if (isController(home))
    return freeSlot(
      list.map(({ wlanId }) => `${wlanId}`),
      CONTROLLER_SLOTS,
    );
  const row: Row<{ wlanIds: string }> = {
    method: 'GET',
    route: Urls.nimboPath.getWiFiTemplate(home.templateId),
    timeout: TIMEOUT,
  };
  const { wlanIds } = await demand(row);
  // Without the list every number would look free.
  if (wlanIds === undefined) throw new Error(I18n.t('WifiSettingIntl.wlanIdFailed'));
  return freeSlot(wlanIds.split(','));
};

/** An SSID that is there already, or one whose first try may have arrived without an answer. */
export type Known = Pick<CloudSsid, 'wlanId'> & { ssidName?: string };

/**
 * Writes what was changed of an SSID, or a new one. `onSlot` hears which one it is, of a new one before it is written: a
 * second try then changes that one.
 */
export const saveSsid = (
  network: NetworkRecord,
  home: Home,
  changes: Partial<Ssid>,
  known: Known | undefined,
  isEdit: boolean,
  onSlot: (known: Known) => void,
): Promise<Id> =>
  inGroup(network, async () => {
    const list = await listOf(home);
    const there = known && list.find(({ wlanId }) => `${wlanId}` === `${known.wlanId}`);
    if (there && (isEdit || there.ssidName === known.ssidName)) {
      await demand({ method: 'PUT', route: rowOf(home, there.id), data: { ...there, ...changes } });
      onSlot({ wlanId: there.wlanId, ssidName: changes.ssidName ?? there.ssidName });
      return there.wlanId;
    }
    if (isEdit) throw new Error(I18n.t('WifiSettingIntl.gone'));
    const wlanId = await chooseSlot(home, list);
    if (!wlanId) throw new Error(I18n.t('WifiSettingIntl.full', { most: SLOTS }));
    onSlot({ wlanId, ssidName: changes.ssidName });
    await demand({ method: 'POST', route: rowOf(home), data: { ...changes, wlanId } });
    return wlanId;
  });

/** One that has gone already counts as deleted. */
export const deleteSsid = (network: NetworkRecord, home: Home, gone: CloudSsid): Promise<void> =>
  inGroup(network, async () => {
    const isThere = (await listOf(home)).some(({ id }) => `${id}` === `${gone.id}`);
    if (isThere) await demand({ method: 'DELETE', route: rowOf(home, gone.id) });
  });
