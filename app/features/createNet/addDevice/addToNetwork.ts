import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { getAddDeviceHistoryList, pushAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { renameInCloud } from '#/model/devices/renameInCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { addDeviceToNet, type DeviceInfo, getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { withTenant } from '#/services/cloud/tenants';
import type { NewDevice, Source } from './NewDevice';

/** The cloud sends it instead of the name of the device's owner, even if that is the user. */
const OWNER_PLACEHOLDER = '{1}';

const hasController = ({ totalAc = 0 }: NetworkRecord) =>
  totalAc > 0 || getAddDeviceHistoryList().some(({ deviceType }) => deviceType === 'AC');

/** The project that holds the device, as far as the user may know it there. */
const holderOf = async (sn: string, tenant: Pick<NetworkRecord, 'tenantId'>) => {
  const info = await withTenant(tenant, () =>
    ensureSuccess(getDeviceInfoFromNimbo(sn) as Promise<Partial<DeviceInfo>>),
  ).catch((error) => {
    // The cloud never heard of it.
    if (error instanceof Refused) return undefined;
    throw error;
  });
  return info?.groupId ? `${info.groupId}` : undefined;
};

export const isIn = async (network: NetworkRecord, sn: string): Promise<boolean> =>
  (await holderOf(sn, network)) === `${network.nimboGroupId}`;

/** Why the cloud leaves the device where it is. */
const boundTo = (holder: string | undefined) => {
  const isHolder = ({ nimboGroupId }: NetworkRecord) => !!holder && `${nimboGroupId}` === holder;
  const [project] = networkStore.queryNetwork({ filter: isHolder });
  return project
    ? I18n.t('addDevice.inOtherProject', { name: project.networkName })
    : I18n.t('addDevice.deviceBoundToOther');
};

/** Gives a device of the network the name that the user has typed, if any. */
export const nameDevice = async (network: NetworkRecord, { deviceSn, deviceName }: NewDevice): Promise<void> => {
  if (deviceName) await renameInCloud(network, deviceSn, deviceName);
};

/** Has the cloud take a device into the network. Fails with a text for the user. */
export const addToNetwork = async (network: NetworkRecord, device: NewDevice, source: Source): Promise<void> => {
  const { password: _, ...entry } = device;
  const { deviceSn } = entry;
  if (!network.nimboGroupId) throw new Error(I18n.t('domain.noSync2Cloud'));
  if (getAddDeviceHistoryList().some((one) => one.deviceSn === deviceSn))
    throw new Error(I18n.t('addDevice.noNeedAdd'));
  if (device.deviceType === 'AC' && network.businessType === 'AC' && hasController(network))
    throw new Error(I18n.t('addDevice.addError7'));
  let isAnswered = false;
  const add = async () => {
    await atCloud(network, () => addDeviceToNet(network, device, source));
    isAnswered = true;
  };
  await makeChange(add, () => isIn(network, deviceSn)).catch(async (error) => {
    if (!(error instanceof Refused) || !error.message.includes(OWNER_PLACEHOLDER)) throw error;
    // Who works in a colleague's project may have the device in one of his own.
    throw new Refused(boundTo((await holderOf(deviceSn, network)) ?? (await holderOf(deviceSn, {}))));
  });
  // One that an earlier try has added may have got its name only now.
  if (!isAnswered) await nameDevice(network, device);
  pushAddDeviceHistoryList(entry);
};
