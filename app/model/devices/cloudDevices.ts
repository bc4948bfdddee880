import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall, given, route } from '#/services/cloud/cloudCall';
import { getRecommendUpgradeList } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import type { DeviceList, DeviceListQuery } from './DeviceListQuery';
import type { DeviceRecord } from './DeviceRecord';
import { isWanted } from './deviceFilters';
import { type DeviceItem, formatDevice } from './formatDevice';
import { isOnlineNow } from './isOnlineNow';
import { withoutRemoved } from './removedDevices';

export const CLOUD_FAILED = -1001;
/** Screens that open together ask for the same list: it is read once. */
const CACHE_MS = 5000;

type CloudQuery = Pick<DeviceListQuery, 'require_channel' | 'require_sta' | 'searchKey'>;

const readDevices = cloudCall(
  (groupId: number, { require_channel, require_sta, searchKey }: CloudQuery): CloudRequest<{ list: DeviceItem[] }> => ({
    method: 'GET',
    route:
      route`/service/api/maint/network/device/list?group_id=${groupId}` +
      (require_channel ? '&require_channel=true' : '') +
      (require_sta ? '&require_sta=true' : '') +
      given('&search_key=', searchKey) +
      '&access_token=',
    timeout: 15000,
    wait: 20000,
    failure: { code: CLOUD_FAILED },
  }),
);

/** Reads the devices, and for each the firmware that the cloud recommends. */
const readWithVersions = async (groupId: number, query: CloudQuery) => {
  const [reply, { success, deviceList = [] }] = await Promise.all([
    readDevices(groupId, query),
    getRecommendUpgradeList(groupId),
  ]);
  const versions = new Map(deviceList.map((device) => [device.serialNumber, device.recommendSoftwareVersion]));
  return { ...reply, versions, isUpgradeUnread: !success };
};

/**
 * Reads the network's devices from the cloud, with the firmware that it recommends for each. If the list was read a few
 * seconds ago, returns that one, unless `query` asks for more or searches.
 */
const fetchNimboDeviceList = async (
  network: NetworkRecord,
  groupId: number,
  query: DeviceListQuery,
): Promise<DeviceList> => {
  const { require_channel, require_sta, searchKey } = query;
  const cache = store.getState().cloudDeviceList.cloudDeviceList;
  const isFresh = cache.nimboGroupId === groupId && (cache.cacheTime ?? 0) + CACHE_MS >= Date.now();
  if (isFresh && !require_channel && !require_sta && !searchKey) {
    return { code: 0, msg: '', deviceList: cache.deviceList as DeviceRecord[] };
  }

  store.dispatch(appActions.clearCloudDeviceList());
  const emptyCache = store.getState().cloudDeviceList;
  const reply = await callInTenant(network, () => readWithVersions(groupId, query));
  if (!reply.success || !reply.list) {
    return { code: reply.code || CLOUD_FAILED, msg: reply.msg, deviceList: [], totalCount: 0 };
  }
  const { list, versions, isUpgradeUnread } = reply;
  const deviceList = list.map((item) => {
    const record = formatDevice(item, null, true);
    record.recommendSoftwareVersion = versions?.get(record.serialNumber) ?? record.recommendSoftwareVersion;
    record.isUpgradeUnread = isUpgradeUnread || undefined;
    return record;
  });
  // The results of a search aren't the whole list. A list is out of date if the cache was cleared while it was read.
  if (deviceList.length && !searchKey && store.getState().cloudDeviceList === emptyCache) {
    store.dispatch(appActions.setCloudDeviceList({ nimboGroupId: groupId, cacheTime: Date.now(), deviceList }));
  }
  return { code: 0, msg: '', deviceList, totalCount: deviceList.length };
};

/**
 * Returns the smart switches and routers, which the main device may not know. If the cloud hears none of the network's
 * devices, it can't tell which switches are off.
 */
const neighborsIn = (deviceList: DeviceRecord[]) => {
  const isAnyOnline = deviceList.some(isOnlineNow);
  return deviceList
    .filter(isWanted({ productType: 'LOQ,GATEWAY' }))
    .map(
      (device): DeviceRecord =>
        isAnyOnline || device.productType !== 'LOQ' ? device : { ...device, onlineStatus: 'UNKNOWN' },
    );
};

export const getDevicesListFromNimbo = async (network: NetworkRecord, query: DeviceListQuery): Promise<DeviceList> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { code: CLOUD_FAILED, msg: I18n.t('utils.notInCloud'), deviceList: [], totalCount: 0 };
  const { code, msg, deviceList: listedDevices } = await fetchNimboDeviceList(network, nimboGroupId, query);
  const deviceList = withoutRemoved(network, listedDevices, code === 0 && !query.searchKey);
  if (code === 0 && !query.searchKey) network.neighbors = neighborsIn(deviceList);
  const wantedDevices = deviceList.filter(isWanted(query)).map((record) => ({ ...record }));
  return { code, msg, deviceList: wantedDevices, totalCount: wantedDevices.length };
};
