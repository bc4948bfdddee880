import { bridgeFirmware } from '../models';
import type { Device, Lan, World } from '../world';
import { addDevice, addLan, addNetwork, DAY } from './make';

type Bridge = Partial<Device> & { productClass: string; mac: string };

/** Adds a link: its head at the recorder, and the far ends at the cameras. */
const link = (world: World, lan: Lan, head: Bridge, ...far: Bridge[]) => {
  const add = (options: Bridge, role: string) =>
    addDevice(world, lan, {
      ...{ productType: 'PYK', role, hostName: 'Tolvar', software: bridgeFirmware(), recommended: bridgeFirmware(5) },
      ip: lan.gateway.replace(/\d+$/, `${Number.parseInt(options.mac.slice(-2), 16)}`),
      ...options,
    });
  const near = add(head, 'ap');
  Object.assign(near.radios[1] ?? {}, { channel: 149, bandwidth: 40 });
  return [near, ...far.map((one) => add({ parentSn: near.serialNumber, ...one }, 'cpe'))];
};

const mac = (end: string) => `16:B9:60:00:${end}`;

/** Adds cameras at the far end of a link. */
const addCameras = (world: World, far: Device | undefined, names: string[]) => {
  names.forEach((name, i) => {
    if (!far) return;
    world.clients.push({
      ...{ name, vendor: 'Pinebox', kind: 'camera', mac: `3A:63:0C:00:C0:${far.mac.slice(-2, -1)}${i}` },
      ...{ ip: far.ip.replace(/\d+$/, `${101 + i}`), lanId: far.lanId, parentSn: far.serialNumber },
      ...{ parentPort: 'LAN1', ssid: '', band: '', rssi: 0, online: true, since: world.clock.now() - DAY },
      ...{ upRate: 4e6, downRate: 2e4, upBytes: 4e10, downBytes: 2e8 },
    });
  });
};

export const quarry = (world: World, tenantId: number) => {
  const lan = addLan(world, {
    id: 'quarry',
    name: 'Quarry camera link',
    gateway: '192.168.60.1',
    ssids: [{ name: 'Quarry-Bridges', password: 'Quarry-2026' }],
  });
  link(
    world,
    lan,
    { productClass: 'PYK50', hostName: 'Gatehouse', mac: mac('6E:10') },
    { productClass: 'PYK50', hostName: 'Crane', mac: mac('6E:24') },
  );
  addNetwork(world, [lan], {
    name: 'Quarry camera link',
    tenantId,
    lnid: 'quarrylink0001',
    createTime: world.clock.now() - 5 * DAY,
  });
};

/** A new pair. Its two ends are linked from the start. */
export const newBridges = (world: World) => {
  const lan = addLan(world, { id: 'new-bridges', name: 'New bridges', gateway: '192.168.61.1' });
  link(world, lan, { productClass: 'PYK50', mac: mac('4A:21') }, { productClass: 'PYK50', mac: mac('4A:22') });
};

/** A new pair of an older model, whose projects only the phone knows. */
const oldBridges = (world: World) => {
  const lan = addLan(world, { id: 'old-bridges', name: 'Older bridges', gateway: '192.168.62.1' });
  const old = { productClass: 'PYK01' };
  const [, far] = link(world, lan, { ...old, mac: mac('3C:31') }, { ...old, mac: mac('3C:32') });
  addCameras(world, far, ['Gate camera', 'Yard camera']);
};

/** One head with three far ends. The links are good, fair and poor, and the head had to leave a channel for a radar. */
const harbour = (world: World, tenantId: number) => {
  const lan = addLan(world, { id: 'harbour', name: 'Harbour wall', gateway: '192.168.63.1' });
  const far = (hostName: string, end: string, rssi: number, rate: number) => ({
    ...{ productClass: 'PYK300', hostName, mac: mac(end) },
    documents: { link: { rssi, rate } },
  });
  const [head, lighthouse, pier] = link(
    world,
    lan,
    // The cloud's password for it is an old one.
    { productClass: 'PYK300', hostName: 'Harbour office', mac: mac('8D:41'), documents: { cloudPassword: 'Old-2025' } },
    far('Lighthouse', '8D:42', -58, 780),
    far('Pier', '8D:43', -69, 390),
    far('Fuel dock', '8D:44', -78, 130),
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
const strangers = (world: World) => {
  const lan = world.lans.find(({ id }) => id === 'quarry');
  const head = world.devices.find(({ hostName }) => hostName === 'Gatehouse');
  if (!lan || !head) return;
  const shared = { productType: 'PYK', productClass: 'PYK50', role: 'cpe', software: bridgeFirmware() };
  const linked = { ...shared, parentSn: head.serialNumber };
  addDevice(world, lan, { ...linked, hostName: 'Tolvar', mac: mac('6E:37'), ip: '192.168.60.55' });
  addDevice(world, lan, {
    ...{ ...linked, hostName: 'Old mill', mac: mac('6E:48'), ip: '192.168.60.72' },
    ...{ networkId: 'oldmill0000001', networkName: 'Old mill', password: 'Mill-2026' },
  });
};

export const moreBridges = (world: World, tenantId: number) => {
  strangers(world);
  oldBridges(world);
  harbour(world, tenantId);
};

export const bridgePlaces = ['new-bridges', 'old-bridges', 'harbour'];
