import { devicesAt, isUp } from '../air';
import { isSmartSwitch } from '../models';
import type { Client, Device, Doc, World } from '../world';
import { hasHabit } from './replyStyle';
import { type Call, command } from './webApi';

/** Returns a page of `list`. Pages count from 1 and have 20 rows by default. `all`: the rows before they were filtered. */
const paged = (call: Call, list: Doc[], all: unknown[] = list) => {
  const { page = 1, size = hasHabit(call, 'shortPage') ? 10 : 20 } = call.data;
  const from = (Number(page) - 1) * Number(size);
  const { length } = hasHabit(call, 'totalOfAll') ? all : list;
  return { code: 0, list: list.slice(from, from + Number(size)), total: length };
};

const DISCOVERY_MS = 10000;

/** Adds a list of what a device sees around it. Just after its start it has none: gateways send no data, others an error. */
const around = (module: string, list: (call: Call) => Doc) =>
  command('devSta.get', module, (call) => {
    const { world, device } = call;
    if (world.clock.now() - device.startTime >= DISCOVERY_MS) return list(call);
    return device.productType === 'VUX' ? undefined : { code: 1, err: 'busy' };
  });

const stateOf = (world: World, device: Device) =>
  device.status === 'ON' && !isUp(world, device) ? 'OFF' : device.status;

const clientsOf = (world: World, serialNumber: string) =>
  world.clients.filter((client) => client.online && client.parentSn === serialNumber);

const withMark = (device: Device) => `QK-${device.productClass}`;

const apRow = (world: World, device: Device): Doc => ({
  serialNumber: device.serialNumber,
  hostName: device.hostName,
  product: device.productType,
  deviceType: device.productClass,
  ip: device.ip,
  mac: device.mac,
  hardware: device.hardware,
  software: device.software,
  status: stateOf(world, device),
  networkId: device.networkId,
  networkName: device.networkName,
  groupId: device.groupId,
  groupName: device.groupName,
  role: device.role,
  band: device.radios.map(({ radioId }) => (radioId === 1 ? '2.4G' : '5G')).join(','),
  channel: device.radios.map(({ channel }) => channel).join(','),
  chutil: device.radios.map(({ chutil }) => chutil).join(','),
  channf: device.radios.map(({ radioId }) => (radioId === 1 ? -92 : -95)).join(','),
  staNum: clientsOf(world, device.serialNumber).length,
  startTime: Math.floor(device.startTime / 1000),
  firstOnLineTime: Math.floor(device.firstOnLineTime / 1000),
  relayMode: device.relayMode,
  forwardMode: device.forwardMode,
});

/** Returns the devices that the main device manages: all but smart switches and the enterprise family. */
const managed = ({ world, lan }: Call) =>
  devicesAt(world, lan.id).filter(
    ({ productType }) => !isSmartSwitch(productType) && !/^(GATEWAY|SWITCH|AP)$/.test(productType),
  );

around('ap_list', (call) => {
  const { sn, mac, devType, status, productType } = call.data;
  const types = productType ? `${productType}`.toUpperCase().split(',') : [];
  const allEntries = managed(call)
    .filter((device) => device.networkId === call.device.networkId)
    .map((device) => apRow(call.world, device));
  const rows = allEntries.filter(
    (row) =>
      (!sn || row.serialNumber === sn) &&
      (!mac || `${row.mac}`.toLowerCase() === `${mac}`.toLowerCase()) &&
      (!devType || row.deviceType === `${devType}`.replace('QK-', '')) &&
      (!status || (status === 'ON') === (row.status === 'ON')) &&
      (!types.length || types.includes(row.product)),
  );
  return paged(call, rows, allEntries);
});

const neighbourRow = (device: Device): Doc => ({
  devSN: device.serialNumber,
  devMac: device.mac,
  role: device.role,
  networkId: device.networkId,
  networkName: device.networkName,
  groupId: device.groupId,
  groupName: device.groupName,
  ip: device.ip,
  deviceType: withMark(device),
  product: device.productType,
  software: device.software,
  hostName: device.hostName,
  forwardMode: device.forwardMode,
});

const neighbours = ({ world, lan, device }: Call, smart: boolean) =>
  devicesAt(world, lan.id)
    .filter(
      (otherDevice) =>
        otherDevice !== device && isUp(world, otherDevice) && isSmartSwitch(otherDevice.productType) === smart,
    )
    // A new managed switch doesn't announce itself.
    .filter(({ productType, networkId }) => productType !== 'SWITCH' || networkId !== '0')
    .map(neighbourRow);

around('neighbor', (call) => ({ neighbor: neighbours(call, false) }));
/** Older firmware doesn't know smart switches. */
const knowsSwitches = ({ software }: Device) => Number(/(\d+)P\d+(,|$)/.exec(software)?.[1] ?? 16) >= 16;
around('loq_neighbor', (call) => ({ neighbor: knowsSwitches(call.device) ? neighbours(call, true) : [] }));
command('devSta.get', 'neighborReachable', ({ world, lan, data }) => ({
  // Only smart switches have this address.
  connected: `${
    data.ip === '10.44.77.200'
      ? devicesAt(world, lan.id).some((device) => isUp(world, device) && isSmartSwitch(device.productType))
      : devicesAt(world, lan.id).some((device) => device.ip === data.ip && isUp(world, device))
  }`,
}));

const seconds = (world: World, since: number) => Math.max(1, Math.floor((world.clock.now() - since) / 1000));

const clientRow = (world: World, client: Client): Doc => {
  const parent = world.devices.find(({ serialNumber }) => serialNumber === client.parentSn);
  const wireless = Boolean(client.ssid);
  return {
    mac: client.mac,
    ip: client.ip,
    userIp: client.ip,
    sn: client.parentSn,
    apMac: parent?.mac ?? '',
    apName: parent?.hostName ?? '',
    name: client.name,
    hostName: client.name || '*',
    ssid: client.ssid,
    band: client.band,
    channel: wireless ? `${parent?.radios[client.band === '5G' ? 1 : 0]?.channel ?? ''}` : '',
    rssi: wireless ? `${client.rssi}` : '',
    connectType: wireless ? 'wireless' : 'wire',
    activeTime: seconds(world, client.since),
    onlineTime: client.since,
    flowUp: client.upBytes,
    flowDown: client.downBytes,
    uplinkRate: Math.round(client.upRate / 1000),
    downlinkRate: Math.round(client.downRate / 1000),
    manufacture: client.vendor,
    onlineStatus: client.online ? 'ON' : 'OFF',
    port: client.parentPort,
  };
};

const current = ({ world, lan }: Call) => world.clients.filter((client) => client.lanId === lan.id && client.online);

around('sta_list', (call) => {
  const { world, lan, data } = call;
  if (data.repeaterType) {
    const bridged = devicesAt(world, lan.id).filter(
      (device) => device.relayMode === 'wirelessBridge' && device.parentSn && isUp(world, device),
    );
    return paged(
      call,
      bridged.map((device) => ({ ...apRow(world, device), sn: device.parentSn, rssi: '-52', connectType: 'wireless' })),
    );
  }
  const allClients = current(call).filter(({ ssid }) => ssid);
  const rows = allClients.filter(({ parentSn }) => !data.sn || parentSn === data.sn);
  return paged(
    call,
    rows.map((client) => clientRow(world, client)),
    allClients,
  );
});

around('user_list', (call) => ({ list: current(call).map((client) => clientRow(call.world, client)) }));

command('devSta.get', 'arp', (call) => ({
  arpList: [
    ...devicesAt(call.world, call.lan.id).map(({ ip, mac }) => ({ address: ip, hardware: mac, intf: 'br-lan' })),
    ...current(call).map(({ ip, mac }) => ({ address: ip, hardware: mac, intf: 'br-lan' })),
  ],
}));

command('devSta.get', 'dhcp_lease', (call) => ({
  List: current(call).map(({ ip, mac, name }) => ({ ip, mac, hostname: name, leasetime: '28800' })),
}));

command('devSta.get', 'device_count', (call) => {
  const counts = new Map<string, { deviceType: string; online: number; total: number }>();
  for (const device of managed(call)) {
    const row = counts.get(device.productType) ?? { deviceType: device.productType, online: 0, total: 0 };
    row.total += 1;
    if (isUp(call.world, device)) row.online += 1;
    counts.set(device.productType, row);
  }
  return { list: [...counts.values()] };
});
