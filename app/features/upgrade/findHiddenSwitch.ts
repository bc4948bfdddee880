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

/** Switches answer at a fixed address. To reach it, the device takes a second address, and gives that up in any case. */
const question = (bridge: 'br-lan' | 'br-wan') =>
  [
    `if [ -n "$(ip addr show ${bridge} |grep 10.44.77.100)" ];`,
    `then ip addr del 10.44.77.100/24 dev ${bridge} 2>/dev/null; fi`,
    `&& ip addr add 10.44.77.100/24 dev ${bridge} 2>/dev/null`,
    `&& dev_sta get -m neighborReachable '{"ip":"10.44.77.200"}';`,
    `ip addr del 10.44.77.100/24 dev ${bridge} 2>/dev/null`,
  ].join(' ');

const askInCloud = async (network: NetworkRecord, { serialNumber, productClass }: DeviceRecord) => {
  const line = question(productClass.includes('VU') ? 'br-lan' : 'br-wan');
  const [answer] = await askByRelay(network, serialNumber, [line]).catch(() => []);
  return answer?.rsp?.connected === 'true';
};

/** Whether the network has a smart switch that its main device doesn't list, because its firmware is too old. */
export const findHiddenSwitch = async (network: NetworkRecord, fromNimbo: boolean): Promise<boolean> => {
  const masters = network.masterList ?? [];
  const currentDevices = fromNimbo ? masters.filter(isOnlineNow) : masters;
  const main = currentDevices.find(({ productClass }) => productClass.includes('VU')) ?? currentDevices[0];
  if (!main?.serialNumber || !/VU|KIV/.test(main.productClass) || listsSwitches(main)) return false;
  const { serialNumber, productClass, hardwareVersion, softwareVersion } = main;
  if (!(await findUpgradeOnce(productClass, hardwareVersion, softwareVersion)).needUpgrade) return false;
  if (fromNimbo) return askInCloud(network, main);
  const { kestroUserToken, mainDeviceUrl } = network;
  return (await detectNetExistSwitchDevice(kestroUserToken, serialNumber, productClass, mainDeviceUrl))
    .existSwitchDevice;
};
