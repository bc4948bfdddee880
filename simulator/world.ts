import type { Clock } from './clock';

/** Any JSON document. */
// biome-ignore lint/suspicious/noExplicitAny: documents travel between faces as they are
export type Doc = Record<string, any>;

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
  /** Login keys that are still good, with the time at which they end. */
  keys: Map<string, number>;
  /** What the user has signed in with, by login keys: his mail address or his phone number. */
  names: Map<string, string>;
  /** The tenants that logins have switched to, by their keys. */
  tenants: Map<string, number>;
  /** Whatever the account's smaller services keep: agreements, marks, profile … */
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

/** A network as the cloud keeps it. Its devices are those that carry its `lnid` as their `networkId`. */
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
  /** Who else may see it, and how. */
  shares: { accountId: number; privilege: 'READ' | 'WRITE'; shareCode: string; since: number }[];
  demo: boolean;
  /** Whatever the cloud's smaller services keep for it, by service. */
  documents: Doc;
};

type DeviceStatus = 'ON' | 'OFF' | 'NEVER_ON';

export type Port = {
  /** As on the panel: Gi1, Fa5, Gi25F … */
  name: string;
  up: boolean;
  enabled: boolean;
  /** Mbps that both ends of the link can do, and what was asked for ("auto" or a number as text). */
  speed: number;
  setSpeed: string;
  duplex: 'full' | 'half';
  poe: boolean;
  poeEnabled: boolean;
  /** Watts that go out. */
  power: number;
  /** VLANs: the untagged one and those carried tagged. */
  vlan: number;
  tagged: number[];
  alias: string;
  /** Serial number or MAC of what hangs on it. */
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
  /** While the clock has not reached it the device restarts and nobody answers. */
  awayUntil: number;
  /** The `id` of the place (below) whose cables it hangs on. */
  lanId: string;
  /** What it was given: "0" as long as it is in its factory state. */
  networkId: string;
  networkName: string;
  groupId: string;
  groupName: string;
  role: string;
  /** Mode lists as the device reports them ("ROUTER", "AP", "wirelessBridge,AP" …). */
  forwardMode: string;
  relayMode: string;
  /** The administrator's password. */
  password: string;
  failedLogins: number;
  lockedUntil: number;
  sessions: Map<string, Session>;
  /** A Wi-Fi of its own that it sends out beside the place's as long as it is in its factory state. */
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
    /** Its channel was chosen by hand. */
    fixed?: boolean;
    /** It was told to choose its power itself. */
    freePower?: boolean;
  }[];
  /** The documents of its web API that belong to it alone, by module name. */
  documents: Doc;
};

export type Client = {
  mac: string;
  ip: string;
  name: string;
  vendor: string;
  kind: string;
  lanId: string;
  /** Where it hangs: access point and SSID, or switch and port. */
  parentSn: string;
  parentPort: string;
  ssid: string;
  band: '2.4G' | '5G' | '';
  rssi: number;
  online: boolean;
  since: number;
  /** Bit/s now, bytes so far. */
  upRate: number;
  downRate: number;
  upBytes: number;
  downBytes: number;
};

/** A place where devices are cabled together: one LAN with what its devices share. */
export type Lan = {
  id: string;
  name: string;
  /** First address, e.g. 192.168.110.1, where the main device answers. */
  gateway: string;
  mask: string;
  mainSn: string;
  internet: boolean;
  /** What the provider's line asks of whoever is plugged into it; without it, nothing. */
  line?: { dial: 'pppoe' | 'static' | 'unknown'; username?: string; password?: string };
  /** Documents that the main device holds for all devices: `wireless`, `timezone`, `network_group` … */
  documents: Doc;
  /** After a change of the Wi-Fi the old one is still in the air for a moment. */
  airBefore: { ssidList: Doc[]; until: number } | null;
};

type Job = {
  id: string;
  kind: string;
  deviceSn: string;
  groupId: number;
  started: number;
  /** Done as soon as the clock has reached it; what it brings is made then, once. */
  ends: number;
  finish?: () => unknown;
  result?: unknown;
  failed?: string;
};

/** A Wi-Fi as a phone receives it. */
export type Air = {
  ssid: string;
  bssid: string;
  /** Empty: open. */
  password: string;
  /** dBm. */
  level: number;
  /** MHz. */
  frequency: number;
  /** The place that one reaches by joining; empty when it is somebody else's. */
  lanId: string;
  /** The device that sends it out. */
  deviceSn: string;
  /** One reaches only that device, not the place. */
  alone: boolean;
};

/** A way through the cloud to a service at some place. */
export type Tunnel = {
  id: number;
  /** The device that opened it, and the one that it leads to: often the same. */
  sn: string;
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

/** One simulated phone and where it stands. */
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
  /** How a phone begins that nobody has seen before. */
  newPhone: Partial<Phone>;
  /** Wi-Fis of other people. */
  strangers: Air[];
  /** Codes sent to phones and mail boxes, newest last. */
  letters: { to: string; code: string; text: string; at: number }[];
  /** Whatever the cloud's smaller services keep for everybody. */
  documents: Doc;
  /** Device key and factory password, as the devices hold them. */
  deviceKey: string;
  factoryPassword: string;
  /** Chooses how each device writes its replies; 0: all alike. */
  replySeed: number;
  nextId(): number;
};

export const emptyWorld = (clock: Clock): World => {
  let last = 1000;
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
    nextId: () => ++last,
  };
};
