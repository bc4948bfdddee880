import { Constant } from '#/core/constants/Constant';
import { judgeNewVersion } from '#/core/helpers/version';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { Created } from '../routes';

const isNewer = ({ softwareVersion }: DeviceRecord, generation: number) => judgeNewVersion(softwareVersion, generation);

/** Whether the devices can be set up for a kind of place right after the creation; only installers in China do so. */
export const canSetScene = ({
  networkData: { routeDevice, goesOn },
  mainDevice,
  resultCount,
  resultDeviceList,
}: Pick<Created, 'networkData' | 'mainDevice' | 'resultCount' | 'resultDeviceList'>): boolean => {
  if (Constant.isIntlVersion()) return false;
  const { productClass = '', devMode } = routeDevice ?? {};
  if (routeDevice && /VU|KOV/.test(productClass) && devMode === 'ROUTER' && resultCount > 1) {
    const isReady = (productClass.includes('KOV') && !goesOn?.isFixed) || isNewer(routeDevice, 20);
    return isReady && resultDeviceList.every((device) => device.productType !== 'KIV' || isNewer(device, 17));
  }
  const { productType } = mainDevice;
  return productType !== 'WIM' && productType !== 'PEQ' && !(productType === 'ZOQ' && resultCount === 1);
};

/** The oldest generation of gateways that take such a setup. */
const GENERATION = 13;

export const isGatewayTooOld = (mainDevice: DeviceRecord): boolean =>
  !!mainDevice.productClass?.includes('VU') && !isNewer(mainDevice, GENERATION);
