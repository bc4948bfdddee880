import { judgeNewVersion, judgeNewVersionRealse } from '#/core/helpers/version';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { askByRelay } from '#/model/cloud/relay';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { detectNetExistSwitchDevice } from '#/services/device/switchProbe';
import { findUpgradeOnce } from './local/firmwareCatalogue';

const LISTS_SWITCHES_SINCE_BUILD = 16;
const LISTS_SWITCHES_SINCE_RELEASE = '06181507';

const listsSwitches = ({ productClass, softwareVersion }: DeviceRecord) =>
  judgeNewVersion(softwareVersion, LISTS_SWITCHES_SINCE_BUILD) &&
  (!productClass.includes(WIRELESS_ROUTER_GATEWAY_MODEL) ||
    judgeNewVersionRealse(softwareVersion, LISTS_SWITCHES_SINCE_RELEASE));

/**
 * Returns the shell command by which a device asks whether a switch is there. Switches answer at a fixed address; to
 * reach it, the device takes a second address, and gives that up in any case.
 */
const commandAt = (bridge: 'br-lan' | 'br-wan') =>
  [
    `if [ -n "$(ip addr show ${bridge} |grep 10.44.77.100)" ];`,
    `then ip addr del 10.44.77.100/24 dev ${bridge} 2>/dev/null; fi`,
    `&& ip addr add 10.44.77.100/24 dev ${bridge} 2>/dev/null`,
    `&& dev_sta get -m neighborReachable '{"ip":"10.44.77.200"}';`,
    `ip addr del 10.44.77.100/24 dev ${bridge} 2>/dev/null`,
  ].join(' ');

/** Has the main device look for a switch, through the cloud. */
const findSwitchByCloud = async (network: NetworkRecord, { serialNumber, productClass }: DeviceRecord) => {
  const command = commandAt(productClass.includes('VU') ? 'br-lan' : 'br-wan');
  const [answer] = await askByRelay(network, serialNumber, [command]).catch(() => []);
  return answer?.rsp?.connected === 'true';
};

/**
 * Returns whether the network has a smart switch that its main device doesn't list, because its firmware is too old.
 * Returns false if there is no newer firmware for the main device.
 */
export const findHiddenSwitch = async (network: NetworkRecord, fromNimbo: boolean): Promise<boolean> => {
  const masters = network.masterList ?? [];
  const currentDevices = fromNimbo ? masters.filter(isOnlineNow) : masters;
  const mainDevice = currentDevices.find(({ productClass }) => productClass.includes('VU')) ?? currentDevices[0];
  if (!mainDevice?.serialNumber || !/VU|KIV/.test(mainDevice.productClass) || listsSwitches(mainDevice)) return false;
  const { serialNumber, productClass, hardwareVersion, softwareVersion } = mainDevice;
  if (!(await findUpgradeOnce(productClass, hardwareVersion, softwareVersion)).needUpgrade) return false;
  if (fromNimbo) return findSwitchByCloud(network, mainDevice);
  const { kestroUserToken, mainDeviceUrl } = network;
  return (await detectNetExistSwitchDevice(kestroUserToken, serialNumber, productClass, mainDeviceUrl))
    .existSwitchDevice;
};
