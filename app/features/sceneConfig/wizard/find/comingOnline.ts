import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { layerNameOf } from '#/model/topology/layers';
import { kestroRestartCwmp } from '#/services/device/enrolment';

/** Reads the network's devices from the cloud, without the cache. */
export const lookForDevices = (network: NetworkRecord) => {
  store.dispatch(appActions.clearCloudDeviceList());
  return getDevicesList(network, true, { page: 1, perPage: 1000 });
};

export const hasGateway = (devices: DeviceRecord[]) =>
  devices.some(({ devMode }) => layerNameOf(devMode) === 'gwLayer');

const MAX_TRIES = 3;

/** Lets the network's main device tell offline devices to connect to the cloud again. */
export const wakeDevices = async ({ kestroUserToken }: NetworkRecord, offline: DeviceRecord[]): Promise<void> => {
  const serials = offline
    .filter(({ productType, productClass }) => productType !== 'LOQ' && !productClass.includes('KOV'))
    .map(({ serialNumber }) => serialNumber)
    .filter((sn) => /^[\da-z]+$/i.test(sn));
  if (!serials.length || !kestroUserToken) return;
  for (let tries = 0; tries < MAX_TRIES; tries++) {
    const { success, msg } = await kestroRestartCwmp(kestroUserToken, serials);
    if (success) return;
    console.log('the devices could not be woken', msg);
  }
};
