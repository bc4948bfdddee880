import { Errorcode } from '#/core/constants/Errorcode';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { type StopFlag, withTimeout } from '#/core/helpers/time';
import { judgeNewVersion } from '#/core/helpers/version';
import type { ConflictDevice } from '#/model/conflict/ConflictDevice';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { formatDevice } from '#/model/devices/formatDevice';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { addDeviceToLayer } from '#/model/topology/layers';
import { errorMessage, hasSessionEnded } from '#/services/device/DeviceError';
import { fetchLoqDeviceListFromKestroUrl } from '#/services/device/deviceLists';
import { kestroGetNetworkId, type NetworkIdentity } from '#/services/device/enrolment';
import { kestroLoginDev } from '#/services/device/login';
import { kestroNeighborUrl, type Neighbor } from '#/services/device/neighbors';
import { kestroGetWirelessUrl, type WirelessConfig } from '#/services/device/wireless';
import { RequestError, UNREADABLE_ANSWER } from '#/services/RequestError';
import type { DiscoveryFailure, FailedDiscovery } from './types';

export const CREATION_FAILED = 1001;

export const failure = (error: DiscoveryFailure, errorCodeString: string): FailedDiscovery => ({
  code: CREATION_FAILED,
  error,
  errorCodeString,
});

const LOGIN_TIMEOUT_MS = 30000;
/** So many that the timeout comes first, unless each attempt fails at once. */
const MAX_LOGIN_ATTEMPTS = 50;
const SINGLE_DEVICE_SSID = '@Tolvar-s';

/**
 * Signs in to the device whose Wi-Fi, `ssidName`, the phone is on. Returns the session, or a failure with a text for
 * the user.
 */
export const loginNewDevice = async (
  kestroAddress: string,
  kestroPassword: string,
  ssidName: string,
): Promise<{ code: 0; kestroSid: string } | FailedDiscovery> => {
  const stopFlag: StopFlag = { stop: false };
  try {
    const login = kestroLoginDev(kestroAddress, DEVICE_ADMIN_USER, kestroPassword, MAX_LOGIN_ATTEMPTS, stopFlag);
    const kestroSid = await withTimeout(login, LOGIN_TIMEOUT_MS, stopFlag);
    return kestroSid ? { code: 0, kestroSid } : failure('kestroPasswordError', '');
  } catch (error) {
    // Connections that fail at once use up the attempts before the time is over.
    const isUnreachable = error instanceof RequestError && (error.kind === 'offline' || error.kind === 'timeout');
    if (stopFlag.stop || isUnreachable) {
      return ssidName.includes(SINGLE_DEVICE_SSID)
        ? failure('kestroTimeoutErrorS', Errorcode.fxsb_loginTimeoutS.showmsg)
        : failure('kestroTimeoutError', Errorcode.fxsb_loginTimeout.showmsg);
    }
    // Devices answer a wrong password like an ended session. Their text says how many attempts are left, or how long
    // they are locked.
    if (hasSessionEnded(error)) return failure('kestroPasswordError', errorMessage(error));
    if (error instanceof RequestError && error.code === UNREADABLE_ANSWER) {
      return failure('oldDeviceError', Errorcode.fxsb_oldDevice.showmsg);
    }
    return failure('kestroPostError', Errorcode.fxsb_loginPostError.showmsg);
  }
};

type FactoryStatus =
  | { code: 0; msg: ''; isNewNetwork: boolean; networkInfo: NetworkIdentity }
  | { code: number; msg: string; networkInfo?: undefined };

/** Whether the device belongs to a network, and to which. */
export const getFactoryStatus = async (kestroAddress: string, kestroSid: string): Promise<FactoryStatus> => {
  const { code, data, isUnanswered } = await kestroGetNetworkId(kestroAddress, kestroSid, true);
  if (code === 0 && data?.networkId !== undefined)
    return { code, msg: '', isNewNetwork: `${data.networkId}` === '0', networkInfo: { ...data } };
  const { fxsb_networkId2PostError, fxsb_networkId2PostResultError } = Errorcode;
  const { showmsg } = isUnanswered ? fxsb_networkId2PostError : fxsb_networkId2PostResultError;
  return { code: CREATION_FAILED, msg: showmsg };
};

type Wireless =
  { code: 0; msg: ''; wirelessInfo: WirelessConfig } | { code: number; msg: string; wirelessInfo?: undefined };

export const getNewNetworkWireless = async (kestroAddress: string, kestroSid: string): Promise<Wireless> => {
  try {
    const wirelessInfo = await kestroGetWirelessUrl(kestroAddress, kestroSid);
    if (wirelessInfo.ssidList) return { code: 0, msg: '', wirelessInfo: { ...wirelessInfo } };
    return { code: CREATION_FAILED, msg: Errorcode.fxsb_wirelessPostResultError.showmsg };
  } catch {
    return { code: CREATION_FAILED, msg: Errorcode.fxsb_wirelessPostError.showmsg };
  }
};

type NeighborSearch = {
  code: number;
  msg?: string;
  errorCodeString?: string;
  /** Devices of other networks. */
  conflictList?: ConflictDevice[];
  configlictCount?: number;
  /** Devices of the network that the new devices join. */
  oldDeviceList?: DeviceRecord[];
};

const MIN_GATEWAY_GENERATION = 20;

/** Whether the main device and its neighbour, an older gateway and a controller, would both lead the network. */
const wouldBothLead = (main: DeviceRecord | undefined, neighbor: Neighbor, networkId: string) => {
  if (!main || `${neighbor.networkId}` !== networkId) return false;
  const isOld = (softwareVersion: string | undefined) => !judgeNewVersion(softwareVersion, MIN_GATEWAY_GENERATION);
  const isMainGateway = main.productClass.includes('VU') && neighbor.product === 'DUX';
  if (isMainGateway && isOld(main.softwareVersion)) return true;
  const isMainController = main.productClass.includes('HOV') && neighbor.deviceType.includes('VU');
  return isMainController && isOld(neighbor.software);
};

/**
 * Finds the devices around the new ones that belong to other networks, and returns them as conflicts. If the new ones
 * are to join the network `oldNetworkId` (`isAddToOldKovDevice`), its devices are no conflicts: they are returned as
 * `oldDeviceList`, and added to the layers of `networkData`. Returns a failure if two devices would both lead the
 * network.
 */
export const getNeighborConflicts = async (
  kestroAddress: string,
  newNetworkId: string,
  kestroSid: string,
  networkData: Pick<NetworkRecord, 'masterList' | 'productTypeCountList' | 'layers'>,
  isAddToOldKovDevice: boolean,
  oldNetworkId?: string,
): Promise<NeighborSearch> => {
  const conflictList: ConflictDevice[] = [];
  const oldDeviceList: DeviceRecord[] = [];
  const { masterList, productTypeCountList = [], layers = [] } = networkData;

  /** Adds a device to the conflicts or, if it is in the network that the new ones join, to that network's devices. */
  const addDevice = (conflictDevice: ConflictDevice, reportedDevice: object) => {
    const joinsItsNetwork = isAddToOldKovDevice && `${conflictDevice.networkId}` === oldNetworkId;
    if (!joinsItsNetwork) {
      conflictList.push(conflictDevice);
      return;
    }
    const device = formatDevice({ ...reportedDevice });
    oldDeviceList.push(device);
    addDeviceToLayer(productTypeCountList, device, true, layers);
  };

  try {
    const { neighbor: neighbors = [] } = await kestroNeighborUrl(kestroAddress, kestroSid, false);
    for (const neighbor of neighbors) {
      const { deviceType, devSN: sn, devMac: mac, networkName, networkId, ip } = neighbor;
      if (sn && `${networkId}` !== newNetworkId) {
        addDevice({ deviceType, sn, mac, networkName, networkId, toNetworkId: newNetworkId, ip }, neighbor);
      }
      if (wouldBothLead(masterList?.[0], neighbor, newNetworkId)) {
        const { code, showmsg } = Errorcode.fxsb_hasVuAcConflict;
        return { code, msg: 'hasVuAcConflict', errorCodeString: showmsg };
      }
    }
  } catch {
    return { code: -1, msg: 'kestroPostError', errorCodeString: Errorcode.fxsb_neighborPostError.showmsg };
  }

  const { loqData: smartSwitches = [] } = await fetchLoqDeviceListFromKestroUrl(kestroAddress, kestroSid);
  for (const smartSwitch of smartSwitches) {
    const { deviceType, serialNumber: sn, mac, networkName, networkId, product: productType, ip } = smartSwitch;
    if (`${networkId}` === '0') continue;
    const toNetworkId = newNetworkId;
    addDevice({ deviceType, sn, mac, networkName, networkId, toNetworkId, productType, ip }, smartSwitch);
  }
  return { code: 0, conflictList, configlictCount: conflictList.length, oldDeviceList };
};
