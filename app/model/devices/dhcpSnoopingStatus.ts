import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { deviceTypeList, switchProductType } from '#/model/catalog/productCatalog';
import type { DeviceItem } from './formatDevice';

type Readiness = { code: 0 | -1 | -2; msg: string; data: DeviceItem[] };

/**
 * Which switches can watch over DHCP. The devices are records from the cloud or a device's own items. Managed switches
 * count only when their serial numbers are given.
 */
export const dhcpSnoopingStatus = (
  devices: DeviceItem[],
  fromNimbo: boolean,
  extraSwitchSns: string[] = [],
): Readiness => {
  const [status, model, type, version] = fromNimbo
    ? ['onlineStatus', 'productClass', 'productType', 'softwareVersion']
    : ['status', 'deviceType', 'product', 'software'];
  const isManaged = (device: DeviceItem) => device[type as string] === switchProductType.SWITCH;
  const candidates = devices.filter(
    (device) =>
      deviceTypeList.LOQ24.includes(`${device[model as string]}`.replace('QK-', '')) ||
      device[type as string] === switchProductType.FEP ||
      (isManaged(device) && extraSwitchSns.includes(`${device.serialNumber}`)),
  );
  const online = candidates.filter((device) => device[status as string] === 'ON');
  if (!online.length) return { code: -1, msg: I18n.t('scene.dhcpSnoopingNoSwitch'), data: [] };
  if (!online.some((device) => isManaged(device) || judgeNewVersion(device[version as string] as string, 2))) {
    return { code: -2, msg: I18n.t('scene.dhcpSnoopingNoDevice'), data: [] };
  }
  return { code: 0, msg: '', data: candidates };
};
