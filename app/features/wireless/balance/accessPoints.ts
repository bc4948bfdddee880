import { formatMac } from '#/core/helpers/mac';
import { judgeNewVersion } from '#/core/helpers/version';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { BalanceGroup } from '#/services/cloud/loadBalance';
import type { Owner } from './balanceGroups';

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

const byGroup = (a: AccessPoint, b: AccessPoint) =>
  a.groupName === b.groupName ? 0 : a.groupName < b.groupName ? -1 : 1;

/** Returns the members of the edited group, then all others that could join, those without a group first. */
export const accessPointsFor = (
  devices: DeviceRecord[],
  groups: BalanceGroup[],
  edited: BalanceGroup | undefined,
  fromNimbo: boolean,
): AccessPoint[] => {
  const entryOf = (device: DeviceRecord, groupName: string): AccessPoint => {
    const { serialNumber, productClass, productType } = device;
    const mac = device.mac ?? '';
    const isSupport = judgeNewVersion(device.softwareVersion, MIN_GENERATION);
    return {
      ...{ serialNumber, productClass, productType, groupName, isSupport },
      aliasName: device.aliasName ?? '',
      localIp: device.localIp ?? '',
      mac: fromNimbo ? formatMac(mac).toUpperCase() : mac,
      reson: isSupport ? '' : I18n.t('StaLoadBalance.lowerVersion'),
    };
  };
  const lost = ({ devSN, devMac }: BalanceGroup['deviceList'][number], groupName: string): AccessPoint => ({
    ...{ serialNumber: devSN, mac: devMac, groupName },
    ...{ aliasName: '', productClass: '', productType: '', localIp: '', isSupport: false },
    reson: I18n.t('StaLoadBalance.noFoundApTips'),
  });
  const members = (edited?.deviceList ?? []).map((member) => {
    const device = devices.find(({ serialNumber }) => serialNumber === member.devSN);
    const groupName = edited?.groupName ?? '';
    return device ? entryOf(device, groupName) : lost(member, groupName);
  });
  const known = new Set(members.map(({ serialNumber }) => serialNumber));
  const groupOf = new Map(
    [...groups].reverse().flatMap(({ groupName, deviceList }) => deviceList.map(({ devSN }) => [devSN, groupName])),
  );
  const others = devices
    .filter(
      ({ productClass, serialNumber }) => plainModel(productClass ?? '').startsWith('HUX') && !known.has(serialNumber),
    )
    .map((device) => entryOf(device, groupOf.get(device.serialNumber) ?? ''));
  return [...members, ...others.sort(byGroup)];
};

/** Reads the network's ceiling and wall access points. Only the latter can be balanced. */
export const readDevices = ({ network, fromNimbo }: Owner) => {
  const read = () => getDevicesList(network, fromNimbo, { page: 1, productType: 'KIV,HUX', perPage: 1000 });
  return fromNimbo ? read() : readAtMainDevice(network, read);
};
