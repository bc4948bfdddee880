import { deviceCommand, inDeviceWords, type Sid } from './deviceCommand';

/** `sn`: the devices that get the name. Without it, the device that is asked. */
type HostName = { sn?: string[]; name: string };

/** Names the device at a default address. */
export const kestroSetNetBrideDevName = deviceCommand((sid: Sid, hostName: HostName, atSecondAddress?: boolean) => ({
  ...inDeviceWords,
  sid,
  atSecondAddress,
  method: 'devConfig.set',
  module: 'hostName',
  data: hostName,
}));

export const kestroSetDevName = (sid: Sid, hostName: HostName) => kestroSetNetBrideDevName(sid, hostName);
