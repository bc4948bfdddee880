import { deviceCommand, type Sid } from './deviceCommand';

/** Names the device at a default address. */
export const kestroSetNetBrideDevName = deviceCommand((sid: Sid, hostName: object, second?: boolean) => ({
  sid,
  second,
  method: 'devConfig.set',
  module: 'hostName',
  data: hostName,
  form: 'plain',
}));

export const kestroSetDevName = (sid: Sid, hostName: object) => kestroSetNetBrideDevName(sid, hostName);
