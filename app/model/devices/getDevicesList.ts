import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { WrongPassword } from '#/model/onSite/deviceAccess';
import { openUnasked } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { modesOf } from '#/model/topology/layers';
import { wifi } from '#/platform/wifi';
import { fetchKUMAACDeviceInfo, getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import { getDirectConnectApInfo } from '#/services/device/directConnect';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { getDevicesListFromNimbo } from './cloudDevices';
import type { DeviceList, DeviceListQuery } from './DeviceListQuery';
import type { DeviceRecord } from './DeviceRecord';
import { getDeviceBylayer, isWanted } from './deviceFilters';
import { formatDevice } from './formatDevice';
import { findLocalDevice, getDevicesListFromLocal } from './localDevices';
import { withoutRemoved } from './removedDevices';
import { noteStates } from './sentAway';

const NOT_FOUND = 1002;
const DIRECT_DEVICE_TIMEOUT_MS = 2000;
const WRONG_PASSWORD_CODE = -2;

type DeviceInfo = { success: boolean; msg: string } & DeviceRecord;
/** `data`: the device, if one was asked for by its serial number. */
export type DeviceListResult = Omit<DeviceList, 'code'> & { code?: number; success: boolean; data?: DeviceInfo };

/**
 * Reads one device of the network, through the cloud (`fromNimbo`) or from the main device. `code` is 0 if it was
 * found, else 1002. `isRefused`: the cloud has answered, but doesn't show the device to this user.
 */
export const getDeviceInfo = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  sn: string,
  master?: DeviceRecord,
): Promise<{ code: number; msg: string; data?: DeviceInfo; isRefused?: boolean }> => {
  if (fromNimbo) {
    const reply = await callInTenant(network, () => getDeviceInfoFromNimbo(sn));
    const { success, msg } = reply;
    // An incomplete answer doesn't even say that the device is offline.
    if (success && !('serialNumber' in reply)) return { code: NOT_FOUND, msg: I18n.t('cloudCommon.noList') };
    const data = { ...formatDevice(reply, master), success, msg };
    if (success) return { code: 0, msg, data };
    return { code: NOT_FOUND, msg, data, isRefused: Number(reply.code) > 0 };
  }
  const { msg, device } = await findLocalDevice(network, sn, master);
  return device ? { code: 0, msg, data: { success: true, msg, ...device } } : { code: NOT_FOUND, msg };
};

/** Keeps only the devices of the layer that the query asks for. */
const filterByLayer = (list: DeviceList, { workRole, status, productClass }: DeviceListQuery): DeviceList => {
  if (!workRole || !list.deviceList.length) return list;
  const deviceList = modesOf(workRole).flatMap((mode) => getDeviceBylayer(list.deviceList, mode, status, productClass));
  return { ...list, deviceList, totalCount: deviceList.length };
};

/**
 * Returns the serial number of the device that the phone is joined to, or undefined if it can't be asked. On other
 * Wi-Fis another network's device may have its address. On its way through the building the phone joins the next
 * device, which may have another password, so refused passwords are kept for each BSSID.
 */
const getDirectSn = async (network: NetworkRecord) => {
  if (network.mainDeviceUrl || !(await checkWifiConnect(network.ssidList, network.mainSsid)).success) return undefined;
  const bssid = await wifi.getBSSID().catch(() => network.lnid);
  return openUnasked(network, `joined to ${bssid}`, async (kestroPassword) => {
    const { code, msg, apInfo } = await getDirectConnectApInfo({ ...network, kestroPassword });
    if (code === WRONG_PASSWORD_CODE) throw new WrongPassword(msg);
    return apInfo?.serial_num ?? '';
  });
};

/** Reads the list from the main device, and marks the device that the phone is joined to if that one answers soon. */
const readLocal = async (network: NetworkRecord, query: DeviceListQuery, master?: DeviceRecord) => {
  const directSnPromise = getDirectSn(network);
  const list = await getDevicesListFromLocal(network, query, master);
  const directSn = await Promise.race([directSnPromise, commonDelay(DIRECT_DEVICE_TIMEOUT_MS)]);
  const directDevice = list.deviceList.find(({ serialNumber }) => serialNumber === directSn);
  if (directDevice) directDevice.isDirect = true;
  return list;
};

/**
 * Reads the devices of a network that has nothing but an access controller. The cloud gives this list only as a whole.
 */
const readAtController = async (network: NetworkRecord, query: DeviceListQuery): Promise<DeviceListResult> => {
  const { success, msg, deviceList: allDevices = [] } = await fetchKUMAACDeviceInfo(network, {});
  const deviceList = withoutRemoved(network, allDevices, success).filter(isWanted(query));
  const list = { code: success ? 0 : -1, msg, deviceList, totalCount: deviceList.length };
  return { ...filterByLayer(list, query), success };
};

const readList = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  query: DeviceListQuery,
): Promise<DeviceListResult> => {
  if (network.businessType === 'AC') return readAtController(network, query);
  const master = network.masterList?.[0];
  if (query.sn) {
    const deviceInfo = await getDeviceInfo(network, fromNimbo, query.sn, master);
    return { ...deviceInfo, success: deviceInfo.code === 0, deviceList: [] };
  }
  const list = await (fromNimbo ? getDevicesListFromNimbo(network, query) : readLocal(network, query, master));
  return { ...filterByLayer(list, query), success: list.code === 0 };
};

/** The network's devices, from the cloud or from its main device. Never fails: look at `success`. */
export const getDevicesList = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  query: DeviceListQuery = {},
): Promise<DeviceListResult> => {
  const startedAt = Date.now();
  const result = await readList(network, fromNimbo, query);
  const { success, msg, deviceList } = result;
  noteStates(deviceList);
  console.log('device list', { query, fromNimbo, success, msg, count: deviceList.length, ms: Date.now() - startedAt });
  return result;
};
