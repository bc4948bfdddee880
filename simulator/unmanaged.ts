/*
 * Invents nodes for unmanaged switches in the cloud's topology, which hang on free ports of real
 * devices. For a network it picks the gateway and the first switch, finds a free port on each and
 * describes a node there. A parent without a free port gets none, and without a gateway the result
 * is empty.
 */
import { devicesOf } from './cloudWorld';
import { numberedPortsOf } from './device/gatewayPorts';
import { lineAt } from './internetLines';
import { commonTypeOf } from './models';
import { isSwitch } from './site/switches';
import type { Device, Doc, Network, World } from './world';

/** Returns a port's number in the cloud's topology. It counts from 1; at gateways the LAN ports come first. */
export const portNumberOf = (device: Device, name: string): number => {
  const ports = isSwitch(device) ? device.ports : numberedPortsOf(device).map(({ port }) => port);
  // An unknown name gives -1 from the search and thus 0, which is no valid port number.
  return ports.findIndex((port) => port.name === name) + 1;
};

const makeNode = (parent: Device, name: string, swType: string): Doc => ({
  nodeSn: `${parent.serialNumber}-${name}`,
  name: 'Unmanaged switch',
  mac: '',
  ip: '',
  swType,
  productClass: 'UNKNOWN',
  parentSn: parent.serialNumber,
  parentPort: name,
  parentPortId: portNumberOf(parent, name),
  parentProductType: parent.productType,
  childHasManager: false,
});

const lastFreePortOf = (device: Device) =>
  device.ports.findLast(({ name, linkedTo }) => !linkedTo && !lineAt(device, name) && !name.endsWith('F'))?.name;

/** Returns the unmanaged devices: one at the gateway, one at a switch. */
export const unmanagedIn = (world: World, network: Network): Doc[] => {
  const devices = devicesOf(world, network);
  const gateway = devices.find(({ productType }) => commonTypeOf(productType) === 'GATEWAY');
  const parents = [gateway, gateway && devices.find(isSwitch)];
  return parents.flatMap((parent, i) => {
    const name = parent && lastFreePortOf(parent);
    // `i` is 0 for the gateway only, so the document `unknownDevice` changes the type of that node
    // and not of the one at the switch.
    return parent && name ? [makeNode(parent, name, !i && network.documents.unknownDevice ? 'UNKNOWN' : 'FOOL')] : [];
  });
};
