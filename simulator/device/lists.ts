/*
 * Answers queries for lists: managed devices, neighbours, clients, address tables and counts. The
 * lists are not stored; a handler reads the shared world at the time of the call and turns its
 * devices or clients into rows. Commands made with surroundingsCommand have nothing to show until
 * the device has run for a while. Of these, `ap_list` and `sta_list` pass their rows through
 * pageOf, along with the unfiltered ones where the total may need them.
 */
import { devicesAt, isUp } from '../air';
import { isSmartSwitch } from '../models';
import type { Client, Device, Doc, World } from '../world';
import { hasHabit } from './replyStyle';
import { type Call, command } from './webApi';

/**
 * Returns a page of `list`. Pages count from 1 and have 20 rows by default. `unfilteredRows`: the rows before they were
 * filtered.
 */
const pageOf = (call: Call, list: Doc[], unfilteredRows: unknown[] = list) => {
  // A size in the request wins over both defaults.
  const { page = 1, size = hasHabit(call, 'shortPage') ? 10 : 20 } = call.data;
  // Page 3 with 20 rows starts at index 40. A page past the end has an empty list but still the
  // full total.
  const from = (Number(page) - 1) * Number(size);
  // If 5 of 30 rows pass the filter, the total is 5, or 30 for a device with this habit.
  const { length } = hasHabit(call, 'totalOfAll') ? unfilteredRows : list;
  return { code: 0, list: list.slice(from, from + Number(size)), total: length };
};

const DISCOVERY_MS = 10000;

/**
 * Adds a list of what a device sees around it. Just after its start it has none: gateways send no data, others an
 * error.
 */
const surroundingsCommand = (module: string, makeReply: (call: Call) => Doc) =>
  command('devSta.get', module, (call) => {
    const { world, device } = call;
    // A restart sets `startTime` to the end of the absence, so the difference is negative at first
    // and the ten seconds count from the device's return.
    if (world.clock.now() - device.startTime >= DISCOVERY_MS) return makeReply(call);
    return device.productType === 'VUX' ? undefined : { code: 1, err: 'busy' };
  });

/**
 * Only `ON` is corrected by whether the device really runs; any other status passes unchanged.
 */
const statusOf = (world: World, device: Device) =>
  device.status === 'ON' && !isUp(world, device) ? 'OFF' : device.status;

/**
 * Counts wired and wireless clients, but only those directly at this device, not those behind a
 * device further down.
 */
const clientsOf = (world: World, serialNumber: string) =>
  world.clients.filter((client) => client.online && client.parentSn === serialNumber);

/**
 * Neighbour rows carry this prefixed name. Rows of `ap_list` have the bare product class, which is
 * why that command strips `QK-` from the requested type.
 */
const modelNameOf = (device: Device) => `QK-${device.productClass}`;

/** Returns a device as the main device lists it. */
const deviceRowOf = (world: World, device: Device): Doc => ({
  serialNumber: device.serialNumber,
  hostName: device.hostName,
  product: device.productType,
  deviceType: device.productClass,
  ip: device.ip,
  mac: device.mac,
  hardware: device.hardware,
  software: device.software,
  status: statusOf(world, device),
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
const managedDevicesOf = ({ world, lan }: Call) =>
  devicesAt(world, lan.id).filter(
    ({ productType }) => !isSmartSwitch(productType) && !/^(GATEWAY|SWITCH|AP)$/.test(productType),
  );

surroundingsCommand('ap_list', (call) => {
  const { sn, mac, devType, status, productType } = call.data;
  // `wim,peq` becomes WIM and PEQ. An empty list lets every type pass.
  const types = productType ? `${productType}`.toUpperCase().split(',') : [];
  // Devices of other networks in the same LAN are dropped before the total is taken, so they don't
  // count even for a device that reports the unfiltered total.
  const allRows = managedDevicesOf(call)
    .filter((device) => device.networkId === call.device.networkId)
    .map((device) => deviceRowOf(call.world, device));
  // A filter that wasn't sent lets all rows pass. A status other than `ON` finds every row that is
  // not `ON`, whatever its exact status.
  const rows = allRows.filter(
    (row) =>
      (!sn || row.serialNumber === sn) &&
      (!mac || `${row.mac}`.toLowerCase() === `${mac}`.toLowerCase()) &&
      (!devType || row.deviceType === `${devType}`.replace('QK-', '')) &&
      (!status || (status === 'ON') === (row.status === 'ON')) &&
      (!types.length || types.includes(row.product)),
  );
  return pageOf(call, rows, allRows);
});

const neighbourRowOf = (device: Device): Doc => ({
  devSN: device.serialNumber,
  devMac: device.mac,
  role: device.role,
  networkId: device.networkId,
  networkName: device.networkName,
  groupId: device.groupId,
  groupName: device.groupName,
  ip: device.ip,
  deviceType: modelNameOf(device),
  product: device.productType,
  software: device.software,
  hostName: device.hostName,
  forwardMode: device.forwardMode,
});

/** Returns the running devices around a device. `smart`: only smart switches; else all others. */
const neighbourRowsOf = ({ world, lan, device }: Call, smart: boolean) =>
  devicesAt(world, lan.id)
    .filter(
      (otherDevice) =>
        otherDevice !== device && isUp(world, otherDevice) && isSmartSwitch(otherDevice.productType) === smart,
    )
    // A new managed switch doesn't announce itself.
    .filter(({ productType, networkId }) => productType !== 'SWITCH' || networkId !== '0')
    .map(neighbourRowOf);

surroundingsCommand('neighbor', (call) => ({ neighbor: neighbourRowsOf(call, false) }));
/** Older firmware doesn't know smart switches. */
const knowsSwitches = ({ software }: Device) => Number(/(\d+)P\d+(,|$)/.exec(software)?.[1] ?? 16) >= 16;
// The digits before the `P` in the software text decide: 15P2 gives 15 and an empty list, 16P1
// gives the switches. A text without such a part counts as 16.
surroundingsCommand('loq_neighbor', (call) => ({
  neighbor: knowsSwitches(call.device) ? neighbourRowsOf(call, true) : [],
}));
// The result is the text `true` or `false`, not a boolean. Unlike the neighbour lists, this
// answers without waiting for discovery.
command('devSta.get', 'neighborReachable', ({ world, lan, data }) => ({
  // Only smart switches have this address.
  connected: `${
    data.ip === '10.44.77.200'
      ? devicesAt(world, lan.id).some((device) => isUp(world, device) && isSmartSwitch(device.productType))
      : devicesAt(world, lan.id).some((device) => device.ip === data.ip && isUp(world, device))
  }`,
}));

/**
 * At least 1, even for a client that has just joined; 2500 ms give 2.
 */
const secondsSince = (world: World, since: number) => Math.max(1, Math.floor((world.clock.now() - since) / 1000));

/** Returns a client as the main device lists it. */
const clientRowOf = (world: World, client: Client): Doc => {
  // The parent may be missing from the world. Its fields are then empty texts, and the row is
  // still listed.
  const parent = world.devices.find(({ serialNumber }) => serialNumber === client.parentSn);
  // The SSID alone decides. Without one the client counts as wired, and its channel and signal
  // stay empty.
  const isWireless = Boolean(client.ssid);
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
    channel: isWireless ? `${parent?.radios[client.band === '5G' ? 1 : 0]?.channel ?? ''}` : '',
    rssi: isWireless ? `${client.rssi}` : '',
    connectType: isWireless ? 'wireless' : 'wire',
    activeTime: secondsSince(world, client.since),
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

const onlineClientsOf = ({ world, lan }: Call) =>
  world.clients.filter((client) => client.lanId === lan.id && client.online);

surroundingsCommand('sta_list', (call) => {
  const { world, lan, data } = call;
  // With `repeaterType` the rows are devices linked over the air, not clients. Those without a
  // parent are left out, as the row must name one.
  if (data.repeaterType) {
    const bridgedDevices = devicesAt(world, lan.id).filter(
      (device) => device.relayMode === 'wirelessBridge' && device.parentSn && isUp(world, device),
    );
    // `sn` holds the parent's serial number, as it does in client rows; the device's own is in
    // `serialNumber`.
    return pageOf(
      call,
      bridgedDevices.map((device) => ({
        ...deviceRowOf(world, device),
        sn: device.parentSn,
        rssi: '-52',
        connectType: 'wireless',
      })),
    );
  }
  // Wireless clients of the whole LAN form the unfiltered rows; `sn` then narrows them to those at
  // one device.
  const allClients = onlineClientsOf(call).filter(({ ssid }) => ssid);
  const rows = allClients.filter(({ parentSn }) => !data.sn || parentSn === data.sn);
  return pageOf(
    call,
    rows.map((client) => clientRowOf(world, client)),
    allClients,
  );
});

// Includes wired clients and is not split into pages.
surroundingsCommand('user_list', (call) => ({
  list: onlineClientsOf(call).map((client) => clientRowOf(call.world, client)),
}));

// Devices and online clients share one table, with the devices first.
command('devSta.get', 'arp', (call) => ({
  arpList: [
    ...devicesAt(call.world, call.lan.id).map(({ ip, mac }) => ({ address: ip, hardware: mac, intf: 'br-lan' })),
    ...onlineClientsOf(call).map(({ ip, mac }) => ({ address: ip, hardware: mac, intf: 'br-lan' })),
  ],
}));

command('devSta.get', 'dhcp_lease', (call) => ({
  List: onlineClientsOf(call).map(({ ip, mac, name }) => ({ ip, mac, hostname: name, leasetime: '28800' })),
}));

// Counts all managed devices of the LAN, even those of other networks, which `ap_list` leaves out.
command('devSta.get', 'device_count', (call) => {
  const counts = new Map<string, { deviceType: string; online: number; total: number }>();
  for (const device of managedDevicesOf(call)) {
    // The first device of a type creates its row, so types appear in the order in which they are
    // met. Two WIM devices with one down give total 2 and online 1.
    const row = counts.get(device.productType) ?? { deviceType: device.productType, online: 0, total: 0 };
    row.total += 1;
    if (isUp(call.world, device)) row.online += 1;
    counts.set(device.productType, row);
  }
  return { list: [...counts.values()] };
});
