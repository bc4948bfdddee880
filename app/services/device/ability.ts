import { deviceCommand, type Host, type ModuleFields, type Sid } from './deviceCommand';
import { type DeviceNetwork, mainDevice } from './deviceNetwork';

/** What the device can do; module "kestro" is the table of all its features. `code` is 3 when no valid answer came. */
export const kestroGetDeviceAbility = deviceCommand((sid: Sid, module?: string, host?: Host) => ({
  sid,
  host,
  timeout: 15000,
  method: 'devCap.get',
  module: module ?? 'kestro',
  form: 'record',
  failure: () => ({ code: 3 }),
}));

/** Makes the main device use version 3 of its library for recognising applications. */
export const setKestroFeatureLib = deviceCommand((network: DeviceNetwork) => ({
  ...mainDevice(network),
  method: 'acConfig.set',
  module: 'app_identify',
  data: { signature: { version: '3' } } satisfies ModuleFields,
  form: 'record',
}));
