import { kumaFirmware } from '../models';
import type { World } from '../world';
import { bridgePlaces, moreBridges, newBridges, quarry } from './bridges';
import { addRecorder } from './cameras';
import { addCompanies } from './companies';
import { enterprise } from './enterprise';
import { birchRoad, moreHomes } from './home';
import { kuma } from './kuma';
import { addAccount, addClients, addDevice, addLan, addNetwork, DAY, plug } from './make';
import { newHomeRouters } from './newHomeRouters';
import { twoLines } from './twoLines';

export type SiteName = 'standard' | 'large' | 'wide' | 'kuma' | 'twoLines' | 'bridges' | 'empty';

const hotel = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'hotel',
    name: 'Harbor View Hotel',
    ssids: [
      { name: 'HarborView-Guest', password: 'welcome-2026', vlan: 20, guest: true },
      { name: 'HarborView-Staff', password: 'Staff-2026' },
    ],
  });
  const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU50-P', hostName: 'Hotel gateway' });
  const core = addDevice(world, lan, { productType: 'FEP', productClass: 'FEP224-P', hostName: 'Core switch' });
  plug(gateway, core);
  const floors = (['LQ26-P', 'LQ26-P', 'LQ18-P'] as const).map((productClass, i) => {
    const floor = addDevice(world, lan, { productType: 'LOQ', productClass, hostName: `Floor ${i + 1} switch` });
    plug(core, floor);
    return floor;
  });
  const points = Array.from({ length: 24 }, (_, i) => {
    const floor = Math.floor(i / 8);
    const place = i % 8 === 0 ? 'lobby' : i % 8 === 7 ? 'terrace' : `room ${floor + 1}0${i % 8}`;
    const outside = i % 8 === 7;
    const point = addDevice(world, lan, {
      productType: outside ? 'HUX' : 'KIV',
      productClass: outside ? 'HUX50' : i % 8 === 0 ? 'KIV60' : 'KIV40',
      hostName: `Floor ${floor + 1} ${place}`,
      status: i === 13 ? 'OFF' : i === 22 ? 'NEVER_ON' : 'ON',
    });
    plug(floors[floor] ?? core, point);
    return point;
  });
  addNetwork(world, [lan], {
    name: 'Harbor View Hotel',
    tenantId,
    lnid: 'harborview0001',
    sceneType: 'HOTEL',
    keyValues: { networkScene: 'hotel' },
  });
  const online = points.filter(({ status }) => status === 'ON');
  addClients(world, lan, 200, online, [core, ...floors]);
  addRecorder(world, lan.id);
  for (const point of points.slice(0, 3)) point.recommended = point.software.replace('P2', 'P5');
};

const office = (world: World, tenantId: number) => {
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
  const access = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ10-P', hostName: 'Office switch' });
  plug(gateway, access);
  const points = ['Open space', 'Meeting room', 'Reception'].map((hostName) => {
    const point = addDevice(world, lan, {
      productType: 'KIV',
      productClass: 'KIV24',
      hostName,
    });
    plug(access, point);
    return point;
  });
  addNetwork(world, [lan], {
    name: 'Maple Street Office',
    tenantId,
    lnid: 'maplestreet001',
    sceneType: 'SMB',
    keyValues: { networkScene: 'office' },
    createTime: world.clock.now() - 31 * DAY,
  });
  addClients(world, lan, 24, points, [access], 11);
  // Plugged in, but not in the network: a new device, and one of another network.
  const fresh = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV40', setupSsid: '@Tolvar-s9D40' });
  const moved = addDevice(world, lan, {
    productType: 'KIV',
    productClass: 'KIV24',
    hostName: 'Old branch',
    networkId: 'oldbranch00001',
    networkName: 'Old branch',
    password: 'Branch-2026',
  });
  for (const device of [fresh, moved]) plug(access, device);
};

const villa = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'villa',
    name: 'Cedar Lane Villa',
    gateway: '192.168.20.1',
    ssids: [{ name: 'CedarLane', password: 'Cedar-2026' }],
  });
  const router = addDevice(world, lan, { productType: 'ZOQ', productClass: 'ZOQ18', hostName: 'Villa router' });
  const point = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV20', hostName: 'Upstairs' });
  plug(router, point);
  addNetwork(world, [lan], {
    name: 'Cedar Lane Villa',
    tenantId,
    lnid: 'cedarlane00001',
    sceneType: 'VILLA',
    keyValues: { networkScene: 'home' },
    createTime: world.clock.now() - 12 * DAY,
  });
  addClients(world, lan, 11, [router, point], [], 13);
};

/** A command-line router, with an access point that keeps the network's settings. */
const clinic = (world: World, tenantId: number) => {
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
  const points = ['Ward', 'Waiting room'].map((hostName) => {
    const point = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV24', hostName });
    plug(router, point);
    return point;
  });
  Object.assign(points[0] ?? {}, { role: 'master' });
  lan.mainSn = points[0]?.serialNumber ?? '';
  addNetwork(world, [lan], {
    name: 'Riverside Clinic',
    tenantId,
    lnid: 'riverside00001',
    createTime: world.clock.now() - 200 * DAY,
  });
  addClients(world, lan, 16, points, [], 17);
};

const shared = (world: World, tenantId: number, guestId: number) => {
  const lan = addLan(world, {
    id: 'cafe',
    name: 'Old Town Café',
    gateway: '192.168.40.1',
    ssids: [{ name: 'OldTown-Cafe', password: 'coffee-2026' }],
  });
  const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU31', hostName: 'Café gateway' });
  const point = addDevice(world, lan, { productType: 'KIV', productClass: 'KIV24', hostName: 'Bar' });
  plug(gateway, point);
  const since = world.clock.now() - 3 * DAY;
  addNetwork(world, [lan], {
    name: 'Old Town Café',
    tenantId,
    lnid: 'oldtowncafe001',
    createTime: world.clock.now() - 90 * DAY,
    shares: [{ accountId: guestId, privilege: 'WRITE', shareCode: 'K7M2P9', since }],
  });
  addClients(world, lan, 14, [point], [], 19);
};

/** New devices with a command-line router. An access point is the main device. */
const unpackedRouter = (world: World) => {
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
  const points = [1, 2].map(() => addDevice(world, lan, { productType: 'KIV', productClass: 'KIV40' }));
  for (const point of points) plug(router, point);
  Object.assign(points[0] ?? {}, { role: 'master' });
  lan.mainSn = points[0]?.serialNumber ?? '';
};

/** New devices: cabled, but not configured. */
const unpacked = (world: World) => {
  const set = addLan(world, { id: 'new', name: 'New devices', ssids: [{ name: '@Tolvar-m7F3A' }] });
  const gateway = addDevice(world, set, { productType: 'VUX', productClass: 'VU32' });
  const access = addDevice(world, set, { productType: 'LOQ', productClass: 'LQ5-P' });
  plug(gateway, access);
  for (let i = 0; i < 2; i++) plug(access, addDevice(world, set, { productType: 'KIV', productClass: 'KIV40' }));
  const alone = addLan(world, { id: 'new-ap', name: 'New access point', ssids: [{ name: '@Tolvar-s5C21' }] });
  addDevice(world, alone, { productType: 'KIV', productClass: 'KIV24' });
  const router = addLan(world, { id: 'new-router', name: 'New home router', ssids: [{ name: '@Tolvar-m2B90' }] });
  addDevice(world, router, { productType: 'WIM', productClass: 'ZO-K1' });
  unpackedRouter(world);
};

const places = ['Harbor', 'Maple', 'Cedar', 'Willow', 'Orchard', 'Station', 'Garden', 'Hill', 'Lake', 'Market'];
const uses = ['Hotel', 'Office', 'School', 'Clinic', 'Shop', 'Villa', 'Warehouse', 'Library', 'Restaurant', 'Studio'];

const many = (world: World, tenantId: number, count: number) => {
  for (let i = 0; i < count; i++) {
    const name = `${places[i % 10]} ${uses[Math.floor(i / 10) % 10]} ${i + 1}`;
    const lan = addLan(world, { id: `many-${i}`, name, ssids: [{ name: `Site ${i + 1}`, password: 'Site-2026' }] });
    const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU32', hostName: 'Gateway' });
    const point = addDevice(world, lan, {
      productType: 'KIV',
      productClass: 'KIV24',
      hostName: 'Hall',
      status: i % 7 ? 'ON' : 'OFF',
    });
    plug(gateway, point);
    addNetwork(world, [lan], {
      name,
      tenantId,
      lnid: `many${i.toString().padStart(10, '0')}`,
      createTime: world.clock.now() - (i + 1) * 3600000,
    });
  }
};

/** A very large network, and a small one. */
const wide = (world: World, tenantId: number) => {
  for (const { name, points, clients } of [
    { name: 'Grand Resort', points: 470, clients: 2000 },
    { name: 'Corner Shop', points: 1, clients: 12 },
  ]) {
    const lan = addLan(world, { id: name, name, ssids: [{ name, password: 'Wide-2026' }] });
    const gateway = addDevice(world, lan, { productType: 'VUX', productClass: 'VU50-P', hostName: 'Gateway' });
    const switches = Array.from({ length: Math.ceil(points / 16) - (points > 16 ? 1 : 0) }, (_, i) => {
      const device = addDevice(world, lan, { productType: 'LOQ', productClass: 'LQ18-P', hostName: `Switch ${i + 1}` });
      plug(gateway, device);
      return device;
    });
    const allDevices = Array.from({ length: points }, (_, i) => {
      const productClass = i % 3 ? 'KIV24' : 'KIV40';
      const point = addDevice(world, lan, { productType: 'KIV', productClass, hostName: `Room ${i + 100}` });
      plug(switches[i % switches.length] ?? gateway, point);
      return point;
    });
    addNetwork(world, [lan], { name, tenantId, lnid: name.replace(' ', '').toLowerCase() });
    addClients(world, lan, clients, allDevices, switches);
  }
};

export const fillWorld = (world: World, site: SiteName, networks = 500) => {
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
  hotel(world, installer.tenant.id);
  office(world, installer.tenant.id);
  villa(world, installer.tenant.id);
  clinic(world, installer.tenant.id);
  quarry(world, installer.tenant.id);
  shared(world, colleague.tenant.id, installer.account.id);
  birchRoad(world, owner.tenant.id);
  unpacked(world);
  if (site === 'wide') wide(world, installer.tenant.id);
  if (site === 'twoLines') twoLines(world, installer.tenant.id);
  if (site === 'bridges') moreBridges(world, installer.tenant.id);
  if (site === 'kuma') {
    kuma(world, installer.tenant.id);
    enterprise(world, installer.tenant.id);
  }
  if (site === 'large') many(world, installer.tenant.id, networks);
  newBridges(world);
  addCompanies(world, installer, colleague);
  // These installers have answered the questions about their work.
  for (const { kind, name, documents } of world.accounts)
    if (kind === 'installer') documents.profileAnswers = [1, 1, [1, 2], 1, [name, null]];
  const boxes = newHomeRouters(world);
  const homes = moreHomes(world, owner.tenant.id, owner.account.id);
  const near = [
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
    ...bridgePlaces,
    ...boxes,
    ...homes,
  ];
  world.newPhone = {
    near,
    ssid: 'HarborView-Staff',
    ip: '192.168.110.250',
    known: Object.fromEntries(
      world.lans.flatMap((lan) =>
        (lan.documents.wireless.ssidList as { ssidName: string; password: string }[]).map((row) => [
          row.ssidName,
          row.password,
        ]),
      ),
    ),
  };
  const stranger = { password: 'unknown', lanId: '', deviceSn: '', alone: false };
  world.strangers = [
    { ...stranger, ssid: 'Upstairs neighbours', bssid: '5E:11:22:33:44:01', level: -71, frequency: 2462 },
    { ...stranger, ssid: '楼下咖啡', bssid: '5E:11:22:33:44:02', level: -78, frequency: 5220 },
  ];
};
