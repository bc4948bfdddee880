import { deviceCommand, inDeviceWords, type Sid } from './deviceCommand';

/** `sn`: the devices that get the name. Without it, the device that is asked. */
type HostName = { sn?: string[]; name: string };

/** Names devices on site. */
export const kestroSetDevName = deviceCommand((sid: Sid, hostName: HostName, atSecondAddress?: boolean) => ({
  ...inDeviceWords,
  sid,
  atSecondAddress,
  method: 'devConfig.set',
  module: 'hostName',
  data: hostName,
}));
