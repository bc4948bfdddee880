import { Constant } from '#/core/constants/Constant';
import { judgeNewVersion } from '#/core/helpers/version';
import { settings } from '#/core/settings';
import type { Created } from '#/features/createNet';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

const isNewer = ({ softwareVersion }: DeviceRecord, generation: number) => judgeNewVersion(softwareVersion, generation);

type Devices = Pick<Created, 'networkData' | 'mainDevice' | 'resultCount' | 'resultDeviceList'>;

/** Returns the gateway or router that leads the network, if other devices are behind it. */
const leader = ({ networkData: { routeDevice }, resultCount }: Devices) =>
  /VU|KOV/.test(routeDevice?.productClass ?? '') && routeDevice?.devMode === 'ROUTER' && resultCount > 1
    ? routeDevice
    : undefined;

/** Whether the devices can be set up for a kind of place right after the creation; only installers in China do so. */
export const canSetScene = (created: Devices, isFromAfar = false): boolean => {
  const { networkData, mainDevice, resultCount, resultDeviceList } = created;
  const router = leader(created);
  const isReady =
    !!router && ((router.productClass?.includes('KOV') && !networkData.networkToJoin?.isFixed) || isNewer(router, 20));
  if (isFromAfar) return isReady;
  if (Constant.isIntlVersion()) return false;
  if (router) {
    const without = settings.gatewayWithoutScenes;
    const isKept = !!without && !!router.productClass?.includes(without);
    return (
      isReady && !isKept && resultDeviceList.every((device) => device.productType !== 'KIV' || isNewer(device, 17))
    );
  }
  const { productType } = mainDevice;
  return productType !== 'WIM' && productType !== 'PEQ' && !(productType === 'ZOQ' && resultCount === 1);
};

const MIN_GATEWAY_GENERATION = 13;

export const isGatewayTooOld = (mainDevice: DeviceRecord): boolean =>
  !!mainDevice.productClass?.includes('VU') && !isNewer(mainDevice, MIN_GATEWAY_GENERATION);
