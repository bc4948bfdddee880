/*
 * Answers queries about a device's ports: link state, power, MAC addresses and VLANs. The replies
 * share the order and numbers from numberedPortsOf, and a VLAN row's `port` array matches that
 * order by index. The order depends on which ports have an Internet line, so after a change of the
 * `network` document updateVlanPorts has to realign the stored rows.
 */
import { lanOf } from '../air';
import { uplinkRateOf } from '../cables';
import { lineAt } from '../internetLines';
import { commonTypeOf } from '../models';
import type { Device, Doc, Port } from '../world';
import { wanAddressOf } from './state';
import { type Call, command, configDocument, documentOf } from './webApi';

/**
 * Returns the ports as the web API numbers them: from 1, LAN ports first. The only port of an access point is a WAN
 * port.
 */
export const numberedPortsOf = (device: Device) => {
  const isOnly = commonTypeOf(device.productType) === 'AP';
  // The first map makes a new array, so the sort leaves `device.ports` alone. Ports of the same
  // kind keep their order: if A has a line and B and C don't, B becomes 1, C 2 and A 3.
  return device.ports
    .map((port) => ({ port, name: (isOnly ? 'WAN' : lineAt(device, port.name)) ?? 'LAN' }))
    .sort((a, b) => Number(a.name !== 'LAN') - Number(b.name !== 'LAN'))
    .map((namedPort, index) => ({ ...namedPort, portId: `${index + 1}` }));
};

// The port that leads to the parent is no faster than the device's uplink: a port of 1000 on an
// uplink of 100 reports `100`.
command('devSta.get', 'port_status', ({ world, device }) => ({
  List: numberedPortsOf(device).map(({ port, portId, name }) => ({
    name,
    portId,
    status: port.up && port.enabled ? 'on' : 'off',
    speed: `${port.linkedTo && port.linkedTo === device.parentSn ? Math.min(port.speed, uplinkRateOf(world, device)) : port.speed}`,
    duplex: port.duplex,
    type: name === 'LAN' ? 'LAN' : 'WAN',
    alias: port.alias || port.name,
    ipaddr: name === 'LAN' ? '' : wanAddressOf(device, lanOf(world, device)),
    poe_direct: port.power ? 'out' : '',
  })),
}));

const POE_BUDGET_WATTS = 60;

command('devSta.get', 'poe', ({ device }) => {
  const wattsText = (power: number) => `${power.toFixed(1)}W`;
  // Ports that draw 65 W together exceed the budget, and the remainder then reads `0.0W`, not a
  // negative number.
  const used = device.ports.reduce((sum, { power }) => sum + power, 0);
  const portInfo = numberedPortsOf(device).map(({ port, portId }) => ({
    port: portId,
    power: wattsText(port.power),
    enable: port.poeEnabled ? '1' : '0',
  }));
  return {
    data: [
      {
        portInfo,
        totalConsumptionPower: wattsText(used),
        totalRemainPower: wattsText(Math.max(0, POE_BUDGET_WATTS - used)),
      },
    ],
  };
});

command('devSta.get', 'mactable_json', ({ world, device }) => ({
  list: [
    // Port 0 is the device itself.
    { port: '0', mac: device.mac },
    ...numberedPortsOf(device).flatMap(({ port, portId }) => {
      // If `linkedTo` is no known serial number, it is itself listed as the MAC address.
      const linkedDevice = world.devices.find(({ serialNumber }) => serialNumber === port.linkedTo);
      return port.up && port.linkedTo ? [{ port: portId, mac: linkedDevice?.mac ?? port.linkedTo }] : [];
    }),
  ],
}));

const FREE_PORT_VLAN = '233';

/**
 * `-1` puts a port into the row's VLAN and `0` keeps it out. Two LAN ports and a WAN port start as
 * -1, -1, 0 in the first row.
 */
const makeVlanPorts = ({ device }: Call) => ({
  list: [
    { vlanid: FREE_PORT_VLAN, port: numberedPortsOf(device).map(({ name }) => (name === 'LAN' ? '-1' : '0')) },
    { vlanid: '1', port: numberedPortsOf(device).map(() => '0') },
  ],
});
for (const method of ['devConfig.get', 'devSta.get']) {
  command(method, 'vlan_port', (call) => structuredClone(documentOf(call, makeVlanPorts)));
}
command('devSta.set', 'vlan_port', ({ device, data }) => {
  device.documents.vlan_port = structuredClone(data);
  return { code: 0, result: 'success' };
});

/**
 * Takes ports that got an Internet line out of all VLANs, and frees those that lost it. `before`: the former `network`.
 */
export const updateVlanPorts = (device: Device, before: Doc) => {
  const rows: Doc[] = device.documents.vlan_port?.list ?? [];
  // The copy differs only in its `network` document. It shares the port objects, so ports can be
  // matched by identity below.
  const formerPorts = numberedPortsOf({ ...device, documents: { ...device.documents, network: before } });
  const isFormerLan = ({ port }: { port: Port }) =>
    formerPorts.some((formerPort) => formerPort.port === port && formerPort.name === 'LAN');
  const ports = numberedPortsOf(device);
  for (const row of rows) {
    // Say C had the line and now A has it: the order A, B, C becomes B, C, A. B keeps its value
    // from old index 1, C is freed and A gets `0`.
    row.port = ports.map((otherPort) => {
      if (otherPort.name !== 'LAN') return '0';
      if (!isFormerLan(otherPort)) return `${row.vlanid}` === FREE_PORT_VLAN ? '-1' : '0';
      // `row.port` is still the old array here, as it is replaced only once the map is done. That
      // is why the former index is the right one.
      return row.port[formerPorts.findIndex(({ port }) => port === otherPort.port)];
    });
  }
};

/** `kiv_list` has the serial numbers of access points, separated by spaces. */
configDocument('devConfig', 'iptv', ({ world }) => {
  const stamp = Math.floor(world.clock.now() / 1000);
  const stamps = { version: '1.0.0', configId: stamp, configTime: stamp, currentTime: stamp };
  return { ...stamps, enable: '0', kiv_list: '', vlan: '85', inport: 'LAN3', last_vlan: '', last_kiv_list: '' };
});
