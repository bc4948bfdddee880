import { isUp, lanOf, mainDeviceOf } from './air';
import { commonTypeOf } from './models';
import { Refusal, type SimulatedCloudRequest } from './routes';
import type { Account, Device, Doc, Lan, Network, World } from './world';

/** Codes of the cloud's refusals. */
export const NO_NETWORK = 31017;
export const NO_RIGHT = 19;
const READ_ONLY = 5;
const NO_DEVICE = 4004;

const isSharedWith = (network: Network, account: Account) =>
  network.shares.some(({ accountId }) => accountId === account.id);

/** Tells whether the account may work in a tenant: as a member, or because one of its networks is shared with it. */
export const mayEnter = (world: World, account: Account, tenantId: number) => {
  const tenant = world.tenants.find(({ id }) => id === tenantId);
  if (!tenant) return false;
  return (
    tenant.memberIds.includes(account.id) ||
    world.networks.some((network) => network.tenantId === tenantId && isSharedWith(network, account))
  );
};

/** Returns the networks that the account may see in the login's present tenant. */
export const networksOf = ({ world, account, tenantId }: SimulatedCloudRequest) => {
  const tenant = world.tenants.find(({ id }) => id === tenantId);
  const isMember = tenant?.memberIds.includes(account.id);
  return world.networks.filter(
    (network) => network.tenantId === tenantId && (isMember || isSharedWith(network, account)),
  );
};

/**
 * Returns the network. Throws if the account may only read it. For `PUT` and `DELETE`, `networkOf` and `deviceOf` check
 * that already.
 */
export const demandWriting = (request: SimulatedCloudRequest, network: Network) => {
  const share = network.shares.find(({ accountId }) => accountId === request.account.id);
  if (share?.privilege === 'READ') throw new Refusal(READ_ONLY, 'This network is shared for reading only');
  return network;
};

/** Returns the network with this group id. Throws if it isn't in the login's present tenant. */
export const networkOf = (request: SimulatedCloudRequest, groupId: unknown): Network => {
  const network = request.world.networks.find((otherNetwork) => `${otherNetwork.groupId}` === `${groupId}`);
  if (!network) throw new Refusal(NO_NETWORK, 'The network does not exist');
  if (!networksOf(request).includes(network)) throw new Refusal(NO_RIGHT, 'No permission for this network');
  return /^(PUT|DELETE)$/.test(request.method) ? demandWriting(request, network) : network;
};

/**
 * Returns the network that a web page is about. The page stays open while the application works in another tenant, so
 * the network's own tenant counts.
 */
export const networkOfPage = (request: SimulatedCloudRequest): Network => {
  const { groupId } = request.query;
  const { tenantId } = request.world.networks.find((network) => `${network.groupId}` === groupId) ?? request;
  return networkOf({ ...request, tenantId }, groupId);
};

export const devicesOf = (world: World, network: Network) =>
  world.devices.filter(({ networkId }) => networkId === network.lnid);

/** Returns the place of a network's main device, which holds what all its devices share. */
export const lanOfNetwork = (world: World, lnid: string): Lan | null => {
  const ownLans = world.devices.filter(({ networkId }) => networkId === lnid).map((device) => lanOf(world, device));
  return ownLans.find((lan) => mainDeviceOf(world, lan)?.networkId === lnid) ?? ownLans[0] ?? null;
};

/** Returns the device with this serial number. Throws if its network isn't in the login's present tenant. */
export const deviceOf = (request: SimulatedCloudRequest, sn: unknown): Device => {
  const device = request.world.devices.find(({ serialNumber }) => serialNumber === sn);
  if (!device) throw new Refusal(NO_DEVICE, 'The device does not exist');
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (network) networkOf(request, network.groupId);
  return device;
};

/** Returns the status in the cloud, where a device without Internet is offline. */
export const onlineStatusOf = (world: World, device: Device) => {
  // A managed switch doesn't contact the cloud before it gets its address.
  if (device.status === 'NEVER_ON' || device.documents.cwmp === false) return 'NEVER_ONLINE';
  return isUp(world, device) && lanOf(world, device).internet ? 'ON' : 'OFF';
};

/** Returns the device. Throws if it is offline. */
export const demandOnlineDevice = (request: SimulatedCloudRequest, sn: unknown) => {
  const device = deviceOf(request, sn);
  if (onlineStatusOf(request.world, device) !== 'ON') throw new Refusal(4005, 'The device is offline');
  return device;
};

/** Returns the device. Throws if the account may only read its network. */
export const demandWritableDevice = (request: SimulatedCloudRequest, device: Device) => {
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (network) demandWriting(request, network);
  return device;
};

/** Returns the first of the named fields that is a number above 0, else `otherwise`. */
const numberFrom = (query: Doc, names: string[], otherwise: number) => {
  const sentNumber = names.map((name) => Number(query[name])).find((value) => value > 0);
  return sentNumber ?? otherwise;
};

/** Returns one page of a list; after the last one, an empty page. */
export const pageOf = <T>(list: T[], query: Doc, otherwise = 20): T[] => {
  const page = numberFrom(query, ['page', 'page_index', 'pageIndex'], 1);
  const size = numberFrom(query, ['per_page', 'perPage', 'page_size', 'pageSize'], otherwise);
  return list.slice((page - 1) * size, page * size);
};

export const countClientsByDevice = (world: World) => {
  const counts = new Map<string, number>();
  for (const { parentSn, online } of world.clients) if (online) counts.set(parentSn, (counts.get(parentSn) ?? 0) + 1);
  return counts;
};

/** A MAC in the cloud's notation: xxxx.xxxx.xxxx. */
export const dottedMacOf = (mac: string) =>
  mac
    .toLowerCase()
    .replace(/[^0-9a-f]/g, '')
    .replace(/(....)(?=.)/g, '$1.');

/** Returns a device as the cloud's lists show it. */
export const deviceRowOf = (world: World, device: Device, network?: Network): Doc => {
  const status = onlineStatusOf(world, device);
  return {
    serialNumber: device.serialNumber,
    sn: device.serialNumber,
    productType: device.productType,
    productClass: device.productClass,
    commonType: commonTypeOf(device.productType),
    devMode: device.relayMode === 'none' ? device.forwardMode : device.relayMode,
    onlineStatus: status,
    aliasName: device.hostName,
    name: device.hostName,
    localIp: device.ip,
    mac: dottedMacOf(device.mac),
    hardwareVersion: device.hardware,
    softwareVersion: device.software,
    networkId: device.networkId,
    networkName: network?.name ?? device.networkName,
    groupId: network?.groupId,
    groupName: network?.name,
    lastOnline: status === 'ON' ? world.clock.now() : device.startTime,
    onlineTime: device.startTime,
    firstOnLineTime: device.firstOnLineTime,
    ...(device.radios.length && { chutil: device.radios.map(({ chutil }) => chutil).join() }),
    newSwitch: device.productType === 'SWITCH',
    ...(device.productType === 'GATEWAY' &&
      device.documents.verify && { onlineStatus: 'Unauthorized', statusVU: device.documents.verify }),
  };
};

type TypeCount = {
  type: string;
  onlineCount: number;
  offlineCount: number;
  neverOnlineCount: number;
  totalCount: number;
};

const countFields = { ON: 'onlineCount', OFF: 'offlineCount', NEVER_ONLINE: 'neverOnlineCount' } as const;

/** Counts the devices of each type in each network. The key is the network's `lnid`. */
export const countDevicesByType = (world: World): Map<string, TypeCount[]> => {
  const countsByNetwork = new Map<string, TypeCount[]>();
  for (const device of world.devices) {
    const counts = countsByNetwork.get(device.networkId) ?? [];
    countsByNetwork.set(device.networkId, counts);
    let count = counts.find(({ type }) => type === device.productType);
    if (!count) {
      count = { type: device.productType, onlineCount: 0, offlineCount: 0, neverOnlineCount: 0, totalCount: 0 };
      counts.push(count);
    }
    count.totalCount += 1;
    count[countFields[onlineStatusOf(world, device)]] += 1;
  }
  return countsByNetwork;
};
