import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { deviceTypeList, switchProductType } from '#/model/catalog/productCatalog';
import type { DeviceItem } from './formatDevice';

/** From this firmware generation on, switches can block foreign DHCP servers. */
const MIN_SWITCH_GENERATION = 2;

type Readiness = { code: 0 | -1 | -2; msg: string; data: DeviceItem[] };

/**
 * Returns all switches that can block foreign DHCP servers, also offline ones, or why the network can't: no such switch
 * is online, or all that are need new firmware. `fromNimbo`: `devices` come from the cloud, whose records have other
 * field names than those of a device. Older managed switches count only if `extraSwitchSns` names them.
 */
export const dhcpSnoopingStatus = (
  devices: DeviceItem[],
  fromNimbo: boolean,
  extraSwitchSns: string[] = [],
): Readiness => {
  const field = fromNimbo
    ? { status: 'onlineStatus', model: 'productClass', type: 'productType', version: 'softwareVersion' }
    : { status: 'status', model: 'deviceType', type: 'product', version: 'software' };
  const isManaged = (device: DeviceItem) => device[field.type] === switchProductType.SWITCH;
  const isCapable = (device: DeviceItem) =>
    deviceTypeList.LOQ24.includes(`${device[field.model]}`.replace('QK-', '')) ||
    device[field.type] === switchProductType.FEP ||
    (isManaged(device) && extraSwitchSns.includes(`${device.serialNumber}`));
  const hasNewFirmware = (device: DeviceItem) =>
    isManaged(device) || judgeNewVersion(device[field.version] as string, MIN_SWITCH_GENERATION);

  const switches = devices.filter(isCapable);
  const onlineSwitches = switches.filter((device) => device[field.status] === 'ON');
  if (!onlineSwitches.length) return { code: -1, msg: I18n.t('scene.dhcpSnoopingNoSwitch'), data: [] };
  if (!onlineSwitches.some(hasNewFirmware)) return { code: -2, msg: I18n.t('scene.dhcpSnoopingNoDevice'), data: [] };
  return { code: 0, msg: '', data: switches };
};
