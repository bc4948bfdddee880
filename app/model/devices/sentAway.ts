import { kvStorage } from '#/core/storage/kvStorage';
import { queryClient } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Counts } from '#/model/topology/TopoLayer';
import { sumCounts } from '#/model/topology/typeCounts';
import type { DeviceRecord } from './DeviceRecord';
import { isOnlineNow } from './isOnlineNow';
import { isLastReadWay } from './lastReadWay';
import { phoneUpgradesOf } from './phoneUpgrades';

/** Devices that are away longer have another reason. The cloud updates one device after the other. */
const MAX_DURATION_MS = { restarting: 6 * 60000, updating: 60 * 60000 };
const OFFLINE_DETECTION_MS = 60000;

/** An order after which devices are offline for a while. */
type OrderKind = keyof typeof MAX_DURATION_MS;
type Order = {
  /** When the user gave the order. */
  at: number;
  /** How many of the network's devices were online then. */
  online: number;
  /** The network, if only one of its devices was restarted. */
  lnid?: string;
  /** The type of that device. */
  productType?: string;
  /** Some have been seen offline since. */
  wasAway?: boolean;
  /**
   * If the whole network was restarted: serial numbers of devices that are offline for another reason. They were
   * offline before, or have been back since.
   */
  others?: string[];
};
type Network = Pick<NetworkRecord, 'lnid' | 'layers' | 'productTypeCountList'>;

const KEY = 'sentAway';

/**
 * By kind of order, and by a network's `lnid` or a device's serial number. They are stored, because the devices may
 * still be restarting when the application is opened again.
 */
let orders: Record<string, Order | undefined> = {};
const loading = kvStorage.readData<typeof orders>(KEY).then(
  (storedOrders) => {
    orders = { ...storedOrders, ...orders };
  },
  () => {},
);

const keyOf = (kind: OrderKind, id: string) => `${kind} ${id}`;

/** Returns the order, unless it is so old that its devices must be back. */
const recentOrder = (key: string): Order | undefined => {
  const order = orders[key];
  const kind = key.startsWith('restarting') ? 'restarting' : 'updating';
  return order && Date.now() - order.at < MAX_DURATION_MS[kind] ? order : undefined;
};

export const restartKey = keyOfNetwork('restart');

/** Without `order`, the earlier one ends. */
const storeOrder = (kind: OrderKind, id: string, order?: Order) => {
  orders = { ...orders, [keyOf(kind, id)]: order };
  const save = () => kvStorage.save(KEY, Object.fromEntries(Object.keys(orders).map((key) => [key, recentOrder(key)])));
  loading.then(save).catch((error) => console.log('the phone will forget who is restarting', error));
  void queryClient.invalidateQueries({ queryKey: restartKey({ lnid: id }) });
};

const ordersOf = (lnid: string) => ({
  restart: recentOrder(keyOf('restarting', lnid)),
  update: recentOrder(keyOf('updating', lnid)),
});

const countOnline = ({ layers, productTypeCountList }: Network) =>
  sumCounts((layers?.length ? layers : productTypeCountList) ?? []).onlineCount;

/**
 * When devices that are offline were last listed, by serial number. Apart for the cloud, which lists them as online for
 * longer.
 */
const offlineDevices = { cloud: new Map<string, number>(), site: new Map<string, number>() };

/** Notes that all devices of a network were told to restart or to update, and how many are online now. */
export const noteSentAway = (network: Network, kind: OrderKind): void => {
  const { lnid } = network;
  const { restart, update } = ordersOf(lnid);
  const offlineSns = [...offlineDevices[isLastReadWay(network, false) ? 'site' : 'cloud'].keys()];
  const others = offlineSns.filter((sn) => !restart || restart.others?.includes(sn));
  // Devices that are away because of an earlier order come back, too.
  const online = Math.max(countOnline(network), restart?.online ?? 0, update?.online ?? 0);
  storeOrder(kind, lnid, { at: Date.now(), online, others });
};

/** A single device was told to restart. */
export const noteRestart = (
  network: Network,
  device: Pick<DeviceRecord, 'serialNumber' | 'productType' | 'onlineStatus'>,
): void => {
  // A device that was offline is expected back, too.
  const online = countOnline(network) + (isOnlineNow(device) ? 0 : 1);
  const { serialNumber, productType } = device;
  storeOrder('restarting', serialNumber, { at: Date.now(), online, lnid: network.lnid, productType });
};

/** Whether a device is offline because the user has restarted it, or its whole network. */
export const isRestarting = (device: Partial<DeviceRecord>): boolean => {
  const { serialNumber: sn = '', networkId = '' } = device;
  const { restart } = ordersOf(networkId);
  const isSentAway = recentOrder(keyOf('restarting', sn)) || (restart && !restart.others?.includes(sn));
  return !isOnlineNow(device) && !!isSentAway;
};

/** Whether the user has restarted a wireless bridge of the network that is missing among these. */
export const isBridgeRestarting = (lnid: string, presentSns: string[]): boolean => {
  const presentKeys = presentSns.map((sn) => keyOf('restarting', sn));
  return Object.keys(orders).some((key) => {
    const order = recentOrder(key);
    return order?.lnid === lnid && order.productType === 'PYK' && !presentKeys.includes(key);
  });
};

export const isAnyRestarted = (): boolean =>
  Object.keys(orders).some((key) => key.startsWith('restarting') && recentOrder(key));

/**
 * Ends an order: the firmware is installed, or all devices are back. Devices that are away from now on have another
 * reason. An order that was given after `endedAt` goes on.
 */
export const noteDone = (lnid: string, kind: OrderKind, endedAt = Date.now()): void => {
  const order = orders[keyOf(kind, lnid)];
  if (order && order.at <= endedAt) storeOrder(kind, lnid);
};

/** Notes that the restart of these devices is over. If they are offline from now on, that has another reason. */
export const noteBack = (lnid: string, sns: string[]): void => {
  for (const sn of sns) noteDone(sn, 'restarting');
  const { restart } = ordersOf(lnid);
  const others = [...new Set([...(restart?.others ?? []), ...sns])];
  if (restart && sns.length) storeOrder('restarting', lnid, { ...restart, others });
};

/** Takes note of a list of the network's devices: those that were offline after the order, and are online, are back. */
export const noteStates = (lnid: string, fromNimbo: boolean, devices: DeviceRecord[]): void => {
  const offlineSince = offlineDevices[fromNimbo ? 'cloud' : 'site'];
  const backSns: string[] = [];
  for (const device of devices) {
    const { serialNumber: sn } = device;
    const awayAt = offlineSince.get(sn);
    if (!isOnlineNow(device)) offlineSince.set(sn, Date.now());
    else if (awayAt !== undefined) {
      offlineSince.delete(sn);
      const isSinceOrder = [sn, lnid].every((id) => (ordersOf(id).restart?.at ?? 0) <= awayAt);
      if (isSinceOrder) backSns.push(sn);
    }
  }
  noteBack(lnid, backSns);
};

/**
 * Takes note of how many devices the cloud's list of networks counts as online: once there are as many as before, a
 * restart is over.
 */
export const noteOnlineCount = (lnid: string, onlineCount: number): void => {
  for (const [key, order] of Object.entries(orders)) {
    const [kind, id = ''] = key.split(' ');
    if (kind !== 'restarting' || !order || ![id, order.lnid].includes(lnid)) continue;
    if (onlineCount >= order.online) {
      if (order.wasAway) storeOrder('restarting', id);
    } else if (!order.wasAway) storeOrder('restarting', id, { ...order, wasAway: true });
  }
};

/**
 * Returns how many of the network's devices are away because of an order, and of which. `online`: how many are there
 * now.
 */
export const countAwayDevices = (lnid: string, online: number): { what?: OrderKind; count: number } => {
  const { restart, update } = ordersOf(lnid);
  const { online: onlineBefore = 0 } = restart ?? update ?? {};
  if (online >= onlineBefore) return { count: 0 };
  return { what: restart ? 'restarting' : 'updating', count: onlineBefore - online };
};

/**
 * Returns how many of the network's devices are offline without a known reason (`missingCount`), and what the other
 * offline ones are doing (`task`).
 */
export const explainOffline = (
  { lnid }: Pick<NetworkRecord, 'lnid'>,
  { onlineCount, offlineCount }: Counts,
): { missingCount: number; task: OrderKind } => {
  const { what, count } = countAwayDevices(lnid, onlineCount);
  const restartedDevices = Object.keys(orders)
    .map(recentOrder)
    .filter((order) => order?.lnid === lnid && order.online > onlineCount);
  const missingCount = offlineCount - phoneUpgradesOf({ lnid }).length - (count || restartedDevices.length);
  return { missingCount, task: what ?? (restartedDevices.length ? 'restarting' : 'updating') };
};

export const readRestart = async (lnid: string): Promise<{ restart?: Order }> => {
  await loading;
  return { restart: recentOrder(keyOf('restarting', lnid)) };
};

/** Notes that devices have gone offline: from now on, the restart is over as soon as all are online. */
export const noteAway = (lnid: string) => {
  const order = orders[keyOf('restarting', lnid)];
  if (order) storeOrder('restarting', lnid, { ...order, wasAway: true });
};

/** Whether the restart is still under way. `online`: how many devices are there now, if that is known. */
export const isUnderWay = ({ at, online: onlineBefore, wasAway }: Order, online: number | undefined): boolean => {
  const elapsedMs = Date.now() - at;
  if (elapsedMs >= MAX_DURATION_MS.restarting) return false;
  if (online === undefined || online < onlineBefore) return true;
  return !wasAway && elapsedMs < OFFLINE_DETECTION_MS;
};
