import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { normalizeDevMode } from '#/core/helpers/devMode';
import {
  type CloudNetwork,
  type CloudRequest,
  type CloudResult,
  cloudCall,
  demand,
  failed,
  failText,
  type GroupId,
  given,
  route,
  send,
} from '#/services/cloud/cloudCall';
import { callInTenant, withTenant } from '#/services/cloud/tenants';

export type CloudDevice = {
  serialNumber: string;
  productType: string;
  productClass: string;
  devMode: string;
  onlineStatus: string;
  commonType?: string;
  softwareVersion?: string;
  aliasName?: string;
  localIp?: string;
  /** "FIT": managed by an access controller. */
  apMode?: string;
};

export type DeviceList = { deviceList: CloudDevice[]; totalCount: number };

export type DeviceQuery = {
  page: number;
  perPage: number;
  /** "ON", "OFF" … */
  status?: string | null;
  /** One or more product types, joined by commas. All if absent. */
  productType?: string;
  productClass?: string;
};

/** What the cloud's answers call a model that it doesn't know. */
const UNKNOWN_CLASS = '未知';

/** Reads a page of a network's devices from the cloud. */
export const fetchOvraappDeviceList = cloudCall(
  ({ nimboGroupId }: CloudNetwork, query: DeviceQuery): CloudRequest<DeviceList> => {
    const { page, perPage, status, productType = 'ALL', productClass } = query;
    return {
      method: 'GET',
      route:
        route`/service/api/maint/ovraapp/devices?group_id=${nimboGroupId}&per_page=${perPage}&page=${page}` +
        given('&status=', status) +
        route`&product_type=${productType || 'ALL'}` +
        (productClass === UNKNOWN_CLASS ? '&product_class=' : given('&product_class=', productClass)) +
        '&access_token=',
      timeout: 30000,
      wait: 35000,
      mayLack: ['deviceList'],
      failure: { code: -1 },
    };
  },
  ({ code, msg, deviceList, totalCount }) =>
    code === 0
      ? {
          code,
          msg,
          deviceList: (deviceList ?? []).map((device) => ({
            ...device,
            devMode: normalizeDevMode(device.productType, device.devMode),
          })),
          totalCount,
        }
      : { code: -1, msg },
);

/** A fit access point as its controller lists it. */
export type FitAp = { name: string; ip: string; mac: string; sn: string; acSn?: string; onlineStatus: string };

type FitApRow = FitAp & Record<string, unknown>;

export type FitApQuery = {
  sn: string;
  page: number;
  pageSize?: number;
  apMac?: string;
  apName?: string;
  apIp?: string;
  onlineStatus?: string | null;
};

/** The access points that a controller manages. Throws if the request fails. */
export const fetchAcFitApList = async ({ sn, page, pageSize = 300, ...filter }: FitApQuery) =>
  send<{ list: FitApRow[]; totalCount: number }>({
    method: 'GET',
    route:
      Urls.nimboPath.getACFitApList +
      route`?sn=${sn}&page_index=${page}&page_size=${pageSize}` +
      given('&ap_mac=', filter.apMac) +
      given('&ap_name=', filter.apName) +
      given('&ap_ip=', filter.apIp) +
      given('&online_status=', filter.onlineStatus) +
      '&access_token=',
    timeout: 8000,
  });

/**
 * Returns all access points that a controller manages, of one state if one is given. An offline controller may refuse
 * to list them: then it returns none, so that the rest of the network still shows.
 */
const readFitAps = async (network: CloudNetwork, controller: CloudDevice, onlineStatus: string | null) => {
  const { serialNumber: sn } = controller;
  const accessPoints: FitApRow[] = [];
  for (let page = 1; ; page++) {
    const { code, msg, list, totalCount } = await withTenant(network, () =>
      fetchAcFitApList({ sn, page, onlineStatus }),
    );
    if (code !== 0 && page === 1 && controller.onlineStatus !== 'ON') return [];
    if (code !== 0) throw new Error(msg);
    accessPoints.push(...(list ?? []));
    if (!list?.length || accessPoints.length >= (totalCount ?? 0)) return accessPoints;
  }
};

/** Returns a fit access point as one of the network's devices. */
const toDevice = (accessPoint: FitApRow): CloudDevice => ({
  // The controller doesn't report the model.
  productClass: 'AP',
  ...accessPoint,
  aliasName: accessPoint.name,
  localIp: accessPoint.ip,
  serialNumber: accessPoint.acSn ?? accessPoint.sn,
  softwareVersion: accessPoint.softVersion as string,
  productType: 'AP',
  apMode: 'FIT',
  devMode: 'AP',
  commonType: 'AP',
});

/**
 * Reads from the cloud the devices of a network with an access controller, including the access points that the
 * controller manages. Changes `query` so that the caller can read further pages with it. Never throws: `success` tells.
 */
export const fetchKUMAACDeviceInfo = async (
  network: CloudNetwork,
  query: { status?: string | null } & Partial<DeviceQuery>,
): Promise<CloudResult<DeviceList>> => {
  const readDevices = (deviceQuery: DeviceQuery) =>
    callInTenant(network, () => fetchOvraappDeviceList(network, deviceQuery));
  try {
    const controllers = await readDevices({ page: 1, perPage: 20, productType: 'AC' });
    if (!controllers.success) return { success: false, msg: controllers.msg };
    // The caller reads further pages with the changed query.
    const queryForAll = Object.assign(query, {
      productType: 'ALL',
      productClass: '',
      perPage: 1000,
      page: 1,
    } satisfies DeviceQuery);
    const allDevices = await readDevices(queryForAll);
    if (!allDevices.success) return { success: false, msg: allDevices.msg };
    const { msg, deviceList = [], totalCount = deviceList.length } = allDevices;

    // The first controller stands in a layer of its own.
    const firstController = deviceList.find(({ productType }) => productType === 'AC');
    const devices = deviceList.map((device) => (device === firstController ? { ...device, devMode: 'AC' } : device));
    const controller = controllers.deviceList?.[0];
    const accessPoints = controller ? await readFitAps(network, controller, query.status ?? null) : [];
    return {
      success: true,
      msg,
      deviceList: [...devices, ...accessPoints.map(toDevice)],
      totalCount: totalCount + accessPoints.length,
    };
  } catch (error) {
    console.log('the devices behind an access controller could not be read', error);
    return failed(error);
  }
};

export type DeviceFilter = { status?: string; productType?: string; groupId?: GroupId };

/** Returns devices without their client counts. */
export const fetchDeviceListNoStaFromNimbo = cloudCall(
  (_network: unknown, data: DeviceFilter, page: number, perPage: number): CloudRequest<DeviceList> => ({
    method: 'POST',
    route: route`/service/api/maint/devices/list?page=${page}&per_page=${perPage}&access_token=`,
    data,
    timeout: 30000,
    wait: 35000,
  }),
);

export const getRecommendUpgradeList = cloudCall(
  (groupId: GroupId): CloudRequest<{ deviceList: { serialNumber: string; recommendSoftwareVersion: string }[] }> => ({
    method: 'GET',
    route: route`/service/api/recommendUpgrade/devices?group_id=${groupId}&page=1&per_page=1000&access_token=`,
    failure: failText('utils.readFail'),
  }),
  ({ code, msg, deviceList }) => ({ code, msg, deviceList: deviceList ?? [] }),
);

/** A device's own record with the main devices of its network. */
export type DeviceInfo = CloudDevice & {
  groupId: number;
  newSwitch: boolean;
  currentDeviceMaster: string;
  ovraMasters: Pick<CloudDevice, 'serialNumber' | 'productType' | 'productClass' | 'onlineStatus'>[];
};

export const deviceInfo = (sn: string): CloudRequest<DeviceInfo> => ({
  method: 'GET',
  route: route`/service/api/maint/device/${sn}?access_token=`,
});

export const getMasterDev = cloudCall(deviceInfo, (result) => ({ result }));
export const getDeviceInfoFromNimbo = cloudCall((sn: string) => ({ ...deviceInfo(sn), failure: { code: -1 } }));

export type NewDevice = {
  deviceSn: string;
  deviceName?: string;
  deviceType?: string;
  deviceModel?: string;
  deviceMac?: string;
  userName?: string;
  /** The device's management password, for devices that the cloud has to log in to. */
  password?: string;
};

/** A new device, as the cloud's two services for adding one want it. */
type AddedDevice = {
  sn: string;
  groupId: GroupId;
  hostname?: string;
  type?: string;
  productClass?: string;
  mac?: string;
};
type AddedDeviceWithPassword = {
  sn: string;
  groupId: GroupId;
  name: string;
  productType?: string;
  userName: string;
  userPassword?: string;
};

/**
 * Adds a device to a network in the cloud, without its password: the cloud doesn't have to sign in to this kind of
 * device.
 */
const addPlain = cloudCall(
  ({ nimboGroupId }: CloudNetwork, device: NewDevice, source: string) => ({
    via: 'direct',
    method: 'POST',
    route: Urls.nimboPath.addDevice(source),
    data: {
      sn: device.deviceSn,
      hostname: device.deviceName,
      type: device.deviceType,
      productClass: device.deviceModel ?? '',
      mac: device.deviceMac ?? '',
      groupId: nimboGroupId,
    } satisfies AddedDevice,
  }),
  ({ code }) => ({ code }),
);

const addWithPassword = cloudCall(({ nimboGroupId }: CloudNetwork, device: NewDevice, source: string) => ({
  method: 'POST',
  route: Urls.nimboPath.addDeviceWithPassword(source),
  data: {
    sn: device.deviceSn,
    name: device.deviceName ?? '',
    productType: device.deviceType,
    groupId: nimboGroupId,
    userName: device.userName ?? DEVICE_ADMIN_USER,
    userPassword: device.password,
  } satisfies AddedDeviceWithPassword,
  timeout: 15000,
  wait: 15000,
}));

/** Adds a device by its serial number, scanned ("qrcode") or typed in ("handy"). */
export const addDeviceToNet = (network: CloudNetwork, device: NewDevice, source: 'qrcode' | 'handy' = 'qrcode') =>
  (device.password ? addWithPassword : addPlain)(network, device, source);

/** Removes devices from their networks. Throws with the cloud's message if it refuses. */
export const _deleteDevFromNimbo = async (snList: string[]): Promise<0> => {
  await demand({ method: 'DELETE', route: route`/service/api/plan/building/devices?sn_list=${snList}&access_token=` });
  return 0;
};
