import { as, deviceCommand, type Sid } from './deviceCommand';

export const kestroGetArpList = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'devSta.get',
  module: 'arp',
  form: 'numbered',
  result: as<{ arpList: { address: string; hardware: string; intf: string }[] } | undefined>,
}));

export const kestroGetDhcpList = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'devSta.get',
  module: 'dhcp_lease',
  form: 'numbered',
  result: as<{ List: { ip: string; mac: string }[] } | undefined>,
}));
