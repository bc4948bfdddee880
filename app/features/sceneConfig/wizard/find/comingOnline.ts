import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { layerNameOf } from '#/model/topology/layers';
import { kestroRestartCwmp } from '#/services/device/enrolment';

/** The network's devices as the cloud sees them at this moment. */
export const lookForDevices = (network: NetworkRecord) => {
  store.dispatch(appActions.clearCloudDeviceList());
  return getDevicesList(network, true, { page: 1, perPage: 1000 });
};

export const hasGateway = (devices: DeviceRecord[]) =>
  devices.some(({ devMode }) => layerNameOf(devMode) === 'gwLayer');

const MAX_TRIES = 3;

/** Has devices that the cloud doesn't hear speak to it anew, by way of the network's main device. */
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
