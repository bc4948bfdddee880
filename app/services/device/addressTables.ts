import { toNumberedFailure } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';

export const kestroGetArpList = deviceCommand((sid: Sid, host?: Host, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devSta.get',
  module: 'arp',
  form: 'record',
  failure: toNumberedFailure,
  result: as<{ arpList: { address: string; hardware: string; intf: string }[] } | undefined>,
}));

export const kestroGetDhcpList = deviceCommand((sid: Sid, host?: Host, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devSta.get',
  module: 'dhcp_lease',
  form: 'record',
  failure: toNumberedFailure,
  result: as<{ List: { ip: string; mac: string }[] } | undefined>,
}));
