import { normalizeDevMode } from '#/core/helpers/devMode';
import { judgeNewVersion } from '#/core/helpers/version';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { getHomeBridge2GMac, getHomeBridge5GMac } from '#/model/catalog/radioMacs';
import type { DeviceRecord } from './DeviceRecord';

/** A device as the cloud or another device describes it. The names of the fields depend on the source. */
export type DeviceItem = Record<string, unknown>;

const text = (value: unknown): string => (typeof value === 'string' ? value : '');
const withoutPrefix = (model: unknown): string => text(model).replace('QK-', '');

/** Converts an entry of the main device's list of devices around it to a device record. */
const recordOfNeighbor = (item: DeviceItem): DeviceRecord => {
  const productClass = withoutPrefix(text(item.deviceType).toUpperCase());
  const productType = /KOV|VU/.test(productClass) ? 'GATEWAY' : text(item.product).toUpperCase();
  return {
    onlineStatus: 'ON',
    mac: item.devMac as string,
    serialNumber: item.devSN as string,
    localIp: item.ip as string,
    productClass,
    softwareVersion: item.software as string,
    ...item,
    productType,
    devMode: normalizeDevMode(productType, item.forwardMode),
    aliasName: item.hostName as string,
  };
};

/**
 * Converts an entry of the main device's list of access points, or what a device says about itself, to a device record.
 */
const recordOfLocalItem = (item: DeviceItem): DeviceRecord => {
  const productType = text(item.product).toUpperCase();
  const isRelay = item.relayMode && item.relayMode !== 'none';
  const devMode = normalizeDevMode(productType, isRelay ? item.relayMode : item.forwardMode);
  const [model, mac] = [text(item.deviceType), text(item.mac)];
  const isHomeBridge = devMode === 'wirelessBridge' && productType === 'WIM';
  return {
    serialNumber: item.serialNumber as string,
    aliasName: item.hostName as string,
    productType,
    productClass: item.deviceType as string,
    localIp: item.ip as string,
    hardwareVersion: item.hardware as string,
    softwareVersion: item.software as string,
    onlineStatus: item.status === 'NEVER_ON' ? 'NEVER_ONLINE' : (item.status as string),
    commonType: getCommonType(productType),
    devMode,
    ...(isHomeBridge &&
      ({
        g2Bssid: getHomeBridge2GMac(model, mac),
        g5Bssid: getHomeBridge5GMac(model, mac),
      } satisfies Partial<DeviceRecord>)),
    ...item,
  };
};

/** Firmware of the generations 17 to 19 reports a wrong mode. The main device's mode corrects it. */
const correctedModeOf = (record: DeviceRecord, master: DeviceRecord): string => {
  const { devMode, productType, softwareVersion } = record;
  if (!judgeNewVersion(softwareVersion, 17) || judgeNewVersion(softwareVersion, 20)) return devMode;
  if (record.serialNumber !== master.serialNumber) return productType === 'ZOQ' ? 'AP' : devMode;
  if (master.devMode === 'AC') return 'AC';
  if (master.devMode === 'ROUTER' && getCommonType(productType) === 'AP') return 'ROUTER';
  return (productType === 'ZOQ' && master.devMode) || devMode;
};

/** Makes a record of an item from any source. `master`: the network's main device, if it is known. */
export const formatDevice = (item: DeviceItem, master?: DeviceRecord | null, fromNimboList = false): DeviceRecord => {
  if (fromNimboList) {
    return { ...item, devMode: normalizeDevMode(item.productType, item.devMode) } as DeviceRecord;
  }
  const record = item.devSN ? recordOfNeighbor(item) : recordOfLocalItem(item);
  if (master) record.devMode = correctedModeOf(record, master);
  return record;
};
