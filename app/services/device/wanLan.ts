import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

/** "dhcp", "static" (address, mask, gateway, DNS) or "pppoe" (account). */
export type WanLine = {
  /** "wan", "wan1" … */
  ifname?: string;
  proto?: string;
  ipaddr?: string;
  netmask?: string;
  gateway?: string;
  dns?: string;
  username?: string;
  password?: string;
  macaddr?: string;
  mtu?: string;
  /** VLAN tagging: "1" on, "-1" off. */
  tag?: string;
  vlanid?: string;
};

export type LanEntry = {
  vlanid?: string;
  ipaddr?: string;
  netmask?: string;
  /** The first address of the DHCP pool. */
  ipstart?: string;
  /** The size of the DHCP pool. */
  limit?: string;
  leasetime?: string;
  /** "0" when the DHCP server is on, "1" when off. */
  ignore?: string;
};

/** A device's network ports. */
export type WanLanConfig = Stamps & {
  networkId?: string;
  groupId?: string;
  wanNum?: string;
  lanNum?: string;
  wanName?: string;
  wan?: WanLine[];
  lan?: LanEntry[];
};

/** A WAN line as the user sets it. */
export type WanSettings = {
  proto?: string;
  static_ip?: string;
  static_mask?: string;
  static_gateway?: string;
  static_dns1?: string;
  adsl_user?: string;
  adsl_pass?: string;
  macaddr?: string;
  tag?: string;
  vlanid?: string;
};

export const readPorts = deviceCommand((host: Host, sid: Sid, fallback?: string) => ({
  host,
  sid,
  method: 'devConfig.get',
  module: 'network',
  form: 'guarded',
  needsData: true,
  fallback: fallback ?? 'utils.notGetWanPortInfoTip',
  result: as<WanLanConfig>,
}));

const readWanTag = deviceCommand({
  method: 'devCap.get',
  module: 'wantag',
  form: 'guarded',
  result: (data: unknown) => `${data}` === '1',
});

/** Whether the device can tag its WAN line with a VLAN; false when it does not say. */
export const kestroGetWanTagSkill = (host: Host, sid: Sid) => readWanTag(host, sid).catch(() => false);

export const lineOf = ({ proto, macaddr, ...settings }: WanSettings): WanLine => {
  const line: WanLine = { proto };
  if (proto === 'static') {
    line.ipaddr = settings.static_ip;
    line.netmask = settings.static_mask;
    line.gateway = settings.static_gateway;
    line.dns = settings.static_dns1;
  }
  if (proto === 'pppoe') {
    line.username = settings.adsl_user;
    line.password = settings.adsl_pass;
  }
  if (macaddr) line.macaddr = macaddr;
  return line;
};

export const portsWrite = {
  path: 'quickset',
  method: 'devConfig.set',
  module: 'network',
  form: 'guarded',
} as const;

export const writePorts = deviceCommand((host: Host, sid: Sid, data: WanLanConfig) => ({
  ...portsWrite,
  host,
  sid,
  data,
}));
