import { hasSessionEnded, isRefusal } from './DeviceError';
import { deviceCommand } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';

const remove = deviceCommand((network: DeviceNetwork, data: { snList?: string[] }) => ({
  sid: network.kestroUserToken,
  method: 'devSta.set',
  module: 'deleteDevice',
  data,
  form: 'guarded',
  fallback: 'utils.unableDelDevThisTime',
  result: () => 0,
}));

/** Removes offline devices from the network. Returns 0, or another number if the main device refuses. */
export const kestroDeleteDevice = async (network: DeviceNetwork, devices: { snList?: string[] } = {}) => {
  try {
    return await remove(network, devices);
  } catch (error) {
    if (isRefusal(error) && !hasSessionEnded(error)) return error.code;
    throw error;
  }
};
