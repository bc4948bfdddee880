import { commonTypeOf, firmware, GATEWAY_WITH_WIFI, modeOf, ouiOf, portsOf } from '../models';
import type { Account, Client, Device, Lan, Network, Port, SsidEntry, Tenant, World } from '../world';

/** Returns a function for random numbers that are the same in every world, so that tests can rely on them. */
const makeRandom = (seed: number) => () => {
  seed = (seed + 0x6d2b79f5) | 0;
  let t = Math.imul(seed ^ (seed >>> 15), 1 | seed);
  t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
  return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
};

export const DAY = 24 * 3600 * 1000;

export const makeMac = (start: string, number: number) => {
  const hex = number.toString(16).toUpperCase().padStart(6, '0');
  return `${start}:${hex.slice(0, 2)}:${hex.slice(2, 4)}:${hex.slice(4)}`;
};

const addressAt = (lan: Lan, last: number) => lan.gateway.replace(/\d+$/, `${last}`);

/** The number of the guests' Wi-Fi. */
export const GUEST_WLAN_ID = 8;

export type Ssid = { name: string; password?: string; vlan?: number; guest?: boolean };

/** Returns a Wi-Fi with the fields that devices use. A Wi-Fi without a password is open. */
const makeSsid = ({ name, password = '', vlan = 1, guest = false }: Ssid, number: number): SsidEntry => ({
  wlanId: `${number}`,
  relatedRadio: '1,2',
  mode: 'ap',
  ssidName: name,
  ssidEncode: 'utf-8',
  ishidden: 'false',
  enable: 'true',
  encryptionMode: password ? 'wpa_wpa2-psk' : 'open',
  password,
  fowardType: 'bridge',
  vlanId: `${vlan}`,
  bandSelectEnable: 'false',
  guest: `${guest}`,
  axMode: 'true',
  xpressEnable: 'false',
  usersLimit: 0,
  authEnable: 'false',
  wlanQosEnable: 'false',
});

/** Numbers the Wi-Fis. The first one that isn't for guests is the main one, with the number 1. */
const makeSsids = (ssids: Ssid[]): SsidEntry[] => {
  const others = ssids.filter(({ guest }) => !guest);
  return ssids.map((ssid) => makeSsid(ssid, ssid.guest ? GUEST_WLAN_ID : others.indexOf(ssid) + 1));
};

/** Returns the document in which a main device keeps the Wi-Fis of its place and the settings of their radios. */
export const makeWirelessDocument = (world: World, ssids: Ssid[]) => {
  const stamp = Math.floor(world.clock.now() / 1000);
  return {
    version: '1.0.0',
    configId: stamp,
    configTime: stamp,
    currentTime: stamp,
    networkId: '0',
    groupId: '0',
    apIsolate: 'false',
    ssidIsolate: 'false',
    radioList: [
      {
        radioIndex: '1',
        type: '2.4G',
        channel: 'auto',
        country: 'CN',
        hwmode: '11ng',
        txpower: 'auto',
        enable: 'true',
        maxSta: '64',
        bandWidth: '20',
      },
      {
        radioIndex: '2',
        type: '5G',
        channel: 'auto',
        country: 'CN',
        hwmode: '11ac',
        txpower: 'auto',
        enable: 'true',
        maxSta: '128',
        bandWidth: '80',
      },
    ],
    ssidList: makeSsids(ssids),
  };
};

type LanOptions = {
  id: string;
  name?: string;
  gateway?: string;
  ssids?: Ssid[];
};

export const addLan = (world: World, { id, name = id, gateway = '192.168.110.1', ssids = [] }: LanOptions): Lan => {
  const lan: Lan = {
    id,
    name,
    gateway,
    mask: '255.255.255.0',
    mainSn: '',
    internet: true,
    documents: { wireless: makeWirelessDocument(world, ssids) },
    airBefore: null,
  };
  world.lans.push(lan);
  return lan;
};

/** Returns the firmware version. That of gateways and access points begins with their family. */
const firmwareOf = (productType: string) => {
  const line = { GATEWAY: 'VU', QO: 'VU', AP: 'AP' }[commonTypeOf(productType)];
  return line ? `${line}_3.0(1)B62P2, Release(06186202)` : firmware(62);
};

/** Returns a port to which nothing is connected. `poe`: it can supply power. */
const makePort = ({ name, poe }: { name: string; poe: boolean }): Port => ({
  name,
  up: false,
  enabled: true,
  speed: 0,
  setSpeed: 'auto',
  duplex: 'full',
  poe,
  poeEnabled: poe,
  power: 0,
  vlan: 1,
  tagged: [],
  alias: '',
  linkedTo: '',
});

/** Returns a radio for 2.4 GHz and one for 5 GHz. Their channels differ with the device's number. */
const makeRadios = (number: number): Device['radios'] => [
  {
    radioId: 1,
    channel: [1, 6, 11][number % 3] ?? 1,
    bandwidth: 20,
    power: 100,
    chutil: 18 + (number % 5) * 9,
  },
  {
    radioId: 2,
    channel: [36, 44, 149, 157][number % 4] ?? 36,
    bandwidth: 80,
    power: 100,
    chutil: 6 + (number % 6) * 4,
  },
];

type DeviceOptions = Partial<Device> & Pick<Device, 'productType' | 'productClass'>;

/**
 * Adds a new device to a place and returns it. The first one becomes the main device and gets the place's `gateway`
 * address.
 */
export const addDevice = (world: World, lan: Lan, options: DeviceOptions): Device => {
  const { productType, productClass } = options;
  const number = world.nextId();
  const isMain = !lan.mainSn;
  const now = world.clock.now();
  const deviceCount = world.devices.filter(({ lanId }) => lanId === lan.id).length;
  const hasRadio = !/^(LOQ|FEP|SWITCH|GATEWAY|VUX|DUX|AC)$/.test(productType) || productClass === GATEWAY_WITH_WIFI;
  const software = firmwareOf(productType);
  const device: Device = {
    // Types of two letters get a third one.
    serialNumber: `QK${(productType + modeOf(productType)).slice(0, 3)}${number.toString().padStart(8, '0')}`,
    mac: makeMac(ouiOf(productType), number),
    hostName: productClass,
    ip: isMain ? lan.gateway : addressAt(lan, 1 + deviceCount),
    hardware: '1.10',
    software,
    recommended: options.software ?? software,
    status: 'ON',
    awayUntil: 0,
    lanId: lan.id,
    networkId: '0',
    networkName: 'default',
    groupId: '0',
    groupName: 'default',
    role: isMain ? 'master' : 'slave',
    forwardMode: modeOf(productType),
    relayMode: 'none',
    password: world.factoryPassword,
    failedLogins: 0,
    lockedUntil: 0,
    sessions: new Map(),
    setupSsid: '',
    parentSn: isMain ? '' : lan.mainSn,
    parentPort: '',
    ports: portsOf(productType, productClass).map(makePort),
    startTime: now - 9 * DAY,
    firstOnLineTime: now - 120 * DAY,
    radios: hasRadio ? makeRadios(number) : [],
    documents: {},
    ...options,
  };
  if (isMain) lan.mainSn = device.serialNumber;
  world.devices.push(device);
  const wan = device.ports.find(({ name }) => name === 'WAN');
  if (wan && lan.internet) Object.assign(wan, { up: true, speed: 1000 });
  return device;
};

/** Plugs a device or a client into the next free port of another device. */
const plugInto = (parent: Device, child: { serialNumber?: string; mac: string; productType?: string }) => {
  const port = parent.ports.find(
    (otherPort) => !otherPort.up && otherPort.name !== 'WAN' && !otherPort.name.endsWith('F'),
  );
  if (!port) return '';
  port.up = true;
  port.speed = port.name.startsWith('Fa') ? 100 : 1000;
  port.linkedTo = child.serialNumber ?? child.mac;
  if (port.poe && /^(KIV|HUX|AP|PYK)$/.test(child.productType ?? '')) port.power = 6.4;
  return port.name;
};

export const plug = (parent: Device, child: Device) => {
  child.parentSn = parent.serialNumber;
  child.parentPort = child.status === 'ON' ? plugInto(parent, child) : '';
  const uplink = child.ports.find(({ up }) => !up);
  if (uplink && child.status === 'ON') Object.assign(uplink, { up: true, speed: 1000, linkedTo: parent.serialNumber });
};

type NetworkOptions = { name: string; tenantId: number; lnid: string } & Partial<Network>;

/**
 * Adds a network to the simulated cloud. The devices at the places `lans` join it and get its password, except those
 * that are in another network already or still send out their setup Wi-Fi.
 */
export const addNetwork = (world: World, lans: Lan[], options: NetworkOptions, password = 'Network-2026'): Network => {
  const network: Network = {
    groupId: world.nextId(),
    lgid: '0',
    createTime: world.clock.now() - 60 * DAY,
    timezone: 'GMT+08:00',
    businessType: '',
    sceneType: 'COMMON',
    keyValues: { networkScene: 'normal' },
    shares: [],
    demo: false,
    documents: {},
    ...options,
  };
  world.networks.push(network);
  const ids = new Set(lans.map(({ id }) => id));
  for (const lan of lans) lan.documents.wireless.networkId = network.lnid;
  for (const device of world.devices) {
    if (!ids.has(device.lanId) || device.networkId !== '0' || device.setupSsid) continue;
    Object.assign(device, { networkId: network.lnid, networkName: network.name, password });
  }
  return network;
};

const vendors = ['OPPO', 'vivo', 'LG', 'Pinebox', 'HTC', 'Velwick'];
const wirelessKinds = [
  { kind: 'phone', names: ["Emma's phone", "Liam's phone", "Ana's phone", '小林的手机', '王芳的手机', 'Room phone'] },
  { kind: 'laptop', names: ["Noah's laptop", 'Work laptop', '前台电脑', "Mia's notebook"] },
  { kind: 'tv', names: ['Lounge TV', 'Bedroom TV', '会议室电视'] },
  { kind: 'tablet', names: ["Olivia's tablet", 'Menu tablet'] },
];
const wiredKinds = [
  { kind: 'printer', names: ['Front desk printer', '财务打印机'] },
  { kind: 'camera', names: ['Entrance camera', 'Corridor camera'] },
];

/**
 * Adds `count` clients to the access points (by Wi-Fi) and switches (by cable). Each `seed` gives different clients,
 * which are the same in every run.
 */
export const addClients = (
  world: World,
  lan: Lan,
  count: number,
  accessPoints: Device[],
  { switches = [], seed = 7 }: { switches?: Device[]; seed?: number } = {},
) => {
  const random = makeRandom(seed);
  const pickFrom = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)] as T;
  const ssids = (lan.documents.wireless.ssidList as { ssidName: string }[]).map(({ ssidName }) => ssidName);
  for (let i = 0; i < count; i++) {
    const isWired = switches.length > 0 && (!accessPoints.length || i % 9 === 8);
    const parent = pickFrom(isWired ? switches : accessPoints);
    const { kind, names } = pickFrom(isWired ? wiredKinds : wirelessKinds);
    const vendor = Math.floor(random() * vendors.length);
    const mac = makeMac(`3A:6${vendor}:0C`, world.nextId());
    const name = pickFrom(names);
    const client: Client = {
      mac,
      ip: addressAt(lan, 0).replace(/\d+$/, `${40 + (i % 210)}`),
      // Some have no name.
      name: i % 17 === 16 ? '' : name,
      vendor: vendors[vendor] ?? '',
      kind,
      lanId: lan.id,
      parentSn: parent.serialNumber,
      parentPort: isWired ? plugInto(parent, { mac }) : '',
      ssid: isWired ? '' : pickFrom(ssids),
      band: isWired ? '' : random() < 0.7 ? '5G' : '2.4G',
      rssi: isWired ? 0 : -38 - Math.floor(random() * 44),
      online: parent.status === 'ON' && random() < 0.96,
      since: world.clock.now() - Math.floor(random() * 9 * 3600 * 1000) - 60000,
      upRate: Math.floor(random() ** 4 * 9e6),
      downRate: Math.floor(random() ** 3 * 4e7),
      upBytes: Math.floor(random() * 4e8),
      downBytes: Math.floor(random() * 6e9),
    };
    world.clients.push(client);
  }
};

/** Adds an account with a tenant of its own: the group, named `team`, to which the account's networks belong. */
export const addAccount = (
  world: World,
  options: Pick<Account, 'account' | 'name' | 'phone'> & Partial<Account> & { team: string },
): { account: Account; tenant: Tenant } => {
  const { team, ...fields } = options;
  const id = world.nextId();
  const tenant: Tenant = {
    id: world.nextId(),
    name: team,
    userType: 'ROOT',
    ovraParentGroupId: world.nextId(),
    ownerId: id,
    memberIds: [id],
  };
  const account: Account = {
    id,
    password: 'Network-2026',
    email: fields.account,
    country: 'US',
    kind: 'installer',
    defaultTenantId: tenant.id,
    activated: true,
    closed: false,
    keys: new Map(),
    names: new Map(),
    tenants: new Map(),
    documents: {},
    ...fields,
  };
  world.accounts.push(account);
  world.tenants.push(tenant);
  return { account, tenant };
};
