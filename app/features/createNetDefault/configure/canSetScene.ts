import { Constant } from '#/core/constants/Constant';
import { judgeNewVersion } from '#/core/helpers/version';
import { isOf } from '#/core/productTypes';
import { settings } from '#/core/settings';
import type { Created } from '#/features/createNet';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

/** Returns whether the device's firmware is of this generation or a newer one. */
const hasFirmware = ({ softwareVersion }: DeviceRecord, generation: number) =>
  judgeNewVersion(softwareVersion, generation);

const MIN_LEADER_GENERATION = 20;
const MIN_ACCESS_POINT_GENERATION = 17;

type Devices = Pick<Created, 'networkData' | 'mainDevice' | 'resultCount' | 'resultDeviceList'>;

/** Returns the gateway or router that leads the network, if other devices are behind it. */
const leader = ({ networkData: { routeDevice }, resultCount }: Devices) =>
  /VU|KOV/.test(routeDevice?.productClass ?? '') && routeDevice?.devMode === 'ROUTER' && resultCount > 1
    ? routeDevice
    : undefined;

/**
 * Returns whether the devices can be set up for a kind of place (an office, a hotel) right after their network was
 * created. That depends on their models and firmware. On site, only the Chinese edition offers it. `isFromAfar`: the
 * phone is elsewhere.
 */
export const canSetScene = (created: Devices, isFromAfar = false): boolean => {
  const { networkData, mainDevice, resultCount, resultDeviceList } = created;
  /** The gateway or router that has other devices behind it. */
  const leadingDevice = leader(created);
  /** A router that had no network before. It can be set up whatever its firmware is. */
  const isNewRouter = !!leadingDevice?.productClass?.includes('KOV') && !networkData.networkToJoin?.isFixed;
  const isLeaderReady = !!leadingDevice && (isNewRouter || hasFirmware(leadingDevice, MIN_LEADER_GENERATION));
  if (isFromAfar) return isLeaderReady;
  if (Constant.isIntlVersion()) return false;
  if (leadingDevice) {
    const excludedModel = settings.gatewayWithoutScenes;
    const isExcluded = !!excludedModel && !!leadingDevice.productClass?.includes(excludedModel);
    const areAccessPointsReady = resultDeviceList.every(
      (device) => device.productType !== 'KIV' || hasFirmware(device, MIN_ACCESS_POINT_GENERATION),
    );
    return isLeaderReady && !isExcluded && areAccessPointsReady;
  }
  // Without a leading device, home routers can't be set up, nor a wireless router alone.
  const { productType } = mainDevice;
  const isLoneWirelessRouter = productType === 'ZOQ' && resultCount === 1;
  return !isOf(productType, 'homeRouter') && !isLoneWirelessRouter;
};

const MIN_GATEWAY_GENERATION = 13;

export const isGatewayTooOld = (mainDevice: DeviceRecord): boolean =>
  !!mainDevice.productClass?.includes('VU') && !hasFirmware(mainDevice, MIN_GATEWAY_GENERATION);
