import type { Clock } from './clock';

/** Any JSON document. */
// biome-ignore lint/suspicious/noExplicitAny: documents travel between faces as they are
export type Doc = Record<string, any>;

/** A Wi-Fi in the main device's document, with the fields that the simulator knows. It keeps others, too. */
export type SsidEntry = {
  // biome-ignore lint/suspicious/noExplicitAny: devices and cloud write numbers and switches in their own ways
  [Name in SsidField]?: any;
};

type SsidField =
  | 'wlanId'
  | 'id'
  | 'ssid_id'
  | 'ssidName'
  | 'ssidEncode'
  | 'password'
  | 'encryptionMode'
  | 'mode'
  | 'relatedRadio'
  | 'enable'
  | 'ishidden'
  | 'fowardType'
  | 'vlanId'
  | 'bandSelectEnable'
  | 'axMode'
  | 'xpressEnable'
  | 'usersLimit'
  | 'authEnable'
  | 'wlanQosEnable'
  | 'guest'
  | 'isGuest'
  | 'tmngt'
  | 'supportTmngt';

type AccountKind = 'installer' | 'home';

export type Account = {
  id: number;
  /** What the user signs in with: mail address or phone number. */
  account: string;
  password: string;
  name: string;
  phone: string;
  email: string;
  country: string;
  kind: AccountKind;
  /** The tenant that a login works in until it switches to another one. */
  defaultTenantId: number;
  activated: boolean;
  /** No longer valid; every call with its key is refused. */
  closed: boolean;
  /** Valid login keys, with the time when they expire. */
  keys: Map<string, number>;
  /** By login key: the mail address or phone number that the user signed in with. */
  names: Map<string, string>;
  /** By login key: the tenant that the login has switched to. */
  tenants: Map<string, number>;
  /** What other services keep for the account: agreements, marks, profile … */
  documents: Doc;
};

export type Tenant = {
  id: number;
  name: string;
  userType: 'ROOT' | 'SUB' | 'SHARE';
  ovraParentGroupId: number;
  ownerId: number;
  /** Accounts that may work in it. */
  memberIds: number[];
};

/** A network as the cloud keeps it. Its devices have its `lnid` as their `networkId`. */
export type Network = {
  groupId: number;
  lnid: string;
  lgid: string;
  name: string;
  tenantId: number;
  createTime: number;
  timezone: string;
  businessType: string;
  sceneType: string;
  keyValues: Record<string, string>;
  /** The accounts that it is shared with. */
  shares: { accountId: number; privilege: 'READ' | 'WRITE'; shareCode: string; since: number }[];
  demo: boolean;
  /** What other services of the cloud keep for it. */
  documents: Doc;
};

type DeviceStatus = 'ON' | 'OFF' | 'NEVER_ON';

export type Port = {
  /** As on the panel: Gi1, Fa5, Gi25F … */
  name: string;
  up: boolean;
  enabled: boolean;
  /** Mbps that both ends of the link support. */
  speed: number;
  /** "auto", or Mbps as text. */
  setSpeed: string;
  duplex: 'full' | 'half';
  poe: boolean;
  poeEnabled: boolean;
  /** Watts that the port supplies. */
  power: number;
  /** The untagged VLAN. */
  vlan: number;
  /** The tagged VLANs. */
  tagged: number[];
  alias: string;
  /** Serial number of the device at the port, or MAC of the client. */
  linkedTo: string;
};

type Session = { sid: string; since: number; lastUsed: number };

export type Device = {
  serialNumber: string;
  /** Upper case with colons. */
  mac: string;
  /** VUX, VU, GATEWAY, KIV, HUX, AP, ZOQ, LOQ, FEP, SWITCH, AC, PYK, WIM, PEQ … */
  productType: string;
  /** The model's name without a prefix. */
  productClass: string;
  hostName: string;
  ip: string;
  hardware: string;
  software: string;
  /** The version that the cloud recommends; equal to `software` when there is nothing newer. */
  recommended: string;
  status: DeviceStatus;
  /** Until then the device restarts and doesn't answer. */
  awayUntil: number;
  /** The `id` of its place (`Lan`). */
  lanId: string;
  /** The `lnid` of its network, "0" in factory state. */
  networkId: string;
  networkName: string;
  groupId: string;
  groupName: string;
  role: string;
  /** Lists of modes as the device reports them: "ROUTER", "AP", "wirelessBridge,AP" … */
  forwardMode: string;
  relayMode: string;
  /** The administrator's password. */
  password: string;
  failedLogins: number;
  lockedUntil: number;
  sessions: Map<string, Session>;
  /** The Wi-Fi that it sends out in factory state, beside those of the place. */
  setupSsid: string;
  parentSn: string;
  parentPort: string;
  ports: Port[];
  startTime: number;
  firstOnLineTime: number;
  /** Radios by band: 1 = 2.4 GHz, 2 = 5 GHz. */
  radios: {
    radioId: number;
    channel: number;
    bandwidth: number;
    power: number;
    /** How busy the channel is, in percent. */
    chutil: number;
    /** True if the channel was set by hand, false if it was set to "auto". */
    fixed?: boolean;
    /** The power was set to "auto". */
    freePower?: boolean;
  }[];
  /** By module name: the documents of its web API that it doesn't share with others. */
  documents: Doc;
};

export type Client = {
  mac: string;
  ip: string;
  name: string;
  vendor: string;
  kind: string;
  lanId: string;
  /** Where it is connected: access point and SSID, or switch and port. */
  parentSn: string;
  parentPort: string;
  ssid: string;
  band: '2.4G' | '5G' | '';
  rssi: number;
  online: boolean;
  since: number;
  /** Bit/s now. */
  upRate: number;
  downRate: number;
  /** Bytes so far. */
  upBytes: number;
  downBytes: number;
};

/** A place where devices are cabled together: one LAN with what its devices share. */
export type Lan = {
  id: string;
  name: string;
  /** The address of its router, e.g. 192.168.110.1. */
  gateway: string;
  mask: string;
  mainSn: string;
  internet: boolean;
  /** What the provider's line requires of the router; nothing if undefined. */
  line?: { dial: 'pppoe' | 'static' | 'unknown'; username?: string; password?: string };
  /** Documents that the main device holds for all devices: `wireless`, `timezone`, `network_group` … */
  documents: Doc;
  /** The Wi-Fis before the last change, which are still sent for a moment. */
  airBefore: { ssidList: SsidEntry[]; until: number } | null;
};

export type Job = {
  id: string;
  kind: string;
  deviceSn: string;
  groupId: number;
  started: number;
  /** When it is done. `finish` then makes the `result`, once. */
  ends: number;
  finish?: () => unknown;
  result?: unknown;
  failed?: string;
};

/** A Wi-Fi as a phone receives it. */
export type ReceivedWifi = {
  ssid: string;
  bssid: string;
  /** Empty for an open Wi-Fi. */
  password: string;
  /** dBm. */
  level: number;
  /** MHz. */
  frequency: number;
  /** The place that the phone reaches by joining; empty for a stranger's Wi-Fi. */
  lanId: string;
  /** The device that sends it out. */
  deviceSn: string;
  /** The phone reaches only that device, not the place. */
  alone: boolean;
};

/** A tunnel through the cloud to a service at a place. */
export type Tunnel = {
  id: number;
  /** The device that opened it. */
  sn: string;
  /** The device that it leads to, often the same; empty for a client. */
  targetSn: string;
  remoteHost: string;
  remotePort: number;
  remoteService: string;
  port: number;
  since: number;
  readyAt: number;
  /** When it closes by itself. */
  until: number;
  failCode: number;
  closed: boolean;
};

/** A simulated phone with its surroundings. */
export type Phone = {
  id: string;
  wifiOn: boolean;
  locationOn: boolean;
  locationPermission: 'granted' | 'denied' | 'undetermined';
  /** The joined SSID, empty when there is none. */
  ssid: string;
  ip: string;
  mac: string;
  /** The places whose Wi-Fi can be received here. */
  near: string[];
  /** Passwords of Wi-Fis that it has joined. */
  known: Record<string, string>;
  latitude: number;
  longitude: number;
  clipboard: string;
  /** What the camera sees: the text of the next QR code. */
  camera: string;
  documents: Doc;
};

export type World = {
  clock: Clock;
  accounts: Account[];
  tenants: Tenant[];
  networks: Network[];
  lans: Lan[];
  devices: Device[];
  clients: Client[];
  jobs: Map<string, Job>;
  tunnels: Tunnel[];
  phones: Map<string, Phone>;
  /** The first state of a new phone. */
  newPhone: Partial<Phone>;
  /** Wi-Fis of other people. */
  strangers: ReceivedWifi[];
  /** Codes sent to phones and mail boxes, newest last. */
  letters: { to: string; code: string; text: string; at: number }[];
  /** What other services of the cloud keep for all accounts. */
  documents: Doc;
  /** The key with which devices encipher passwords. */
  deviceKey: string;
  factoryPassword: string;
  /** Chooses how each device writes its replies; 0: all alike. */
  replySeed: number;
  nextId(): number;
};

/** Returns a simulated world without accounts, networks and devices. */
export const makeEmptyWorld = (clock: Clock): World => {
  let lastId = 1000;
  return {
    clock,
    accounts: [],
    tenants: [],
    networks: [],
    lans: [],
    devices: [],
    clients: [],
    jobs: new Map(),
    tunnels: [],
    phones: new Map(),
    newPhone: {},
    strangers: [],
    letters: [],
    documents: {},
    deviceKey: 'development-device-key',
    factoryPassword: 'pelvo',
    replySeed: 0,
    nextId: () => ++lastId,
  };
};
