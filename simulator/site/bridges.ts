import { bridgeFirmware } from '../models';
import type { Device, Lan, World } from '../world';
import { addDevice, addLan, addNetwork, DAY } from './make';

type Bridge = Partial<Device> & { productClass: string; mac: string };

/** Adds a link of wireless bridges: its head at the recorder, and the far ends at the cameras. */
const addLink = (world: World, lan: Lan, head: Bridge, ...farEnds: Bridge[]) => {
  const addBridge = (options: Bridge, role: string) =>
    addDevice(world, lan, {
      ...{ productType: 'PYK', role, hostName: 'Tolvar', software: bridgeFirmware(), recommended: bridgeFirmware(5) },
      ip: lan.gateway.replace(/\d+$/, `${Number.parseInt(options.mac.slice(-2), 16)}`),
      ...options,
    });
  const headBridge = addBridge(head, 'ap');
  Object.assign(headBridge.radios[1] ?? {}, { channel: 149, bandwidth: 40 });
  return [headBridge, ...farEnds.map((farEnd) => addBridge({ parentSn: headBridge.serialNumber, ...farEnd }, 'cpe'))];
};

const macWith = (end: string) => `16:B9:60:00:${end}`;

/** Adds cameras at the far end of a link. */
const addCameras = (world: World, farEnd: Device | undefined, names: string[]) => {
  names.forEach((name, i) => {
    if (!farEnd) return;
    world.clients.push({
      ...{ name, vendor: 'Pinebox', kind: 'camera', mac: `3A:63:0C:00:C0:${farEnd.mac.slice(-2, -1)}${i}` },
      ...{ ip: farEnd.ip.replace(/\d+$/, `${101 + i}`), lanId: farEnd.lanId, parentSn: farEnd.serialNumber },
      ...{ parentPort: 'LAN1', ssid: '', band: '', rssi: 0, online: true, since: world.clock.now() - DAY },
      ...{ upRate: 4e6, downRate: 2e4, upBytes: 4e10, downBytes: 2e8 },
    });
  });
};

/** Adds a quarry: two wireless bridges that connect a camera's place with the gatehouse. */
export const addQuarry = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'quarry',
    name: 'Quarry camera link',
    gateway: '192.168.60.1',
    ssids: [{ name: 'Quarry-Bridges', password: 'Quarry-2026' }],
  });
  addLink(
    world,
    lan,
    { productClass: 'PYK50', hostName: 'Gatehouse', mac: macWith('6E:10') },
    { productClass: 'PYK50', hostName: 'Crane', mac: macWith('6E:24') },
  );
  addNetwork(world, [lan], {
    name: 'Quarry camera link',
    tenantId,
    lnid: 'quarrylink0001',
    createTime: world.clock.now() - 5 * DAY,
  });
};

/** Adds two new wireless bridges. They are linked from the start. */
export const addNewBridges = (world: World) => {
  const lan = addLan(world, { id: 'new-bridges', name: 'New bridges', gateway: '192.168.61.1' });
  addLink(
    world,
    lan,
    { productClass: 'PYK50', mac: macWith('4A:21') },
    { productClass: 'PYK50', mac: macWith('4A:22') },
  );
};

/** Adds two new wireless bridges of an older model, whose projects only the phone knows. */
const addOldBridges = (world: World) => {
  const lan = addLan(world, { id: 'old-bridges', name: 'Older bridges', gateway: '192.168.62.1' });
  const model = { productClass: 'PYK01' };
  const [, farEnd] = addLink(world, lan, { ...model, mac: macWith('3C:31') }, { ...model, mac: macWith('3C:32') });
  addCameras(world, farEnd, ['Gate camera', 'Yard camera']);
};

/**
 * Adds a harbour: a wireless bridge that is linked to three others. The links are good, fair and poor, and the bridge
 * had to leave a channel for a radar.
 */
const addHarbour = (world: World, tenantId: number) => {
  const lan = addLan(world, { id: 'harbour', name: 'Harbour wall', gateway: '192.168.63.1' });
  const farEndWith = (hostName: string, end: string, rssi: number, rate: number) => ({
    productClass: 'PYK300',
    hostName,
    mac: macWith(end),
    documents: { link: { rssi, rate } },
  });
  const [head, lighthouse, pier] = addLink(
    world,
    lan,
    // The cloud's password for it is an old one.
    {
      productClass: 'PYK300',
      hostName: 'Harbour office',
      mac: macWith('8D:41'),
      documents: { cloudPassword: 'Old-2025' },
    },
    farEndWith('Lighthouse', '8D:42', -58, 780),
    farEndWith('Pier', '8D:43', -69, 390),
    farEndWith('Fuel dock', '8D:44', -78, 130),
  );
  if (head) head.documents.radar = { channel: '100', time: '2026-06-01 08:00' };
  addCameras(world, lighthouse, ['Entrance camera']);
  addCameras(world, pier, ['Ferry camera', 'Crane camera']);
  addNetwork(world, [lan], {
    name: 'Harbour wall',
    tenantId,
    lnid: 'harbourwall001',
    createTime: world.clock.now() - 40 * DAY,
  });
};

/** Adds two bridges at the quarry: a new one, and one of another network. */
const addLooseBridges = (world: World) => {
  const lan = world.lans.find(({ id }) => id === 'quarry');
  const head = world.devices.find(({ hostName }) => hostName === 'Gatehouse');
  if (!lan || !head) return;
  const farEnd = { productType: 'PYK', productClass: 'PYK50', role: 'cpe', software: bridgeFirmware() };
  const linkedBridge = { ...farEnd, parentSn: head.serialNumber };
  addDevice(world, lan, { ...linkedBridge, hostName: 'Tolvar', mac: macWith('6E:37'), ip: '192.168.60.55' });
  addDevice(world, lan, {
    ...{ ...linkedBridge, hostName: 'Old mill', mac: macWith('6E:48'), ip: '192.168.60.72' },
    ...{ networkId: 'oldmill0000001', networkName: 'Old mill', password: 'Mill-2026' },
  });
};

export const addMoreBridges = (world: World, tenantId: number) => {
  addLooseBridges(world);
  addOldBridges(world);
  addHarbour(world, tenantId);
};

export const bridgeLanIds = ['new-bridges', 'old-bridges', 'harbour'];
