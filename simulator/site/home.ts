import { dotted } from '../cloudWorld';
import { firmware } from '../models';
import type { Client, Lan, World } from '../world';
import { addAccount, addClients, addDevice, addLan, addNetwork, DAY, type Ssid, wirelessDocument } from './make';

/** Homes are in this computer's time zone, so that their hours follow its clock. */
const timezone = Intl.DateTimeFormat().resolvedOptions().timeZone;

const router = { productType: 'WIM', productClass: 'ZO-K1' };

/** A house with a mesh node in the study. */
export const birchRoad = (world: World, tenantId: number) => {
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
  addClients(world, lan, 9, [main, node], [], 23);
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

const addGadgets = (world: World) => {
  const lan = world.lans.find(({ id }) => id === 'home');
  const main = world.devices.find(({ serialNumber }) => serialNumber === lan?.mainSn);
  if (!lan || !main) return;
  const rows = wirelessDocument(world, moreWifi).ssidList.map((row, index) => {
    const { wlanId, relatedRadio = row.relatedRadio } = moreWifi[index] ?? row;
    return { ...row, wlanId, relatedRadio };
  });
  lan.documents.wireless.ssidList.push(...rows);
  addClients(world, lan, gadgets.length, [main], [], 31);
  for (const [index, client] of world.clients.slice(-gadgets.length).entries()) {
    const isSmart = gadgets[index]?.ssid === 'BirchRoad7-Smart';
    Object.assign(client, gadgets[index], { online: true, ...(isSmart ? { band: '2.4G' } : {}) });
  }
};

/** Adds guards for two children's devices, one of them offline, and a rule that keeps a third client offline at night. */
const guardChildren = (world: World, lan: Lan) => {
  const [here, away, otherClient] = world.clients.filter(({ lanId }) => lanId === lan.id);
  const network = world.networks.find(({ name }) => name === lan.name);
  if (!here || !away || !otherClient || !network) return;
  Object.assign(here, { name: "Nils' phone", kind: 'phone', online: true });
  Object.assign(away, { name: "Ella's tablet", kind: 'tablet', online: false });
  world.documents.aliases = { ...world.documents.aliases, [dotted(away.mac)]: away.name };
  const limits = { urlFbtEnable: true, appFbtList: ['网络游戏'], urlFbtList: ['play.example.com'] };
  network.documents.guards = [here, away].map(({ mac }, id) => ({
    mac: dotted(mac),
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

/** Adds more homes of the same owner, and one that he may only read. */
export const moreHomes = (world: World, tenantId: number, ownerId: number) => {
  addGadgets(world);
  const place = (name: string, id: string, gateway: string) =>
    addLan(world, { id, name, gateway, ssids: [{ name: name.replaceAll(' ', ''), password: 'Home-2026' }] });
  const network = { sceneType: 'DEWELLING', keyValues: { networkScene: 'home' } };

  const garden = place('Garden Street 3', 'garden', '192.168.51.1');
  // Its firmware keeps the children's times as plain access rules.
  const older = addDevice(world, garden, {
    ...router,
    hostName: 'Hall',
    software: firmware(60),
  });
  addNetwork(world, [garden], {
    timezone,
    ...network,
    name: garden.name,
    tenantId,
    lnid: 'gardenstreet03',
    createTime: world.clock.now() - 200 * DAY,
  });
  addClients(world, garden, 5, [older], [], 37);

  addNetwork(world, [], {
    timezone,
    ...network,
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
  const parents = place('Mill Lane 12', 'parents', '192.168.52.1');
  const theirs = addDevice(world, parents, { ...router, hostName: 'Kitchen' });
  addNetwork(world, [parents], {
    timezone,
    ...network,
    name: parents.name,
    tenantId: tenant.id,
    lnid: 'milllane000012',
    createTime: world.clock.now() - 250 * DAY,
    shares: [{ accountId: ownerId, privilege: 'READ', shareCode: 'H4R8T2', since: world.clock.now() - 5 * DAY }],
  });
  addClients(world, parents, 4, [theirs], [], 41);
  guardChildren(world, parents);
  return [garden.id, parents.id];
};
