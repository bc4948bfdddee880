import { formatMac } from '#/core/helpers/mac';
import { judgeNewVersion } from '#/core/helpers/version';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { BalanceGroup } from '#/services/cloud/loadBalance';

const MIN_GENERATION = 32;

/** An access point in the editor of a group. */
export type AccessPoint = Pick<DeviceRecord, 'serialNumber' | 'productClass' | 'productType'> & {
  /** In the notation of a group's members. */
  mac: string;
  aliasName: string;
  localIp: string;
  /** It may be chosen, or `reson` says why not. */
  isSupport: boolean;
  reson: string;
  /** The group that it is in now; may be empty. */
  groupName: string;
};

/**
 * Describes a device for the list from which the user chooses a group's access points. A device with old firmware can't
 * be chosen. `fromNimbo`: the phone reaches the network through the cloud, which writes MAC addresses in another form.
 */
const pointOf = (device: DeviceRecord, groupName: string, fromNimbo: boolean): AccessPoint => {
  const { serialNumber, productClass, productType } = device;
  const mac = device.mac ?? '';
  const isSupport = judgeNewVersion(device.softwareVersion, MIN_GENERATION);
  return {
    serialNumber,
    productClass,
    productType,
    groupName,
    isSupport,
    aliasName: device.aliasName ?? '',
    localIp: device.localIp ?? '',
    mac: fromNimbo ? formatMac(mac).toUpperCase() : mac,
    reson: isSupport ? '' : I18n.t('StaLoadBalance.lowerVersion'),
  };
};

/** A member that the network doesn't report any more. */
const missingPointOf = ({ devSN, devMac }: BalanceGroup['deviceList'][number], groupName: string): AccessPoint => ({
  serialNumber: devSN,
  mac: devMac,
  groupName,
  aliasName: '',
  productClass: '',
  productType: '',
  localIp: '',
  isSupport: false,
  reson: I18n.t('StaLoadBalance.noFoundApTips'),
});

const byGroupName = (a: AccessPoint, b: AccessPoint) => {
  if (a.groupName === b.groupName) return 0;
  return a.groupName < b.groupName ? -1 : 1;
};

/**
 * Returns the access points from which the user chooses those of a group: first its present members, then all others
 * that could join, those without a group first. `editedGroup` is undefined for a new group.
 */
export const accessPointsFor = (
  devices: DeviceRecord[],
  groups: BalanceGroup[],
  editedGroup: BalanceGroup | undefined,
  fromNimbo: boolean,
): AccessPoint[] => {
  const { groupName: editedName = '', deviceList: members = [] } = editedGroup ?? {};
  const memberPoints = members.map((member) => {
    const device = devices.find(({ serialNumber }) => serialNumber === member.devSN);
    return device ? pointOf(device, editedName, fromNimbo) : missingPointOf(member, editedName);
  });

  const groupNameOf = (sn: string) =>
    groups.find(({ deviceList }) => deviceList.some(({ devSN }) => devSN === sn))?.groupName ?? '';
  // Only wall access points (HUX) can share their clients.
  const mayJoin = ({ productClass, serialNumber }: DeviceRecord) =>
    plainModel(productClass ?? '').startsWith('HUX') && !members.some(({ devSN }) => devSN === serialNumber);
  const otherPoints = devices
    .filter(mayJoin)
    .map((device) => pointOf(device, groupNameOf(device.serialNumber), fromNimbo));
  return [...memberPoints, ...otherPoints.sort(byGroupName)];
};

/** Reads the network's ceiling and wall access points. Only the latter can be balanced. */
export const readDevices = ({ network, fromNimbo }: NetworkTarget) => {
  const read = () => getDevicesList(network, fromNimbo, { page: 1, productType: 'KIV,HUX', perPage: 1000 });
  return fromNimbo ? read() : readAtMainDevice(network, read);
};
