import { as, deviceCommand, type Host, type Sid } from './deviceCommand';

export const kestroGetArpList = deviceCommand((sid: Sid, host?: Host, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devSta.get',
  module: 'arp',
  form: 'numbered',
  result: as<{ arpList: { address: string; hardware: string; intf: string }[] } | undefined>,
}));

export const kestroGetDhcpList = deviceCommand((sid: Sid, host?: Host, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devSta.get',
  module: 'dhcp_lease',
  form: 'numbered',
  result: as<{ List: { ip: string; mac: string }[] } | undefined>,
}));
