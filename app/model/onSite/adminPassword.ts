import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { settings } from '#/core/settings';
import { changeNetworkPassword } from '#/services/device/adminPassword';
import { isRefusal } from '#/services/device/DeviceError';
import { loginKestro } from '#/services/device/login';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';

const isTaken = async ({ mainDeviceUrl }: OnSiteNetwork, password: string) => {
  const host = mainDeviceUrl || settings.endpoints.kestro;
  return !!(await loginKestro(host, DEVICE_ADMIN_USER, password, 0, { stop: false })).kestroSid;
};

/** Gives all devices of the network a new administrator password, and keeps it on the record. */
export const kestroSetKestroPassword = async (
  network: OnSiteNetwork,
  { newPassword }: { oldPassword?: string; newPassword: string },
  store = true,
) => {
  const { triedPassword } = network;
  // Should the application end on the way, the devices may have it all the same.
  await keepOnRecord(network, { triedPassword: newPassword }, store);
  try {
    await changeNetworkPassword(network, newPassword);
  } catch (error) {
    if (isRefusal(error)) {
      await keepOnRecord(network, { triedPassword }, store);
      throw error;
    }
    // Where only the answer was lost, the devices know the new password already, or will in a moment.
    if (!(await isTaken(network, newPassword))) throw error;
  }
  await keepOnRecord(network, { kestroPassword: newPassword, triedPassword: undefined }, store);
  return true;
};
