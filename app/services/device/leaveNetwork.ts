import { isRefusal, sessionEnded } from './DeviceError';
import { deviceCommand } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';

const remove = deviceCommand((network: DeviceNetwork, data: object) => ({
  sid: network.kestroUserToken,
  method: 'devSta.set',
  module: 'deleteDevice',
  data,
  form: 'guarded',
  fallback: 'utils.unableDelDevThisTime',
  result: () => 0,
}));

/** Takes offline devices out of the network. 0: they are gone; any other number: the device refused. */
export const kestroDeleteDevice = async (network: DeviceNetwork, devices: { snList?: string[] } = {}) => {
  try {
    return await remove(network, devices);
  } catch (error) {
    if (isRefusal(error) && !sessionEnded(error)) return error.code;
    throw error;
  }
};
