/*
 * Answers questions about a simulated device's state, network, traffic and abilities, and carries
 * out restarts, resets and removals. The handlers are registered when the module loads;
 * `runCommand` in `webApi` later calls them with the device, its LAN and the sent data. Many
 * replies are computed from the world at each request, while others contain fixed values. The
 * rules for moving networks, for the Internet address and for traffic are exported functions, so
 * that other code can share them.
 */
import { devicesAt, isUp } from '../air';
import { isThere } from '../hours';
import { boardsOf, GATEWAY_WITH_WIFI } from '../models';
import { radioCountries } from '../radioCountries';
import { Refusal } from '../routes';
import type { Device, Doc, Lan, World } from '../world';
import { restart, toFactory } from './life';
import { type Call, command, systemCall } from './webApi';

// Some values go out under several names, such as the product class under three, so a change has
// to reach each of them. `uptime` is in whole seconds: 90500 ms give 90. Boards in slots have no
// serial number of their own; it is the device's number with the slot appended.
command('devSta.get', 'sysinfo', ({ device, world }) => ({
  productType: device.productType.toLowerCase(),
  product_class: device.productClass,
  deviceType: device.productClass,
  dev_type: device.productClass,
  serial_num: device.serialNumber,
  sys_mac: device.mac,
  mac: device.mac,
  ip: device.ip,
  hostname: device.hostName,
  hostName: device.hostName,
  software_version: device.software,
  hardware_version: device.hardware,
  forwardMode: device.forwardMode,
  relayMode: device.relayMode,
  networkId: device.networkId,
  vuEnable: `${/ROUTER/.test(device.forwardMode)}`,
  uptime: Math.floor((world.clock.now() - device.startTime) / 1000),
  switchSlot: boardsOf(device.productClass).map(({ slot, model }) => ({
    slot,
    product_class: model,
    hardware_version: '1.00',
    software_version: device.software,
    serial_num: `${device.serialNumber}-${slot}`,
  })),
  hasWifi: device.productClass === GATEWAY_WITH_WIFI,
}));

// Network `0` stands for the factory state. `giveNetworkId` also falls back to it when no network
// is given.
command('devSta.get', 'factroy_status', ({ device }) => ({ factory: `${device.networkId === '0'}` }));

// The parent group is kept once per LAN, the other fields on each device.
command('devSta.get', 'networkId', ({ device, lan }) => ({
  networkId: device.networkId,
  networkName: device.networkName,
  groupId: device.groupId,
  groupName: device.groupName,
  parentGroupId: lan.documents.parentGroupId ?? '',
}));

/**
 * Moves a device to another network. A main device takes the devices of its former network along, except for
 * command-line routers.
 */
export const giveNetworkId = (world: World, lan: Lan, device: Device, newNetwork: Doc) => {
  // Must be read before the loop, which overwrites the device's own `networkId`. Otherwise the
  // devices after it would be compared with the new network and stay behind.
  const oldNetworkId = device.networkId;
  // Missing fields don't all behave alike: the network name stays as it is, while the group goes
  // back to `0` and "default".
  const { networkId = '0', networkName = device.networkName, groupId = '0', groupName = 'default' } = newNetwork;
  const managedDevices = devicesAt(world, lan.id).filter(({ productType }) => productType !== 'GATEWAY');
  const receivers = device.serialNumber === lan.mainSn ? managedDevices : [device];
  for (const otherDevice of receivers) {
    // The device itself needs no further check. Others follow only if they are running and were in
    // the same network, so a device that is down keeps its old `networkId`.
    if (otherDevice === device || (otherDevice.networkId === oldNetworkId && isUp(world, otherDevice))) {
      Object.assign(otherDevice, { networkId: `${networkId}`, networkName, groupId: `${groupId}`, groupName });
    }
  }
  // A missing field keeps the stored parent group, while an empty string clears it.
  if (newNetwork.parentGroupId !== undefined) lan.documents.parentGroupId = newNetwork.parentGroupId;
};

command('devSta.set', 'networkId', ({ world, lan, device, data }) => {
  // Without this check the default in `giveNetworkId` would put the device into network `0`. The
  // text "0" passes, so that move is still possible on purpose.
  if (!data.networkId) throw new Refusal(3, 'networkId is missing');
  giveNetworkId(world, lan, device, data);
  return { result: 'success' };
});

command('devSta.get', 'networkConnect', ({ lan }) => ({ connnected: `${lan.internet}` }));
command('devSta.set', 'cwmp_inform', () => ({ result: 'success' }));

export const wanAddressOf = (device: Device, lan: Lan) => {
  // Only the first line counts. Without Internet the result is empty even for a static address;
  // other kinds of line get one fixed address.
  const line = device.documents.network?.wan?.[0];
  if (!lan.internet) return '';
  return line?.proto === 'static' ? line.ipaddr : '198.51.100.27';
};

command('devSta.get', 'radioInfo', ({ device }) => ({
  radioList: device.radios.map((radio) => ({
    radioIndex: `${radio.radioId}`,
    type: radio.radioId === 1 ? '2.4G' : '5G',
    channel: `${radio.channel}`,
    bandWidth: `${radio.bandwidth}`,
    chutil: `${radio.chutil}`,
    txpower: `${radio.power}`,
  })),
}));

/** Returns the traffic of the clients at a place, or at one access point. It varies a little with time. */
export const trafficAt = (world: World, lan: Lan, accessPoint?: Device) => {
  const online = world.clients.filter(
    (client) =>
      client.lanId === lan.id &&
      isThere(world, client) &&
      (!accessPoint || client.parentSn === accessPoint.serialNumber),
  );
  // The sine moves the factor between 0.6 and 1, in a cycle of about 44 seconds. Clients with a
  // total rate of 1000 thus show 600 to 1000, and both directions rise and fall together.
  const swing = 0.8 + 0.2 * Math.sin(world.clock.now() / 7000);
  const sumOf = (key: 'upRate' | 'downRate') =>
    Math.round(online.reduce((total, client) => total + client[key], 0) * swing);
  return { up: sumOf('upRate'), down: sumOf('downRate') };
};

/** The traffic of each Internet line. Several lines share it equally. */
command('devSta.get', 'flow', ({ world, lan, device }) => {
  const { up, down } = trafficAt(world, lan);
  // A device without a network document counts as having one line. Lines without a name become
  // `wan`, `wan1` and so on; a rate of 900 on two lines shows 450 for each.
  const lines: Doc[] = device.documents.network?.wan ?? [{ ifname: 'wan' }];
  const shareOf = (rate: number) => `${Math.round(rate / lines.length)}`;
  return {
    data: Object.fromEntries(
      lines.map(({ ifname }, index) => [ifname ?? `wan${index || ''}`, { up: shareOf(up), down: shareOf(down) }]),
    ),
  };
});

command('devSta.get', 'waninfo', ({ device, lan }) => ({
  wan: [
    {
      ifname: 'wan',
      macaddr: device.mac,
      ipaddr: wanAddressOf(device, lan),
      netmask: '255.255.255.0',
      gateway: '198.51.100.1',
      dns: '198.51.100.53',
    },
  ],
}));

command('devSta.get', 'country_channel', ({ data }) => {
  const rowsOf = (numbers: number[]) => numbers.map((channel) => ({ channel }));
  if (data.qry_type === 'channellist') {
    return {
      channel_2G: rowsOf(Array.from({ length: 13 }, (_, i) => i + 1)),
      channel_5G: rowsOf([36, 40, 44, 48, 52, 56, 60, 64, 149, 153, 157, 161, 165]),
    };
  }
  if (data.qry_type === 'bandwidth_list') {
    return {
      bandwidth_2G: ['20MHz', '40MHz'],
      bandwidth_5G: ['20MHz', '40MHz', '80MHz', ...(data.country === 'JP' ? [] : ['160MHz'])],
    };
  }
  // The answer for any other `qry_type`, also a missing one: the list of countries.
  return radioCountries.map(({ name, code }) => ({ name, shortName: code }));
});

// Restarting, resetting and deleting devices.
const devicesForCommand = ({ world, lan, device, data }: Call): Device[] => {
  const serialNumbers = [data.sn ?? data.snList ?? []].flat();
  // No serial numbers, or an empty list, means every device of this LAN in the called device's
  // network. This holds for restart, reset and deletion alike.
  if (!serialNumbers.length)
    return devicesAt(world, lan.id).filter((otherDevice) => otherDevice.networkId === device.networkId);
  return devicesAt(world, lan.id).filter((otherDevice) => serialNumbers.includes(otherDevice.serialNumber));
};

command('devSta.set', 'devReboot', (call) => {
  for (const device of devicesForCommand(call)) restart(call.world, device);
  return { result: 'success' };
});

command('devSta.set', 'devReset', (call) => {
  for (const device of devicesForCommand(call)) toFactory(call.world, device);
  return { result: 'success' };
});

command('devSta.set', 'deleteDevice', (call) => {
  // The list is a filtered copy, so removing entries from `world.devices` doesn't make the loop
  // skip any.
  for (const device of devicesForCommand(call)) {
    if (isUp(call.world, device)) throw new Refusal(4, 'device is online');
    call.world.devices.splice(call.world.devices.indexOf(device), 1);
  }
  return { result: 'success' };
});

systemCall('system', 'reboot', ({ world, device }) => restart(world, device));

command('devCap.get', 'dev_type', ({ device }) => ({ dev_type: device.productClass, productType: device.productType }));
command('devCap.get', 'wantag', ({ device }) => (device.productType === 'VUX' ? '1' : '0'));
/** The larger gateways take four Internet lines. */
const maxLinesOf = ({ productType, productClass }: Device) =>
  productType !== 'VUX' ? 1 : productClass.startsWith('VU50') ? 4 : 2;
// A `VUX` whose class starts with `VU50` reports 4, another `VUX` 2, and other types 1.
command('devCap.get', 'eth_port', ({ device }) => ({ wan_number: maxLinesOf(device) }));
command('devCap.get', 'kestro', () => ({ multi_wan: 1, zar: '1', poe: '1', mesh: '1' }));
