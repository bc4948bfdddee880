import { isRefusal, sessionEnded } from './DeviceError';
import { deviceCommand } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';
import { shellValue } from './shellValue';
import { shellLine } from './systemShell';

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

const unbindLine = (lnid: unknown) =>
  [
    String.raw`sed -i "s/option networkId .*/option networkId \"0\"/g" /etc/config/mqtt`,
    ' ubus call mqtt.cfg reload',
    String.raw`dev_sta set --module group_change  "{\"networkId\":\"xxxxxxxxxx\",\"groupId\":\"0\"}"`,
    String.raw`dev_sta set --module deleteConfig "{\"networkId\":\"${shellValue('id', lnid)}\",\"sn\":[]}"`,
  ].join(';');

/** Makes the main device forget the network. */
export const kestroClearNetworkIdBand = deviceCommand((network: DeviceNetwork & { mainDeviceSn?: string }) => ({
  ...shellLine([network.mainDeviceSn ?? null], () => unbindLine(network.lnid)),
  async: undefined,
  sid: network.kestroUserToken,
  form: 'guarded',
  expired: false,
  fallback: (error) => (sessionEnded(error) ? 'utils.kestroLoginExpireTip' : 'utils.invalidOperateNowTip'),
  result: () => true,
}));
