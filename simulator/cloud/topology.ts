/*
 * Answers questions about how a network's devices hang together, all derived on request from each
 * device's `parentSn` and `parentPort`. One route nests the devices into a tree, the others give
 * flat lists of switches. The trigger routes imitate a collection that takes time: POST stores the
 * moment of asking in the network's documents, and GET compares it with the world's clock. No
 * timer runs, and the tree can be read whether or not a collection was asked for.
 */
import { deviceRowOf, devicesOf, networkOf, onlineStatusOf } from '../cloudWorld';
import { isSmartSwitch } from '../models';
import { route, type SimulatedCloudRequest } from '../routes';
import { portNumberOf, unmanagedIn } from '../unmanaged';
import type { Device, Doc, Network } from '../world';

const COLLECTION_MS = 8000;

/**
 * Calls itself for each device that names this one as its parent, so a device without children
 * ends the branch with an empty list. It searches the whole list at every level, so `allDevices`
 * must be passed on unfiltered.
 */
const nodeOf = (request: SimulatedCloudRequest, network: Network, device: Device, allDevices: Device[]): Doc => ({
  ...deviceRowOf(request.world, device, network),
  deviceSn: device.serialNumber,
  deviceType: device.productType,
  manageIp: device.ip,
  nodeSn: device.serialNumber,
  parentSn: device.parentSn,
  parentPort: device.parentPort,
  children: allDevices
    .filter(({ parentSn }) => parentSn === device.serialNumber)
    .map((child) => nodeOf(request, network, child, allDevices)),
});

/** Returns the topology as a tree whose root is the Internet. */
export const topologyOf = (request: SimulatedCloudRequest, network: Network): Doc => {
  const allDevices = devicesOf(request.world, network);
  const serialNumbers = new Set(allDevices.map(({ serialNumber }) => serialNumber));
  // A device starts a branch if its parent isn't among this network's devices, whether it has none
  // or one elsewhere. If A has no parent and B names A, only A is listed here and B appears inside
  // it. Devices that name each other in a ring have no such start and don't appear.
  const children = allDevices
    .filter(({ parentSn }) => !serialNumbers.has(parentSn))
    .map((device) => nodeOf(request, network, device, allDevices));
  // One online device is enough to show the Internet as reachable; a network without devices shows
  // OFF.
  const anyOnline = allDevices.some((device) => onlineStatusOf(request.world, device) === 'ON');
  const root = { name: 'Internet', productType: 'INTERNET', deviceType: 'OUT', deviceSn: 'OUT', isDirect: false };
  return { ...root, onlineStatus: anyOnline ? 'ON' : 'OFF', children };
};

route('GET', '/service/api/topology/info/:groupId', (request) => ({
  data: topologyOf(request, networkOf(request, request.params.groupId)),
}));

route('GET', '/service/api/topology/info/:groupId/accesssws', (request) => {
  const allDevices = devicesOf(request.world, networkOf(request, request.params.groupId));
  // Only direct children count: a switch whose access points hang from a second switch isn't
  // listed, but the second one is.
  const hasAccessPoint = (device: Device) =>
    allDevices.some(
      (otherDevice) => otherDevice.parentSn === device.serialNumber && /^(KIV|HUX|AP)$/.test(otherDevice.productType),
    );
  return {
    data: allDevices
      .filter((device) => /^(LOQ|FEP|SWITCH)$/.test(device.productType) && hasAccessPoint(device))
      .map(({ serialNumber }) => serialNumber),
  };
});

route('GET', '/service/api/topology/nodes', (request) => {
  const network = networkOf(request, request.query.group_id);
  const allDevices = devicesOf(request.world, network);
  return {
    nodeList: [
      ...unmanagedIn(request.world, network),
      ...allDevices
        .filter(({ productType }) => /^(LOQ|FEP|SWITCH)$/.test(productType))
        .map((device) => {
          // Undefined if the parent isn't in this network; the port then becomes 0 and the
          // parent's type an empty text.
          const parent = allDevices.find(({ serialNumber }) => serialNumber === device.parentSn);
          return {
            nodeSn: device.serialNumber,
            name: device.hostName,
            mac: device.mac,
            ip: device.ip,
            swType: isSmartSwitch(device.productType) ? 'LOQ' : device.productType,
            productClass: device.productClass,
            parentSn: device.parentSn,
            parentPort: device.parentPort,
            parentPortId: parent ? portNumberOf(parent, device.parentPort) : 0,
            parentProductType: parent?.productType ?? '',
            childHasManager: allDevices.some(({ parentSn }) => parentSn === device.serialNumber),
          };
        }),
    ],
  };
});

// Another request begins the collection anew.
route('POST', '/service/api/topology/trigger/:groupId', (request) => {
  networkOf(request, request.params.groupId).documents.topologyAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/topology/trigger/:groupId', (request) => {
  const { documents } = networkOf(request, request.params.groupId);
  const now = request.world.clock.now();
  // A network that was never asked counts as asked ten minutes ago, so it reports a finished
  // collection at once.
  const requestedAt: number = documents.topologyAsked ?? now - 10 * 60 * 1000;
  // Asked at 100000, it is EXECUTING until 107999 and COMPLETE from 108000 on. The update time
  // then stays at 108000, however late the phone asks.
  const isDone = now - requestedAt >= COLLECTION_MS;
  return {
    data: {
      executeStatus: isDone ? 'COMPLETE' : 'EXECUTING',
      updateTime: isDone ? requestedAt + COLLECTION_MS : requestedAt,
    },
  };
});
