import { Constant } from '#/core/constants/Constant';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { judgeNewVersion } from '#/core/helpers/version';
import { push } from '#/core/navigation';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import {
  hasPortTab,
  isKumaAC,
  isKumaAp,
  isKumaFitAP,
  isKumaKov,
  isKumaSwitch,
  isKumaVU,
} from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

/** The parameters of all device pages. */
export type DevicePage = NetworkTarget & {
  item: DeviceRecord;
  localOnly?: boolean;
  info?: object | null;
  /** The device's place or serial number in the opener's list. */
  index?: number | string;
  /** Called after the device was renamed. */
  cb?: ((name: string, index?: number | string) => void) | null;
  /** Called after the device was removed. */
  parentRefresh?: (() => void) | null;
  updateProjectSta?: unknown;
  other?: unknown[];
};

/** From this firmware release on, gateways can be shown on their own page. */
const FIRST_WITH_PAGE = 16;

/**
 * Returns the name of the page for gateways and routers. Returns false for other devices, and if that page can't show
 * the device now: it doesn't work as a router, has old firmware, or is offline. On site (not `fromNimbo`), most pages
 * open for an offline device, too.
 */
const gatewayPage = (device: DeviceRecord, fromNimbo: boolean) => {
  const { devType, deviceTypeName, softwareT, online } = transformDeviceInfo(device, fromNimbo);
  const { devMode } = device;
  const isRecent = judgeNewVersion(softwareT, FIRST_WITH_PAGE);
  const isReachable = !fromNimbo || online === 'ON';
  const type = devType.toUpperCase();
  // Home routers.
  if (type === 'PEQ' || type === 'WIM') return devMode === 'ROUTER' && isReachable && 'VuDetailInfo';
  // Gateways.
  if (type === 'VUX' || type === 'ZOQ') {
    if (deviceTypeName.includes(WIRELESS_ROUTER_GATEWAY_MODEL)) {
      return devMode === 'ROUTER' && isRecent && 'VuDetailInfo';
    }
    return devMode !== 'AC' && isReachable && (!fromNimbo || isRecent) && 'VuDetailInfo';
  }
  // Routers that are configured by command lines.
  return isKumaKov(device.productClass, device.softwareVersion) && online === 'ON' && 'KovDetailInfo';
};

/**
 * Returns the page that shows an enterprise device from the cloud's data, or false. Only the international edition has
 * these pages.
 */
const cloudPage = ({ productType, productClass, softwareVersion, apMode }: DeviceRecord, fromNimbo: boolean) => {
  if (isKumaAp(productType, softwareVersion, apMode)) return 'DevDetailInfoEn';
  if (isKumaVU(productType, softwareVersion)) {
    return !fromNimbo && hasPortTab(productClass) ? 'KovDetailInfo' : 'DevDetailInfoVUEn';
  }
  if (isKumaAC(productType, softwareVersion)) return 'DevDetailInfoACEn';
  if (isKumaSwitch(productType, softwareVersion)) return 'DevDetailInfoSwitchEn';
  return isKumaFitAP(productType, apMode) && 'FitAPDetailInfoEn';
};

/** Returns the name of the device's page. */
export const pageOf = (device: DeviceRecord, fromNimbo: boolean) =>
  Constant.isHomeApp()
    ? 'WimDetailInfo'
    : (Constant.isIntlVersion() && cloudPage(device, fromNimbo)) || gatewayPage(device, fromNimbo) || 'DevDetailInfo';

/** The same for an opener, with an entry in the log. */
export const navigationToGetRoute = async (network: NetworkRecord, device: DeviceRecord, fromNimbo: boolean) => {
  const route = pageOf(device, fromNimbo);
  const { serialNumber, productType } = device;
  console.log('device page', { route, gateway: network.routerQOSn, serialNumber, productType });
  return route;
};

/**
 * Opens a device's page on top of the present one. `info`, `index` and `updateProjectSta` are handed to it.
 * `parentRefresh`: called after the device was removed. `cb`: called after it was renamed. Further arguments are passed
 * on as `other`.
 */
export const navigationToDevDetail = async (
  network: NetworkRecord,
  item: DeviceRecord,
  fromNimbo: boolean,
  info?: DevicePage['info'],
  _navigation?: unknown,
  index?: DevicePage['index'],
  parentRefresh: DevicePage['parentRefresh'] = null,
  cb: DevicePage['cb'] = null,
  updateProjectSta: unknown = null,
  ...other: unknown[]
): Promise<void> => {
  const route = await navigationToGetRoute(network, item, fromNimbo);
  const page = { network, fromNimbo, item, info, localOnly: !fromNimbo, index, parentRefresh, cb };
  push(route, { ...page, updateProjectSta, other });
};
