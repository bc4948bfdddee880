import { I18n } from '#/core/text/I18n';
import { type DeviceData, deviceCommand, type Sid } from './deviceCommand';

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

export const kestroGetNetBrideDevName = deviceCommand((sid: Sid, second?: boolean) => ({
  sid,
  second,
  method: 'devConfig.get',
  module: 'hostName',
  form: 'plain',
  result: (data: DeviceData, reply): string => {
    if (!data?.name) throw new Error(reply.error || I18n.t('utils.deviceRefused'));
    return data.name;
  },
}));
