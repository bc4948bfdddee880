import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { CloudNetwork } from '#/services/cloud/cloudCall';
import { type CloudDevice, type DeviceInfo, getMasterDev } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';

const MIN_SOFTWARE_GENERATION = 11;

type Masters = DeviceInfo['ovraMasters'];
type MasterSupport = { errorMsg: { codeBack: 0; msg: string; success: boolean; ovraMasters?: Masters } };

const order = [
  ['VUX', 'ON'],
  ['KIV', 'ON'],
  ['VUX', 'OFF'],
  ['KIV', 'OFF'],
];

/** Whether one of the network's main devices can search for lost devices; `msg` tells why none can. */
export const isMasterSupportFromNimbo = async (
  network: CloudNetwork,
  deviceList: CloudDevice[] = [],
): Promise<MasterSupport> => {
  const answer = (msg: string, ovraMasters?: Masters): MasterSupport => ({
    errorMsg: { codeBack: 0, msg, success: !msg, ...(ovraMasters ? { ovraMasters } : {}) },
  });
  const notNow = () => answer(I18n.t('utils.networkNoOkCheck'));

  const [asked = deviceList[0]] = order.flatMap(([type, status]) =>
    deviceList.filter((device) => device.productType === type && device.onlineStatus === status),
  );
  if (!asked) return answer('master-null');
  const reply = await callInTenant(network, () => getMasterDev(asked.serialNumber));
  if (!reply.success || !reply.result) return notNow();
  const { ovraMasters, currentDeviceMaster } = reply.result;
  if (!ovraMasters?.length) return answer('master-null');
  const online = ovraMasters.filter(({ onlineStatus }) => onlineStatus === 'ON');
  if (!online.length) return answer('master-off', ovraMasters);

  const current = currentDeviceMaster
    ? await callInTenant(network, () => getMasterDev(currentDeviceMaster))
    : undefined;
  if (!current?.success) return notNow();
  const versions = [current.result?.softwareVersion];
  if (online.length > 1) {
    for (const master of online) {
      versions.push(deviceList.find(({ serialNumber }) => serialNumber === master.serialNumber)?.softwareVersion);
    }
  }
  return answer(
    versions.some((version) => judgeNewVersion(version, MIN_SOFTWARE_GENERATION)) ? '' : 'low-version',
    ovraMasters,
  );
};

type KivSupport = { isSupport: { code: 0; success: boolean; msg: string } };

/** Whether the network has an access point that can search for lost devices. Only gateways need one. */
export const isKivSupport = async (
  mainDevice: { productType?: string } | null | undefined,
  deviceList: Record<string, unknown>[] | null | undefined,
  isLocal: boolean,
  source?: string,
): Promise<KivSupport> => {
  const answer = (key = ''): KivSupport => ({
    isSupport: { code: 0, success: !key, msg: key && I18n.t(key) },
  });
  if (mainDevice?.productType?.toUpperCase() !== 'VUX') return answer();
  const isCloud = !isLocal || source === 'FromNimbo';
  if (!deviceList) return answer(isCloud ? 'utils.wifiSinalNotOk' : 'utils.communityWithDevIssue');
  if (!deviceList.length) return answer('utils.noKivDev');
  const others = deviceList.filter((device) =>
    isCloud ? device.productType !== 'VUX' : device.status === 'ON' && device.product !== 'VUX',
  );
  if (!others.length) return answer(isCloud ? 'utils.noKivDev' : 'utils.kivDevAllOff');
  const version = isCloud ? 'softwareVersion' : 'software';
  const able = others.some((device) => judgeNewVersion(device[version] as string | undefined, MIN_SOFTWARE_GENERATION));
  return answer(able ? '' : 'utils.noKivDev2FindDev');
};
