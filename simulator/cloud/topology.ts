import { deviceRow, devicesOf, networkOf, onlineStatus } from '../cloudWorld';
import { isSmartSwitch } from '../models';
import { type CloudAsk, route } from '../routes';
import { portNumber, unmanagedIn } from '../unmanaged';
import type { Device, Doc, Network } from '../world';

const COLLECTION_MS = 8000;

const node = (ask: CloudAsk, network: Network, device: Device, all: Device[]): Doc => ({
  ...deviceRow(ask.world, device, network),
  deviceSn: device.serialNumber,
  deviceType: device.productType,
  manageIp: device.ip,
  nodeSn: device.serialNumber,
  parentSn: device.parentSn,
  parentPort: device.parentPort,
  children: all
    .filter(({ parentSn }) => parentSn === device.serialNumber)
    .map((child) => node(ask, network, child, all)),
});

/** The topology as a tree whose root is the Internet. */
route('GET', '/service/api/topology/info/:groupId', (ask) => {
  const network = networkOf(ask, ask.params.groupId);
  const all = devicesOf(ask.world, network);
  const known = new Set(all.map(({ serialNumber }) => serialNumber));
  const children = all.filter(({ parentSn }) => !known.has(parentSn)).map((device) => node(ask, network, device, all));
  const anyOnline = all.some((device) => onlineStatus(ask.world, device) === 'ON');
  const root = { name: 'Internet', productType: 'INTERNET', deviceType: 'OUT', deviceSn: 'OUT', isDirect: false };
  return { data: { ...root, onlineStatus: anyOnline ? 'ON' : 'OFF', children } };
});

route('GET', '/service/api/topology/info/:groupId/accesssws', (ask) => {
  const all = devicesOf(ask.world, networkOf(ask, ask.params.groupId));
  const feeds = (device: Device) =>
    all.some((one) => one.parentSn === device.serialNumber && /^(KIV|HUX|AP)$/.test(one.productType));
  return {
    data: all
      .filter((device) => /^(LOQ|FEP|SWITCH)$/.test(device.productType) && feeds(device))
      .map(({ serialNumber }) => serialNumber),
  };
});

route('GET', '/service/api/topology/nodes', (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  const all = devicesOf(ask.world, network);
  return {
    nodeList: [
      ...unmanagedIn(ask.world, network),
      ...all
        .filter(({ productType }) => /^(LOQ|FEP|SWITCH)$/.test(productType))
        .map((device) => {
          const parent = all.find(({ serialNumber }) => serialNumber === device.parentSn);
          return {
            nodeSn: device.serialNumber,
            name: device.hostName,
            mac: device.mac,
            ip: device.ip,
            swType: isSmartSwitch(device.productType) ? 'LOQ' : device.productType,
            productClass: device.productClass,
            parentSn: device.parentSn,
            parentPort: device.parentPort,
            parentPortId: parent ? portNumber(parent, device.parentPort) : 0,
            parentProductType: parent?.productType ?? '',
            childHasManager: all.some(({ parentSn }) => parentSn === device.serialNumber),
          };
        }),
    ],
  };
});

// Another request begins the collection anew.
route('POST', '/service/api/topology/trigger/:groupId', (ask) => {
  networkOf(ask, ask.params.groupId).documents.topologyAsked = ask.world.clock.now();
  return {};
});
route('GET', '/service/api/topology/trigger/:groupId', (ask) => {
  const { documents } = networkOf(ask, ask.params.groupId);
  const now = ask.world.clock.now();
  const asked: number = documents.topologyAsked ?? now - 10 * 60 * 1000;
  const done = now - asked >= COLLECTION_MS;
  return { data: { executeStatus: done ? 'COMPLETE' : 'EXECUTING', updateTime: done ? asked + COLLECTION_MS : asked } };
});
