/*
 * Fills a simulated world with a base set of places, plus extra ones chosen by the site name. The
 * usual path of a place is to add a LAN, add devices to it, plug them together, register a network
 * for a tenant, and then spread clients over the access points; devices that are not set up yet
 * get no network. `fillWorld` creates the accounts first, because the places need their tenant
 * ids, and describes the new phone near the end, because its known passwords are read from the
 * LANs that exist by then. The `world` object is passed along and changed in place.
 */
import { kumaFirmware } from '../models';
import type { World } from '../world';
import { addMoreBridges, addNewBridges, addQuarry, bridgeLanIds } from './bridges';
import { addRecorder } from './cameras';
import { addCompanies } from './companies';
import { addMuseum } from './enterprise';
import { addBirchRoad, addMoreHomes } from './home';
import { addKumaNetworks } from './kuma';
import { addAccount, addClients, addDevice, addLan, addNetwork, DAY, plug } from './make';
import { addNewHomeRouters } from './newHomeRouters';
import { addTwoLineDepot } from './twoLines';

/**
 * `standard` has no branch of its own in `fillWorld`, so it gives just the base places. `empty`
 * adds nothing at all, and the other names add their places to the base.
 */
export type SiteName = 'standard' | 'large' | 'wide' | 'kuma' | 'twoLines' | 'bridges' | 'empty';

/**
 * Adds a hotel: a gateway, a switch on each of three floors with eight access points, and 200 clients. One access point
 * is offline, and one was never online.
 */
const addHotel = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'hotel',
    name: 'Harbor View Hotel',
    ssids: [
      { name: 'HarborView-Guest', password: 'welcome-2026', vlan: 20, guest: true },
      { name: 'HarborView-Staff', password: 'Staff-2026' },
    ],
  });
  const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU50-P', hostName: 'Hotel gateway' });
  const coreSwitch = addDevice(world, lan, { productType: 'FEP', productClass: 'FEP224-P', hostName: 'Core switch' });
  plug(gateway, coreSwitch);
  const floorSwitches = (['LQ26-P', 'LQ26-P', 'LQ18-P'] as const).map((productClass, i) => {
    const floorSwitch = addDevice(world, lan, { productType: 'LOQ', productClass, hostName: `Floor ${i + 1} switch` });
    plug(coreSwitch, floorSwitch);
    return floorSwitch;
  });
  // The index gives both floor and room: 13 is floor index 1 and room 5, so `Floor 2 room 205` is
  // offline, and 22 becomes `Floor 3 room 306`, which was never online. Room 0 of a floor is the
  // lobby and room 7 the terrace, and these get their own models.
  const accessPoints = Array.from({ length: 24 }, (_, i) => {
    const floor = Math.floor(i / 8);
    const room = i % 8;
    const isLobby = room === 0;
    const isTerrace = room === 7;
    const roomName = isLobby ? 'lobby' : isTerrace ? 'terrace' : `room ${floor + 1}0${room}`;
    const accessPoint = addDevice(world, lan, {
      productType: isTerrace ? 'HUX' : 'KIV',
      productClass: isTerrace ? 'HUX50' : isLobby ? 'KIV60' : 'KIV40',
      hostName: `Floor ${floor + 1} ${roomName}`,
      status: i === 13 ? 'OFF' : i === 22 ? 'NEVER_ON' : 'ON',
    });
    plug(floorSwitches[floor] ?? coreSwitch, accessPoint);
    return accessPoint;
  });
  addNetwork(world, [lan], {
    name: 'Harbor View Hotel',
    tenantId,
    lnid: 'harborview0001',
    sceneType: 'HOTEL',
    keyValues: { networkScene: 'hotel' },
  });
  // The two access points that are not on are left out, so 22 of the 24 are offered to the
  // clients.
  const onlinePoints = accessPoints.filter(({ status }) => status === 'ON');
  addClients(world, lan, 200, onlinePoints, { switches: [coreSwitch, ...floorSwitches] });
  // Has to follow `addClients`, since it picks its cameras from `world.clients` and would find
  // none of this LAN before.
  addRecorder(world, lan.id);
  // The lobby and rooms 101 and 102 get a recommended version made from their own software string.
  // If that string lacks `P2`, `replace` returns it unchanged and the recommendation equals the
  // installed version.
  for (const accessPoint of accessPoints.slice(0, 3))
    accessPoint.recommended = accessPoint.software.replace('P2', 'P5');
};

/**
 * Adds an office with a gateway, a switch and three access points. Two more access points are plugged in that don't
 * belong to its network.
 */
const addOffice = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'office',
    name: 'Maple Street Office',
    gateway: '192.168.10.1',
    ssids: [
      { name: 'MapleStreet', password: 'Maple-2026' },
      { name: 'MapleStreet-Visitors', guest: true, vlan: 30 },
    ],
  });
  const gateway = addDevice(world, lan, {
    productType: 'VUX',
    productClass: 'VU32',
    hostName: 'Office gateway',
  });
  const accessSwitch = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ10-P', hostName: 'Office switch' });
  plug(gateway, accessSwitch);
  const accessPoints = ['Open space', 'Meeting room', 'Reception'].map((hostName) => {
    const accessPoint = addDevice(world, lan, {
      productType: 'KIV',
      productClass: 'KIV24',
      hostName,
    });
    plug(accessSwitch, accessPoint);
    return accessPoint;
  });
  addNetwork(world, [lan], {
    name: 'Maple Street Office',
    tenantId,
    lnid: 'maplestreet001',
    sceneType: 'SMB',
    keyValues: { networkScene: 'office' },
    createTime: world.clock.now() - 31 * DAY,
  });
  // Runs before the two extra access points are added, and they are not in `accessPoints`, so the
  // clients are given just the three office ones and the switch.
  addClients(world, lan, 24, accessPoints, { switches: [accessSwitch], seed: 11 });
  // Plugged in, but not in the network: a new device, and one of another network.
  const newAccessPoint = addDevice(world, lan, {
    productType: 'KIV',
    productClass: 'KIV40',
    setupSsid: '@Tolvar-s9D40',
  });
  const foreignAccessPoint = addDevice(world, lan, {
    productType: 'KIV',
    productClass: 'KIV24',
    hostName: 'Old branch',
    networkId: 'oldbranch00001',
    networkName: 'Old branch',
    password: 'Branch-2026',
  });
  for (const device of [newAccessPoint, foreignAccessPoint]) plug(accessSwitch, device);
};

/** Adds a villa with a wireless router and an access point. */
const addVilla = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'villa',
    name: 'Cedar Lane Villa',
    gateway: '192.168.20.1',
    ssids: [{ name: 'CedarLane', password: 'Cedar-2026' }],
  });
  const router = addDevice(world, lan, { productType: 'ZOQ', productClass: 'ZOQ18', hostName: 'Villa router' });
  const accessPoint = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV20', hostName: 'Upstairs' });
  plug(router, accessPoint);
  addNetwork(world, [lan], {
    name: 'Cedar Lane Villa',
    tenantId,
    lnid: 'cedarlane00001',
    sceneType: 'VILLA',
    keyValues: { networkScene: 'home' },
    createTime: world.clock.now() - 12 * DAY,
  });
  addClients(world, lan, 11, [router, accessPoint], { seed: 13 });
};

/** Adds a clinic with a command-line router, and an access point that keeps the network's settings. */
const addClinic = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'clinic',
    name: 'Riverside Clinic',
    gateway: '192.168.30.1',
    ssids: [{ name: 'Riverside', password: 'River-2026' }],
  });
  const router = addDevice(world, lan, {
    productType: 'GATEWAY',
    productClass: 'KOV200-P',
    hostName: 'Clinic-router',
    software: kumaFirmware(31),
  });
  const accessPoints = ['Ward', 'Waiting room'].map((hostName) => {
    const accessPoint = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV24', hostName });
    plug(router, accessPoint);
    return accessPoint;
  });
  // The main device is the first access point, `Ward`, and not the router. Its role and the LAN's
  // `mainSn` are set together so that they agree; change both if another device takes over.
  Object.assign(accessPoints[0] ?? {}, { role: 'master' });
  lan.mainSn = accessPoints[0]?.serialNumber ?? '';
  addNetwork(world, [lan], {
    name: 'Riverside Clinic',
    tenantId,
    lnid: 'riverside00001',
    createTime: world.clock.now() - 200 * DAY,
  });
  addClients(world, lan, 16, accessPoints, { seed: 17 });
};

/** Adds a café that belongs to another tenant and is shared with the account `guestId`. */
const addSharedCafe = (world: World, tenantId: number, guestId: number) => {
  const lan = addLan(world, {
    id: 'cafe',
    name: 'Old Town Café',
    gateway: '192.168.40.1',
    ssids: [{ name: 'OldTown-Cafe', password: 'coffee-2026' }],
  });
  const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU31', hostName: 'Café gateway' });
  const accessPoint = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV24', hostName: 'Bar' });
  plug(gateway, accessPoint);
  // The share began three days ago, well after the network's creation 90 days ago. It names an
  // account id, while ownership goes by tenant id, so the two must not be swapped.
  const since = world.clock.now() - 3 * DAY;
  addNetwork(world, [lan], {
    name: 'Old Town Café',
    tenantId,
    lnid: 'oldtowncafe001',
    createTime: world.clock.now() - 90 * DAY,
    shares: [{ accountId: guestId, privilege: 'WRITE', shareCode: 'K7M2P9', since }],
  });
  addClients(world, lan, 14, [accessPoint], { seed: 19 });
};

/**
 * Adds new devices that are not set up yet: a command-line router with two access points. One of these is the main
 * device.
 */
const addNewCommandLineRouter = (world: World) => {
  const lan = addLan(world, {
    id: 'new-kov',
    name: 'New command-line router',
    gateway: '192.168.112.1',
    ssids: [{ name: '@Tolvar-m4D7E' }],
  });
  const router = addDevice(world, lan, {
    productType: 'GATEWAY',
    productClass: 'KOV200-P',
    software: kumaFirmware(31),
  });
  const accessPoints = [1, 2].map(() => addDevice(world, lan, { productType: 'KIV', productClass: 'KIV40' }));
  for (const accessPoint of accessPoints) plug(router, accessPoint);
  Object.assign(accessPoints[0] ?? {}, { role: 'master' });
  lan.mainSn = accessPoints[0]?.serialNumber ?? '';
};

/**
 * Adds new devices that are not set up yet: a gateway with a switch and access points, a single access point, and
 * routers.
 */
const addNewDevices = (world: World) => {
  const lan = addLan(world, { id: 'new', name: 'New devices', ssids: [{ name: '@Tolvar-m7F3A' }] });
  const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU32' });
  const accessSwitch = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ5-P' });
  plug(gateway, accessSwitch);
  for (let i = 0; i < 2; i++) plug(accessSwitch, addDevice(world, lan, { productType: 'KIV', productClass: 'KIV40' }));
  const accessPointLan = addLan(world, { id: 'new-ap', name: 'New access point', ssids: [{ name: '@Tolvar-s5C21' }] });
  addDevice(world, accessPointLan, { productType: 'KIV', productClass: 'KIV24' });
  // `router` holds the LAN that `addLan` returns, not a device; the device is added to it in the
  // next step.
  const router = addLan(world, { id: 'new-router', name: 'New home router', ssids: [{ name: '@Tolvar-m2B90' }] });
  addDevice(world, router, { productType: 'WIM', productClass: 'ZO-K1' });
  addNewCommandLineRouter(world);
};

/**
 * The place changes with each index and the use after every ten, so index 37 gives `Hill Clinic
 * 38`. The 100 pairs repeat from index 100 on, and the running number keeps the names distinct.
 */
const placeNames = ['Harbor', 'Maple', 'Cedar', 'Willow', 'Orchard', 'Station', 'Garden', 'Hill', 'Lake', 'Market'];
const useNames = [
  'Hotel',
  'Office',
  'School',
  'Clinic',
  'Shop',
  'Villa',
  'Warehouse',
  'Library',
  'Restaurant',
  'Studio',
];

/** Adds `count` small networks, each with a gateway and an access point. Every seventh access point is offline. */
const addManyNetworks = (world: World, tenantId: number, count: number) => {
  for (let i = 0; i < count; i++) {
    const name = `${placeNames[i % 10]} ${useNames[Math.floor(i / 10) % 10]} ${i + 1}`;
    const lan = addLan(world, { id: `many-${i}`, name, ssids: [{ name: `Site ${i + 1}`, password: 'Site-2026' }] });
    const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU32', hostName: 'Gateway' });
    // `i % 7` is 0 for the indexes 0, 7, 14 and so on, so the very first access point is already
    // offline.
    const accessPoint = addDevice(world, lan, {
      productType: 'KIV',
      productClass: 'KIV24',
      hostName: 'Hall',
      status: i % 7 ? 'ON' : 'OFF',
    });
    plug(gateway, accessPoint);
    // Padding the index to ten digits gives ids of equal length, such as `many0000000037` for
    // index 37. Creation times step back by one hour per network: the first is one hour old, and
    // the 500th is 500 hours old.
    addNetwork(world, [lan], {
      name,
      tenantId,
      lnid: `many${i.toString().padStart(10, '0')}`,
      createTime: world.clock.now() - (i + 1) * 3600000,
    });
  }
};

/**
 * Used as a divisor, not as a limit: 470 access points give 29 switches, and the 6 left over go to
 * the first six switches, which then carry 17.
 */
const POINTS_PER_SWITCH = 16;

/**
 * Adds a network with 500 devices (a gateway, 29 switches and 470 access points), and one with two devices to compare.
 */
const addLargeNetwork = (world: World, tenantId: number) => {
  for (const { name, points, clients } of [
    { name: 'Grand Resort', points: 470, clients: 2000 },
    { name: 'Corner Shop', points: 1, clients: 12 },
  ]) {
    const lan = addLan(world, { id: name, name, ssids: [{ name, password: 'Wide-2026' }] });
    const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU50-P', hostName: 'Gateway' });
    const switches = Array.from({ length: Math.floor(points / POINTS_PER_SWITCH) }, (_, i) => {
      const device = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ18-P', hostName: `Switch ${i + 1}` });
      plug(gateway, device);
      return device;
    });
    const accessPoints = Array.from({ length: points }, (_, i) => {
      const productClass = i % 3 ? 'KIV24' : 'KIV40';
      const accessPoint = addDevice(world, lan, { productType: 'KIV', productClass, hostName: `Room ${i + 100}` });
      // Deals the access points round the switches in turn. The corner shop has no switches,
      // because 1 / 16 rounds down to 0; `i % 0` is then NaN, the lookup gives undefined, and its
      // access point goes straight into the gateway.
      plug(switches[i % switches.length] ?? gateway, accessPoint);
      return accessPoint;
    });
    addNetwork(world, [lan], { name, tenantId, lnid: name.replace(' ', '').toLowerCase() });
    addClients(world, lan, clients, accessPoints, { switches });
  }
};

/**
 * Fills a new world with what `site` names: accounts, networks, devices, companies, and the Wi-Fis around a new phone.
 * `networks` is the number of networks of the site "large".
 */
export const fillWorld = (world: World, site: SiteName, networks = 500) => {
  // Leaves before any account is made, so `newPhone` and `strangers` keep whatever the new world
  // had.
  if (site === 'empty') return;
  const installer = addAccount(world, {
    account: 'installer@example.com',
    name: 'Alex Moreno',
    phone: '19900000001',
    team: 'Brightline Networks',
  });
  const colleague = addAccount(world, {
    account: 'colleague@example.com',
    name: '陈静',
    phone: '19900000002',
    team: 'Chen Network Services',
  });
  const owner = addAccount(world, {
    account: 'owner@example.com',
    name: 'Sofia Berg',
    phone: '19900000003',
    team: 'Birch Road 7',
    kind: 'home',
  });
  addAccount(world, {
    account: 'waiting@example.com',
    name: 'Sam Ito',
    phone: '19900000004',
    team: 'Ito Systems',
    activated: false,
  });
  addHotel(world, installer.tenant.id);
  addOffice(world, installer.tenant.id);
  addVilla(world, installer.tenant.id);
  addClinic(world, installer.tenant.id);
  addQuarry(world, installer.tenant.id);
  addSharedCafe(world, colleague.tenant.id, installer.account.id);
  // Must come before `addMoreHomes`, whose gadgets go into the LAN `home`; without that LAN they
  // are skipped silently.
  addBirchRoad(world, owner.tenant.id);
  addNewDevices(world);
  if (site === 'wide') addLargeNetwork(world, installer.tenant.id);
  if (site === 'twoLines') addTwoLineDepot(world, installer.tenant.id);
  if (site === 'bridges') addMoreBridges(world, installer.tenant.id);
  if (site === 'kuma') {
    addKumaNetworks(world, installer.tenant.id);
    addMuseum(world, installer.tenant.id);
  }
  // `networks` has an effect just here; the other sites ignore it.
  if (site === 'large') addManyNetworks(world, installer.tenant.id, networks);
  addNewBridges(world);
  // Creates staff accounts of its own, so it has to run before the loop below for that loop to see
  // them.
  addCompanies(world, installer, colleague);
  // These installers have answered the questions about their work.
  for (const { kind, name, documents } of world.accounts)
    if (kind === 'installer') documents.profileAnswers = [1, 1, [1, 2], 1, [name, null]];
  const newRouterLanIds = addNewHomeRouters(world);
  // Changes the first home as well as adding others. The ids it returns, like those of the new
  // routers, are needed for the list of near places that follows.
  const homeLanIds = addMoreHomes(world, owner.tenant.id, owner.account.id);
  // The ids are listed whatever the site is. Those of the museum and of the networks from `large`
  // and `wide` are not spelled out here, although their Wi-Fi passwords still get into `known`
  // below.
  const nearLanIds = [
    'hotel',
    'new',
    'new-ap',
    'new-router',
    'office',
    'villa',
    'clinic',
    'cafe',
    'home',
    'quarry',
    'new-kov',
    'depot',
    ...bridgeLanIds,
    ...newRouterLanIds,
    ...homeLanIds,
  ];
  // `known` is a snapshot of the Wi-Fi names and passwords of all LANs, so a LAN added after this
  // step would be missing. Where two LANs use the same Wi-Fi name, the later one's password wins,
  // as `Object.fromEntries` keeps the last entry for a key.
  world.newPhone = {
    near: nearLanIds,
    ssid: 'HarborView-Staff',
    ip: '192.168.110.250',
    known: Object.fromEntries(
      world.lans.flatMap((lan) =>
        (lan.documents.wireless.ssidList as { ssidName: string; password: string }[]).map((ssid) => [
          ssid.ssidName,
          ssid.password,
        ]),
      ),
    ),
  };
  // Both networks get these fields by spreading and differ in name, address, level and frequency:
  // one is in the 2.4 GHz band and one in the 5 GHz band. They are not part of `world.lans`, so
  // they add nothing to `known`.
  const foreignWifi = { password: 'unknown', lanId: '', deviceSn: '', alone: false };
  world.strangers = [
    { ...foreignWifi, ssid: 'Upstairs neighbours', bssid: '5E:11:22:33:44:01', level: -71, frequency: 2462 },
    { ...foreignWifi, ssid: '楼下咖啡', bssid: '5E:11:22:33:44:02', level: -78, frequency: 5220 },
  ];
};
