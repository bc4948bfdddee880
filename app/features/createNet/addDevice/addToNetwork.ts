import { ensureSuccess, HalfMade, Refused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { reasonOf } from '#/core/reasonOf';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { atCloud } from '#/model/cloud/atCloud';
import { getAddDeviceHistoryList, pushAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { noteAdded } from '#/model/devices/removedDevices';
import { renameInCloud } from '#/model/devices/renameInCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { addDeviceToNet, type DeviceInfo, getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { withTenant } from '#/services/cloud/tenants';
import type { NewDevice, Source } from './NewDevice';

/** The cloud sends it in place of the owner's name, even if that is the user. */
const OWNER_PLACEHOLDER = '{1}';

const hasController = ({ totalAc = 0 }: NetworkRecord) =>
  totalAc > 0 || getAddDeviceHistoryList().some(({ deviceType }) => deviceType === 'AC');

/** Returns the project that has the device, if the user may see it in this tenant. */
const groupIdOfDevice = async (sn: string, tenant: Pick<NetworkRecord, 'tenantId'>) => {
  const info = await withTenant(tenant, () =>
    ensureSuccess(getDeviceInfoFromNimbo(sn) as Promise<Partial<DeviceInfo>>),
  ).catch((error) => {
    // The cloud doesn't know the device.
    if (error instanceof Refused) return undefined;
    throw error;
  });
  return info?.groupId ? `${info.groupId}` : undefined;
};

export const isDeviceIn = async (network: NetworkRecord, sn: string): Promise<boolean> =>
  (await groupIdOfDevice(sn, network)) === `${network.nimboGroupId}`;

/** Returns why the device can't be added. */
const whyNotAdded = (groupId: string | undefined) => {
  const isHolder = ({ nimboGroupId }: NetworkRecord) => !!groupId && `${nimboGroupId}` === groupId;
  const [project] = networkStore.queryNetwork({ filter: isHolder });
  return project
    ? I18n.t('addDevice.inOtherProject', { name: project.networkName })
    : I18n.t('addDevice.deviceBoundToOther');
};

/** Gives a device that has been added the name that the user has typed, if any. Throws `HalfMade` if that fails. */
export const nameDevice = async (network: NetworkRecord, { deviceSn, deviceName }: NewDevice): Promise<void> => {
  if (!deviceName) return;
  await renameInCloud(network, deviceSn, deviceName).catch((error) => {
    throw new HalfMade(sentences(I18n.t('addDevice.notNamed'), reasonOf(error)), error);
  });
};

/**
 * Adds a device to the network in the cloud. Throws with a text for the user, for instance if the device belongs to
 * another network.
 */
export const addToNetwork = async (network: NetworkRecord, device: NewDevice, source: Source): Promise<void> => {
  const { password: _, ...entry } = device;
  const { deviceSn } = entry;
  if (!network.nimboGroupId) throw new Error(I18n.t('domain.noSync2Cloud'));
  if (getAddDeviceHistoryList().some((addedDevice) => addedDevice.deviceSn === deviceSn))
    throw new Error(I18n.t('addDevice.noNeedAdd'));
  if (device.deviceType === 'AC' && network.businessType === 'AC' && hasController(network))
    throw new Error(I18n.t('addDevice.addError7'));
  let isAnswered = false;
  const add = async () => {
    await atCloud(network, () => addDeviceToNet(network, device, source));
    isAnswered = true;
  };
  await makeChange(add, () => isDeviceIn(network, deviceSn)).catch(async (error) => {
    if (!(error instanceof Refused) || !error.message.includes(OWNER_PLACEHOLDER)) throw error;
    // The cloud doesn't tell which project has the device. The phone looks among the projects of the user who owns this
    // one, then among the user's own.
    throw new Refused(whyNotAdded((await groupIdOfDevice(deviceSn, network)) ?? (await groupIdOfDevice(deviceSn, {}))));
  });
  noteAdded(network, deviceSn);
  store.dispatch(appActions.clearCloudDeviceList());
  // An earlier try may have added it with another name.
  if (!isAnswered) await nameDevice(network, device);
  pushAddDeviceHistoryList(entry);
};
