import { I18n } from '#/core/text/I18n';
import { hasSessionEnded } from './DeviceError';
import { type DeviceData, deviceCommand, type Host, inDeviceWords, type ModuleFields, type Sid } from './deviceCommand';

/** Traffic of the WAN lines, as `{data: {<interface>: {up, down}}}`. */
export const kestroGetWanFlow = deviceCommand((host: Host, sid: Sid, query?: object) => ({
  ...inDeviceWords,
  host,
  sid,
  method: 'devSta.get',
  module: 'flow',
  data: { func: 'interface_info', ...query } satisfies ModuleFields,
}));

const readCapability = deviceCommand((host: Host, sid: Sid, module: string, field: string) => ({
  host,
  sid,
  method: 'devCap.get',
  module,
  form: 'guarded',
  result: (data: Record<string, unknown> | undefined) => Number(data?.[field]),
}));

const countIn = async (host: Host, sid: Sid, module: string, field: string) =>
  (await readCapability(host, sid, module, field).catch(() => 0)) || 1;

/** How many ports may be WAN lines; 1 when the device does not say. */
export const kestroGetWanNumberCap = (host: Host, sid: Sid) => countIn(host, sid, 'eth_port', 'wan_number');

/** How many WAN lines the device has by default; 1 when it does not say. */
export const kestroGetDefaultWanNumberCap = (host: Host, sid: Sid) => countIn(host, sid, 'kestro', 'multi_wan');

/** How a WAN line dials: `dial_type`. */
export const kestroGetNetworkDial = deviceCommand((host: Host, sid: Sid, port: string) => ({
  host,
  sid,
  method: 'devSta.get',
  module: 'network_dial',
  data: { port },
  form: 'record',
}));

/** Tells the router to listen for the PPPoE account that an old router sends. */
export const pppoeLearn = deviceCommand({
  timeout: 90000,
  once: true,
  method: 'devSta.get',
  module: 'pppoe_learn',
  form: 'record',
  failure: (error) => ({
    msg: I18n.t(hasSessionEnded(error) ? 'utils.devSessionExpireTip' : 'utils.getTimeout'),
    data: '' as DeviceData,
  }),
});

type PppoeAccount = { intf_name: string; username: string; password: string };

/** Starts the test of a PPPoE account. */
export const pppoeCheck = deviceCommand((host: Host, sid: Sid, request: PppoeAccount) => ({
  host,
  sid,
  method: 'devSta.set',
  module: 'pppoeCheck',
  data: request,
  form: 'record',
}));

export const getPppoeCheckResult = deviceCommand((host: Host, sid: Sid, intf_name: string) => ({
  host,
  sid,
  method: 'devSta.get',
  module: 'pppoeCheck',
  data: { intf_name },
  form: 'record',
}));
