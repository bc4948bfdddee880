import { dottedMacOf } from '../cloudWorld';
import { firmware } from '../models';
import type { Client, Lan, World } from '../world';
import { addAccount, addClients, addDevice, addLan, addNetwork, DAY, makeWirelessDocument, type Ssid } from './make';

/** Homes are in this computer's time zone, so that their hours follow its clock. */
const timezone = Intl.DateTimeFormat().resolvedOptions().timeZone;

const router = { productType: 'WIM', productClass: 'ZO-K1' };

/** Adds a home with a router in the living room, and a second one in the study that is linked to it by radio. */
export const addBirchRoad = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'home',
    name: 'Birch Road 7',
    gateway: '192.168.50.1',
    ssids: [{ name: 'BirchRoad7', password: 'Birch-2026' }],
  });
  const main = addDevice(world, lan, { ...router, hostName: 'Living room' });
  const relay = 'wirelessBridge';
  const node = addDevice(world, lan, { ...router, hostName: 'Study', relayMode: relay, forwardMode: relay });
  node.parentSn = main.serialNumber;
  addNetwork(world, [lan], {
    timezone,
    name: 'Birch Road 7',
    tenantId,
    lnid: 'birchroad00007',
    sceneType: 'DEWELLING',
    keyValues: { networkScene: 'home' },
    createTime: world.clock.now() - 20 * DAY,
  });
  addClients(world, lan, 9, [main, node], { seed: 23 });
};

/** The home's Wi-Fis beside the first one. No page of the home editions changes "Studio". */
const moreWifi: (Ssid & { wlanId: string; relatedRadio?: string })[] = [
  { name: 'BirchRoad7-Smart', password: 'Lights-2026', wlanId: '3', relatedRadio: '1' },
  { name: 'Studio', password: 'Lodger-2026', wlanId: '5' },
  { name: 'BirchRoad7-Guests', password: 'welcome-2026', wlanId: '8', guest: true },
];

const gadgets: Pick<Client, 'name' | 'kind' | 'ssid' | 'vendor'>[] = [
  { name: 'Hall light', kind: 'light', ssid: 'BirchRoad7-Smart', vendor: 'Pinebox' },
  { name: 'Heating', kind: 'thermostat', ssid: 'BirchRoad7-Smart', vendor: 'Pinebox' },
  { name: 'Front door', kind: 'camera', ssid: 'BirchRoad7-Smart', vendor: 'Pinebox' },
  { name: "Leo's tablet", kind: 'tablet', ssid: 'BirchRoad7', vendor: 'Velwick' },
  { name: "Mia's phone", kind: 'phone', ssid: 'BirchRoad7', vendor: 'OPPO' },
  { name: "Jonas' phone", kind: 'phone', ssid: 'BirchRoad7-Guests', vendor: 'vivo' },
];

/** Adds the first home's other Wi-Fis, with lights, a camera and the phones of guests. */
const addGadgets = (world: World) => {
  const lan = world.lans.find(({ id }) => id === 'home');
  const main = world.devices.find(({ serialNumber }) => serialNumber === lan?.mainSn);
  if (!lan || !main) return;
  const rows = makeWirelessDocument(world, moreWifi).ssidList.map((row, index) => {
    const { wlanId, relatedRadio = row.relatedRadio } = moreWifi[index] ?? row;
    return { ...row, wlanId, relatedRadio };
  });
  lan.documents.wireless.ssidList.push(...rows);
  addClients(world, lan, gadgets.length, [main], { seed: 31 });
  for (const [index, client] of world.clients.slice(-gadgets.length).entries()) {
    const isSmart = gadgets[index]?.ssid === 'BirchRoad7-Smart';
    Object.assign(client, gadgets[index], { online: true, ...(isSmart ? { band: '2.4G' } : {}) });
  }
};

/** Limits the Internet for two children's devices, one of them offline, and keeps a third client offline at night. */
const guardChildren = (world: World, lan: Lan) => {
  const [onlineClient, offlineClient, otherClient] = world.clients.filter(({ lanId }) => lanId === lan.id);
  const network = world.networks.find(({ name }) => name === lan.name);
  if (!onlineClient || !offlineClient || !otherClient || !network) return;
  Object.assign(onlineClient, { name: "Nils' phone", kind: 'phone', online: true });
  Object.assign(offlineClient, { name: "Ella's tablet", kind: 'tablet', online: false });
  world.documents.aliases = { ...world.documents.aliases, [dottedMacOf(offlineClient.mac)]: offlineClient.name };
  const limits = { urlFbtEnable: true, appFbtList: ['网络游戏'], urlFbtList: ['play.example.com'] };
  network.documents.guards = [onlineClient, offlineClient].map(({ mac }, id) => ({
    mac: dottedMacOf(mac),
    sn: lan.mainSn,
    pause: 0,
    disconnect: 0,
    auditPolicy: { id, ...limits },
  }));
  const night = [
    ['00:00', '06:00'],
    ['23:00', '23:59'],
  ];
  const time = Object.fromEntries(['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'].map((day) => [day, night]));
  const rule = { type: 'cycle', ruleName: 'night', target: 'REJECT', tmngtName: 'SELF_DEFINED', time };
  lan.documents.accessCtrl = { version: '1.0.0', configId: 0, list: [{ ...rule, mac: otherClient.mac.toLowerCase() }] };
};

/**
 * Adds two more homes of the same owner, and one of another account that he may only read. His first home also gets
 * more Wi-Fis and clients. Returns the ids of the new places with devices.
 */
export const addMoreHomes = (world: World, tenantId: number, ownerId: number) => {
  addGadgets(world);
  const addHome = (name: string, id: string, gateway: string) =>
    addLan(world, { id, name, gateway, ssids: [{ name: name.replaceAll(' ', ''), password: 'Home-2026' }] });
  const networkOptions = { sceneType: 'DEWELLING', keyValues: { networkScene: 'home' } };

  const gardenHome = addHome('Garden Street 3', 'garden', '192.168.51.1');
  // Its firmware keeps the children's times as plain access rules.
  const gardenRouter = addDevice(world, gardenHome, {
    ...router,
    hostName: 'Hall',
    software: firmware(60),
  });
  addNetwork(world, [gardenHome], {
    timezone,
    ...networkOptions,
    name: gardenHome.name,
    tenantId,
    lnid: 'gardenstreet03',
    createTime: world.clock.now() - 200 * DAY,
  });
  addClients(world, gardenHome, 5, [gardenRouter], { seed: 37 });

  addNetwork(world, [], {
    timezone,
    ...networkOptions,
    name: 'Lake cabin',
    tenantId,
    lnid: 'lakecabin00001',
    createTime: world.clock.now() - 300 * DAY,
  });

  const { tenant } = addAccount(world, {
    account: 'parents@example.com',
    name: 'Ingrid Berg',
    phone: '19900000031',
    team: 'Mill Lane 12',
    kind: 'home',
  });
  const parentsHome = addHome('Mill Lane 12', 'parents', '192.168.52.1');
  const parentsRouter = addDevice(world, parentsHome, { ...router, hostName: 'Kitchen' });
  addNetwork(world, [parentsHome], {
    timezone,
    ...networkOptions,
    name: parentsHome.name,
    tenantId: tenant.id,
    lnid: 'milllane000012',
    createTime: world.clock.now() - 250 * DAY,
    shares: [{ accountId: ownerId, privilege: 'READ', shareCode: 'H4R8T2', since: world.clock.now() - 5 * DAY }],
  });
  addClients(world, parentsHome, 4, [parentsRouter], { seed: 41 });
  guardChildren(world, parentsHome);
  return [gardenHome.id, parentsHome.id];
};
