import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { CloudNetwork } from '#/services/cloud/cloudCall';
import { type CloudDevice, type DeviceInfo, getMasterDev } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';

const MIN_SOFTWARE_GENERATION = 11;

type Masters = DeviceInfo['ovraMasters'];
type MasterSupport = { errorMsg: { codeBack: 0; msg: string; success: boolean; ovraMasters?: Masters } };

/**
 * Returns the device to ask about the main devices: one that is online if possible, and gateways before access points.
 */
const deviceToAsk = (deviceList: CloudDevice[]): CloudDevice | undefined => {
  for (const status of ['ON', 'OFF']) {
    for (const type of ['VUX', 'KIV']) {
      const device = deviceList.find(
        ({ productType, onlineStatus }) => productType === type && onlineStatus === status,
      );
      if (device) return device;
    }
  }
  return deviceList[0];
};

/**
 * Returns through the cloud whether one of the network's main devices can search for devices that are offline. If
 * `success` is false, `msg` says why none can.
 */
export const isMasterSupportFromNimbo = async (
  network: CloudNetwork,
  deviceList: CloudDevice[] = [],
): Promise<MasterSupport> => {
  const answer = (msg: string, ovraMasters?: Masters): MasterSupport => ({
    errorMsg: { codeBack: 0, msg, success: !msg, ...(ovraMasters ? { ovraMasters } : {}) },
  });
  const notNow = () => answer(I18n.t('utils.networkNoOkCheck'));
  const readDevice = (sn: string) => callInTenant(network, () => getMasterDev(sn));

  const device = deviceToAsk(deviceList);
  if (!device) return answer('master-null');
  const reply = await readDevice(device.serialNumber);
  if (!reply.success || !reply.result) return notNow();
  const { ovraMasters, currentDeviceMaster } = reply.result;
  if (!ovraMasters?.length) return answer('master-null');
  const onlineMasters = ovraMasters.filter(({ onlineStatus }) => onlineStatus === 'ON');
  if (!onlineMasters.length) return answer('master-off', ovraMasters);

  const currentMaster = currentDeviceMaster ? await readDevice(currentDeviceMaster) : undefined;
  if (!currentMaster?.success) return notNow();
  const versions = [currentMaster.result?.softwareVersion];
  if (onlineMasters.length > 1) {
    for (const master of onlineMasters) {
      versions.push(deviceList.find(({ serialNumber }) => serialNumber === master.serialNumber)?.softwareVersion);
    }
  }
  const canSearch = versions.some((version) => judgeNewVersion(version, MIN_SOFTWARE_GENERATION));
  return answer(canSearch ? '' : 'low-version', ovraMasters);
};

type KivSupport = { isSupport: { code: 0; success: boolean; msg: string } };

/**
 * Returns whether the network has an access point that can search for devices that are offline. Only a gateway needs
 * one; for other main devices the answer is always yes. If none can search, `msg` says why. `deviceList`: comes from
 * the main device if `isLocal` is set and `source` isn't "FromNimbo", otherwise from the cloud, which names fields
 * differently.
 */
export const isKivSupport = async (
  mainDevice: { productType?: string } | null | undefined,
  deviceList: Record<string, unknown>[] | null | undefined,
  isLocal: boolean,
  source?: string,
): Promise<KivSupport> => {
  const answer = (key = ''): KivSupport => ({
    isSupport: { code: 0, success: !key, msg: key && I18n.t(key) },
  });
  const isGateway = mainDevice?.productType?.toUpperCase() === 'VUX';
  if (!isGateway) return answer();
  const isCloud = !isLocal || source === 'FromNimbo';
  if (!deviceList) return answer(isCloud ? 'utils.wifiSinalNotOk' : 'utils.communityWithDevIssue');
  if (!deviceList.length) return answer('utils.noKivDev');
  const accessPoints = deviceList.filter((device) =>
    isCloud ? device.productType !== 'VUX' : device.status === 'ON' && device.product !== 'VUX',
  );
  if (!accessPoints.length) return answer(isCloud ? 'utils.noKivDev' : 'utils.kivDevAllOff');
  const versionField = isCloud ? 'softwareVersion' : 'software';
  const canSearch = accessPoints.some((device) =>
    judgeNewVersion(device[versionField] as string | undefined, MIN_SOFTWARE_GENERATION),
  );
  return answer(canSearch ? '' : 'utils.noKivDev2FindDev');
};
