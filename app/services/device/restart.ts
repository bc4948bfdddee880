import { deviceCommand } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';

const networkAction = {
  path: 'quickset',
  method: 'devSta.set',
  async: 'false',
  once: true,
  form: 'guarded',
  expired: false,
  fallback: 'utils.invalidThisOperateNowTip3',
  result: () => true,
} as const;

/** Resets the devices to their factory settings; `reboot` is "true" or "false". */
export const kestroRestoreNetConf = deviceCommand((network: DeviceNetwork, sn: string[], reboot: string) => ({
  ...networkAction,
  sid: network.kestroUserToken,
  module: 'devReset',
  data: { sn, reboot },
}));

export const kestroRebootNet = deviceCommand((network: DeviceNetwork, sn: string[]) => ({
  ...networkAction,
  sid: network.kestroUserToken,
  module: 'devReboot',
  data: { sn },
}));
