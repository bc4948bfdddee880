import { deviceCommand, type Host, type Sid } from './deviceCommand';
import { type DeviceNetwork, keepOnRecord } from './deviceNetwork';
import { type Stamps, stampFor } from './stamp';
import { checkNeedSetWireless, kestroSetWanWireless } from './wireless';

/** "dhcp", "static" (address, mask, gateway, DNS) or "pppoe" (account). */
export type WanLine = {
  proto?: string;
  ipaddr?: string;
  netmask?: string;
  gateway?: string;
  dns?: string;
  username?: string;
  password?: string;
  macaddr?: string;
  /** VLAN tagging: "1" on, "-1" off. */
  tag?: string;
  vlanid?: string;
  [field: string]: unknown;
};

export type LanEntry = {
  vlanid?: string;
  ipaddr?: string;
  netmask?: string;
  /** The DHCP pool: first address and size. */
  ipstart?: string;
  limit?: string;
  leasetime?: string;
  /** "0" when the DHCP server is on, "1" when off. */
  ignore?: string;
  [field: string]: unknown;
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
  [field: string]: unknown;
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

const portsRead = { method: 'devConfig.get', module: 'network', form: 'guarded', needsData: true } as const;

export const kestroGetWanUrl = deviceCommand((host: Host, sid: Sid, network?: DeviceNetwork, store?: boolean) => ({
  ...portsRead,
  host,
  sid,
  fallback: 'utils.notGetWanPortInfoTip',
  result: async (document: WanLanConfig) => {
    const line = document.wan?.[0];
    if (network && line) {
      await keepOnRecord(network, { wanInfo: line }, !!store);
    }
    return document;
  },
}));

export const kestroGetWan = (network: DeviceNetwork, store = false) =>
  kestroGetWanUrl(undefined, network.kestroUserToken, network, store);

export const kestroGetLan = deviceCommand((host: Host, sid: Sid, network: DeviceNetwork, store?: boolean) => ({
  ...portsRead,
  host,
  sid,
  fallback: 'utils.invalidThisOperateNowTip2',
  result: async (document: WanLanConfig) => {
    const entry = document.lan?.[0];
    if (entry) {
      await keepOnRecord(network, { lanInfo: entry }, !!store);
    }
    return document;
  },
}));

const readWanTag = deviceCommand({
  method: 'devCap.get',
  module: 'wantag',
  form: 'quiet',
  result: (data: unknown) => `${data}` === '1',
});

/** Whether the device can tag its WAN line with a VLAN; false when it does not say. */
export const kestroGetWanTagSkill = async (host: Host, sid: Sid) => (await readWanTag(host, sid)) ?? false;

const lineOf = ({ proto, macaddr, ...settings }: WanSettings): WanLine => {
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

const portsWrite = {
  path: 'quickset',
  method: 'devConfig.set',
  module: 'network',
  form: 'guarded',
} as const;

const writePorts = deviceCommand((host: Host, sid: Sid, data: WanLanConfig) => ({ ...portsWrite, host, sid, data }));

const withFirst = <T>(list: T[] | undefined, first: T): T[] => [first, ...(list ?? []).slice(1)];

export type WanWritten = {
  code: number;
  /** The main device is a single access point that acts as the router. */
  isSignleAp: boolean;
  /** The Wi-Fi settings were written with the WAN line. */
  isSetWireless: boolean;
};

/** Makes the settings the whole first WAN line of the network's main device. */
export const kestroSetWan = async (
  network: DeviceNetwork,
  settings: WanSettings,
  store = false,
): Promise<WanWritten> => {
  const sid = network.kestroUserToken;
  const document = stampFor(network, await kestroGetWan(network));
  const before = document.wan?.[0]?.proto;
  const line = lineOf(settings);
  if (settings.tag !== undefined) Object.assign(line, { tag: settings.tag, vlanid: settings.vlanid });
  document.wan = withFirst(document.wan, line);

  const check = await checkNeedSetWireless(network, before, settings.proto, document.configId);
  const { isSignleAp, needSetWireless, wirelessConfig } = check;
  if (needSetWireless) {
    await kestroSetWanWireless(network, document, wirelessConfig);
    await keepOnRecord(network, { fowardType: wirelessConfig.ssidList?.[0]?.fowardType }, store);
  } else {
    await writePorts(undefined, sid, document);
  }
  await keepOnRecord(network, { wanInfo: line }, store);
  return { code: 0, isSignleAp, isSetWireless: needSetWireless };
};

/** The same for any one device, whose Wi-Fi settings stay as they are. */
export const kestroSetWanDevice = async (
  host: Host,
  network: DeviceNetwork,
  settings: WanSettings,
  store = false,
): Promise<WanWritten> => {
  const sid = network.kestroUserToken;
  const document = stampFor(network, await kestroGetWanUrl(host, sid, network));
  const line = lineOf(settings);
  await writePorts(host, sid, { ...document, wan: withFirst(document.wan, line) });
  await keepOnRecord(network, { wanInfo: line }, store);
  return { code: 0, isSignleAp: false, isSetWireless: false };
};

/** Makes the entry the first of the device's LAN entries. */
export const kestroSetLan = async (host: Host, sid: Sid, network: DeviceNetwork, entry: LanEntry, store = false) => {
  const document = stampFor(network, await kestroGetLan(host, sid, network));
  await writePorts(host, sid, { ...document, lan: withFirst(document.lan, { ...entry }) });
  await keepOnRecord(network, { lanInfo: { ...entry } }, store);
  return true;
};

const writeWanAndLan = deviceCommand((sid: Sid, data: WanLanConfig) => ({
  ...portsWrite,
  sid,
  data,
  refused: 'utils.confFailTip',
  fallback: 'utils.invalidThisOperateNowTip2',
  result: (_: unknown, reply: { code: number; data?: unknown }) => reply,
}));

/** Replaces the given lists on the network's main device. Gives the device's reply. */
export const kestroSetWanAndLan = async (
  network: DeviceNetwork,
  lists: { wan?: WanLine[]; lan?: LanEntry[] },
  store = false,
) => {
  const document = stampFor(network, await kestroGetWan(network));
  const { wan = document.wan ?? [], lan = document.lan ?? [] } = lists;
  const counts = { wanNum: `${wan.length}`, lanNum: `${lan.length}` };
  const reply = await writeWanAndLan(network.kestroUserToken, { ...document, wan, lan, ...counts });
  await keepOnRecord(network, { wanInfo: wan }, store);
  return reply;
};

export type NewWanSettings = WanSettings & Stamps & { kestroSid: string; networkId?: string; groupId?: string };

/** The document with which a new network's main device gets its one WAN line; undefined for an unknown `proto`. */
export const kestroNewWan = async (settings: NewWanSettings): Promise<WanLanConfig | undefined> => {
  const { proto = '', kestroSid, configId, configTime, currentTime, networkId, groupId } = settings;
  if (!['dhcp', 'static', 'pppoe'].includes(proto)) return undefined;
  return {
    ...(await kestroGetWanUrl(undefined, kestroSid)),
    configId,
    configTime,
    currentTime,
    networkId,
    groupId,
    wanName: 'wan',
    wanNum: '1',
    wan: [lineOf(settings)],
  };
};
