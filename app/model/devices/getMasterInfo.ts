import { normalizeDevMode } from '#/core/helpers/devMode';
import { withTimeout } from '#/core/helpers/time';
import { byTypeOrder, isOf } from '#/core/productTypes';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { leaderOf, otherMasters } from '#/model/devices/leader';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { getNetworkMasters } from '#/services/cloud/webTunnels';
import { errorMessage } from '#/services/device/DeviceError';
import { mainDevice } from '#/services/device/deviceNetwork';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import type { DeviceRecord } from './DeviceRecord';
import { onlineFirst } from './deviceFilters';

type Masters = Required<Pick<NetworkRecord, 'masterList' | 'mainDeviceSn' | 'mainProductClass' | 'mainProductType'>>;
type MasterInfo = ({ success: true; msg: string } & Masters) | { success: false; msg: string };

/** Returns the main devices; the first one leads the network while it is online. */
const masterInfoOf = (masterList: DeviceRecord[]): MasterInfo => {
  const leader = isOnlineNow(masterList[0]) ? masterList[0] : undefined;
  return {
    success: true,
    msg: '',
    masterList,
    mainDeviceSn: leader?.serialNumber ?? '',
    mainProductClass: leader?.productClass ?? '',
    mainProductType: leader?.productType ?? '',
  };
};

const readFromCloud = async (network: NetworkRecord): Promise<MasterInfo> => {
  const reply = await callInTenant(network, () => getNetworkMasters(network));
  // An answer without main devices says nothing about the network.
  if (!reply.success || !reply.deviceList) return { success: false, msg: reply.msg || I18n.t('utils.getFail') };
  const masters = reply.deviceList.map((device) => ({
    ...device,
    devMode: normalizeDevMode(device.productType, device.devMode),
  }));
  return masterInfoOf(masters.sort((a, b) => onlineFirst(a, b) || byTypeOrder(a, b)));
};

/** Reads on site what the main device says about itself. Never throws: `success` tells. */
const readFromDevice = async (network: NetworkRecord): Promise<MasterInfo> => {
  const { host, sid } = mainDevice(network);
  try {
    const info = await kestroSysinfoUrl(host, sid);
    return masterInfoOf([
      {
        serialNumber: info.serial_num ?? '',
        productType: info.productType,
        productClass: info.product_class ?? '',
        devMode: normalizeDevMode(info.productType, info.forwardMode),
        onlineStatus: 'ON',
        mac: info.sys_mac,
        hardwareVersion: info.hardware_version,
        softwareVersion: info.software_version,
      },
    ]);
  } catch (error) {
    return { success: false, msg: errorMessage(error) };
  }
};

/** The network's main devices, online ones first, from the cloud or from the main device itself. */
export const getMasterInfo = (network: NetworkRecord, fromNimbo: boolean): Promise<MasterInfo> =>
  fromNimbo ? readFromCloud(network) : readFromDevice(network);

/** On site there may be no Internet, and a device may restart. */
const ANSWER_TIMEOUT_MS = 2000;

const waitBriefly = <T>(answer: Promise<T>) => withTimeout(answer, ANSWER_TIMEOUT_MS).catch(() => undefined);

/**
 * Keeps on the record which main devices the cloud lists: on site each of them names only itself. Returns whether the
 * cloud has answered in time. A later answer is kept, too.
 */
export const learnMasters = async (network: NetworkRecord): Promise<boolean> => {
  if (!network.nimboGroupId || !store.getState().app.nimboAuth) return false;
  const learn = async () => {
    const info = await readFromCloud(network);
    if (info.success) network.mastersInCloud = info.masterList;
    return info.success;
  };
  return !!(await waitBriefly(learn()));
};

/**
 * Returns whether the cloud's settings for the project, such as speed limits, apply to the devices that the phone
 * reaches. On site, these may be a part of the project with its own main device, Wi-Fis and addresses: the settings
 * apply only to the part of the leading main device. Throws if the phone reaches a home router, and the cloud has never
 * said which device leads the project.
 */
export const hasCloudSettings = async (network: NetworkRecord, fromNimbo: boolean): Promise<boolean> => {
  if (!network.nimboGroupId) return false;
  if (fromNimbo) return true;
  // The phone may have come to another place since the page was opened.
  const [deviceAnswer] = await Promise.all([waitBriefly(readFromDevice(network)), learnMasters(network)]);
  const { mainDeviceSn, mainProductType = '' } = deviceAnswer?.success ? deviceAnswer : network;
  const isHomeRouter = isOf(mainProductType, 'homeRouter');
  const { mastersInCloud } = network;
  // A home router may lead the project, or only its own part beside a gateway.
  if (isHomeRouter && !mastersInCloud) throw new Error(tryLater());
  const leader = leaderOf({ mastersInCloud });
  // A main device that the cloud doesn't list, such as a switch, belongs to the leading one's part.
  const isListed = mastersInCloud?.some(({ serialNumber }) => serialNumber === mainDeviceSn);
  if (!leader || !isListed) return true;
  if (isHomeRouter) return leader.serialNumber === mainDeviceSn;
  // While the leading device is offline, its part follows this one.
  return !otherMasters({ ...network, mainDeviceSn }).includes(leader);
};
