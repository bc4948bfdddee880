import { kvStorage } from '#/core/storage/kvStorage';
import { queryClient } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Counts } from '#/model/topology/TopoLayer';
import { sumCounts } from '#/model/topology/typeCounts';
import type { DeviceRecord } from './DeviceRecord';
import { isOnlineNow } from './isOnlineNow';
import { isLastReadWay } from './lastReadWay';
import { phoneUpgradesOf, USUAL_UPGRADE_MS } from './phoneUpgrades';

// Devices that the user has restarted or updated are offline for a while, without a fault. Two sources tell when they
// are back: lists of devices, which name them (`noteStates`), and the cloud's list of networks, which only counts them
// (`noteOnlineCount`).

/** Devices that are away longer have another reason. The cloud updates one device after the other. */
const MAX_DURATION_MS = { restarting: 6 * 60000, updating: 60 * 60000 };
const OFFLINE_DETECTION_MS = 60000;

type OrderKind = keyof typeof MAX_DURATION_MS;

/** An order after which all devices of a network are offline for a while, or a single one (`sn`). */
type Order = {
  kind: OrderKind;
  lnid: string;
  /** The serial number of the only device that was restarted. */
  sn?: string;
  /** The type of that device. */
  productType?: string;
  /** When the user gave the order. */
  at: number;
  /** How many of the network's devices are online once all are back. */
  online: number;
  /** Some have been seen offline since. */
  wasAway?: boolean;
  /** If devices are updated: since when the cloud has counted all as back. */
  backAt?: number;
  /**
   * If the whole network was restarted: serial numbers of devices that are offline for another reason. They were
   * offline before, or have been back since.
   */
  others?: string[];
};
type Network = Pick<NetworkRecord, 'lnid' | 'layers' | 'productTypeCountList'>;

const KEY = 'sentAway';

/** By `keyOf`. They are stored, because devices may still be restarting when the application is opened again. */
let orders: Record<string, Order | undefined> = {};
const loading = kvStorage.readData<typeof orders>(KEY).then(
  (storedOrders) => {
    orders = { ...storedOrders, ...orders };
  },
  () => {},
);

/** A new order replaces the earlier one of its kind for the same device or network. */
const keyOf = ({ kind, lnid, sn }: Order) => `${kind} ${sn ?? lnid}`;

/** Returns the orders whose devices may still be away. One from the future is over: the phone's clock was set back. */
const recentOrders = (): Order[] =>
  Object.values(orders).filter(
    (order): order is Order => !!order && Math.abs(Date.now() - order.at) < MAX_DURATION_MS[order.kind],
  );

const restartsOf = (lnid: string) =>
  recentOrders().filter((order) => order.lnid === lnid && order.kind === 'restarting');

const singleRestartsOf = (lnid: string) => restartsOf(lnid).filter(({ sn }) => sn);

/** Returns the order for all devices of the network. */
const orderForAll = (lnid: string, kind: OrderKind) =>
  recentOrders().find((order) => order.lnid === lnid && order.kind === kind && !order.sn);

export const restartKey = keyOfNetwork('restart');

const storeOrder = (order: Order, isOver = false) => {
  orders = { ...orders, [keyOf(order)]: isOver ? undefined : order };
  const save = () => kvStorage.save(KEY, Object.fromEntries(recentOrders().map((entry) => [keyOf(entry), entry])));
  loading.then(save).catch((error) => console.log('the phone will forget who is restarting', error));
  void queryClient.invalidateQueries({ queryKey: restartKey(order) });
};

const endOrder = (order: Order) => storeOrder(order, true);

/**
 * By network: how many devices the cloud's list last counted as online, and how many of those that were restarted one by
 * one it hasn't yet counted as back. That isn't known after a start of the application.
 */
const cloudCounts = new Map<string, { online?: number; awaited: number }>();
const awaitedCountOf = (lnid: string) => cloudCounts.get(lnid)?.awaited ?? Number.POSITIVE_INFINITY;

/** Returns how many of the network's devices are online once those are back that are away because of an order. */
const fullCountOf = ({ lnid, layers, productTypeCountList }: Network) => {
  const { onlineCount } = sumCounts((layers?.length ? layers : productTypeCountList) ?? []);
  const earlierOrders = recentOrders().filter((order) => order.lnid === lnid);
  return Math.max(onlineCount, ...earlierOrders.map(({ online }) => online));
};

/**
 * When devices that are offline were last listed, by serial number. Apart for the cloud, which lists them as online for
 * longer.
 */
const offlineDevices = { cloud: new Map<string, number>(), site: new Map<string, number>() };

/** Notes that all devices of a network were told to restart or to update. */
export const noteSentAway = (network: Network, kind: OrderKind): void => {
  const { lnid } = network;
  const earlierRestart = orderForAll(lnid, 'restarting');
  const offlineSns = [...offlineDevices[isLastReadWay(network, false) ? 'site' : 'cloud'].keys()];
  const others = offlineSns.filter((sn) => !earlierRestart || earlierRestart.others?.includes(sn));
  storeOrder({ kind, lnid, at: Date.now(), online: fullCountOf(network), others });
};

/** Notes that a single device was told to restart. */
export const noteRestart = (
  network: Network,
  device: Pick<DeviceRecord, 'serialNumber' | 'productType' | 'onlineStatus'>,
): void => {
  const { lnid } = network;
  const { serialNumber: sn, productType } = device;
  const isExpected = isOnlineNow(device) || isRestarting({ ...device, networkId: lnid });
  // A device that was offline is expected back from now on, too.
  const online = fullCountOf(network) + (isExpected ? 0 : 1);
  const awaitedBefore = singleRestartsOf(lnid).length ? awaitedCountOf(lnid) : 0;
  cloudCounts.set(lnid, { ...cloudCounts.get(lnid), awaited: awaitedBefore + 1 });
  storeOrder({ kind: 'restarting', lnid, sn, productType, at: Date.now(), online });
};

/** Whether a device is offline because the user has restarted it, or its whole network. */
export const isRestarting = (device: Partial<DeviceRecord>): boolean => {
  const { serialNumber = '', networkId } = device;
  const isMeant = ({ kind, lnid, sn, others }: Order) =>
    kind === 'restarting' && (sn ? sn === serialNumber : lnid === networkId && !others?.includes(serialNumber));
  return !isOnlineNow(device) && recentOrders().some(isMeant);
};

/** Whether the user has restarted a wireless bridge of the network that is missing among these. */
export const isBridgeRestarting = (lnid: string, presentSns: string[]): boolean =>
  singleRestartsOf(lnid).some(({ sn = '', productType }) => productType === 'PYK' && !presentSns.includes(sn));

export const isAnyRestarted = (): boolean => recentOrders().some(({ kind }) => kind === 'restarting');

/** Whether devices may be offline because the user has restarted or updated them. */
export const isAnySentAway = (): boolean => recentOrders().length > 0;

/** Whether the user has had the network's devices updated, and the phone doesn't know yet that this is over. */
export const isUpdating = (lnid: string): boolean => !!orderForAll(lnid, 'updating');

/**
 * Ends an order for all devices: the firmware is installed, or they are back. Devices that are away from now on have
 * another reason. An order that was given after `endedAt` goes on.
 */
export const noteDone = (lnid: string, kind: OrderKind, endedAt = Date.now()): void => {
  const order = orderForAll(lnid, kind);
  if (order && order.at <= endedAt) endOrder(order);
};

/** Notes that the restart of these devices is over. If they are offline from now on, that has another reason. */
export const noteBack = (lnid: string, sns: string[]): void => {
  if (!sns.length) return;
  for (const order of restartsOf(lnid)) {
    if (!order.sn) storeOrder({ ...order, others: [...new Set([...(order.others ?? []), ...sns])] });
    else if (sns.includes(order.sn)) endOrder(order);
  }
};

/** Takes note of a list of the network's devices: those that were offline after the order, and are online, are back. */
export const noteStates = (lnid: string, fromNimbo: boolean, devices: DeviceRecord[]): void => {
  const offlineSince = offlineDevices[fromNimbo ? 'cloud' : 'site'];
  const backSns: string[] = [];
  for (const device of devices) {
    const { serialNumber } = device;
    const awayAt = offlineSince.get(serialNumber);
    if (!isOnlineNow(device)) offlineSince.set(serialNumber, Date.now());
    else if (awayAt !== undefined) {
      offlineSince.delete(serialNumber);
      const ownRestarts = restartsOf(lnid).filter(({ sn }) => !sn || sn === serialNumber);
      if (ownRestarts.every(({ at }) => at <= awayAt)) backSns.push(serialNumber);
    }
  }
  noteBack(lnid, backSns);
};

/**
 * Ends an update if no device has been away for as long as one takes to install firmware. The cloud updates one after
 * the other, so all may be online in between.
 */
const noteUpdatedCount = (lnid: string, onlineCount: number) => {
  const order = orderForAll(lnid, 'updating');
  if (!order) return;
  const { online, wasAway, backAt } = order;
  if (onlineCount < online) {
    if (!wasAway || backAt) storeOrder({ ...order, wasAway: true, backAt: undefined });
  } else if (wasAway && !backAt) {
    storeOrder({ ...order, backAt: Date.now() });
  } else if (backAt && Date.now() - backAt >= USUAL_UPGRADE_MS) {
    endOrder(order);
  }
};

/**
 * Takes note of how many devices the cloud's list of networks counts as online. A restart is over once there are as many
 * as before, or once as many have come back as were restarted: another one may have failed meanwhile.
 */
export const noteOnlineCount = (lnid: string, onlineCount: number): void => {
  const { online: countBefore = onlineCount } = cloudCounts.get(lnid) ?? {};
  const awaited = Math.max(0, awaitedCountOf(lnid) - Math.max(0, onlineCount - countBefore));
  cloudCounts.set(lnid, { online: onlineCount, awaited });
  const restarts = restartsOf(lnid);
  const areAllBack = onlineCount >= Math.max(...restarts.map(({ online }) => online));
  for (const order of restarts) {
    const isBack = areAllBack || (!!order.sn && !awaited);
    if (isBack && order.wasAway) endOrder(order);
    else if (!isBack && !order.wasAway) storeOrder({ ...order, wasAway: true });
  }
  noteUpdatedCount(lnid, onlineCount);
};

/**
 * Returns how many of the network's devices are away because of an order for all of them, and of which. `online`: how
 * many are there now.
 */
export const countAwayDevices = (lnid: string, online: number): { what?: OrderKind; count: number } => {
  const order = orderForAll(lnid, 'restarting') ?? orderForAll(lnid, 'updating');
  return order && online < order.online ? { what: order.kind, count: order.online - online } : { count: 0 };
};

/** Returns how many of the devices that were restarted one by one are away. `online`: how many are there now. */
const countRestarting = (lnid: string, online: number): number => {
  const restarts = singleRestartsOf(lnid);
  const missingCount = Math.max(online, ...restarts.map((order) => order.online)) - online;
  return Math.min(missingCount, restarts.length, awaitedCountOf(lnid));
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
  const restartingCount = what ? 0 : countRestarting(lnid, onlineCount);
  const missingCount = offlineCount - phoneUpgradesOf({ lnid }).length - count - restartingCount;
  return { missingCount, task: what ?? (restartingCount ? 'restarting' : 'updating') };
};

/** Returns the restart of the whole network, if it may still be under way. */
export const readRestart = async (lnid: string): Promise<{ restart?: Order }> => {
  await loading;
  return { restart: orderForAll(lnid, 'restarting') };
};

/** Notes that devices have gone offline: from now on, the network's restart is over as soon as all are online. */
export const noteAway = (lnid: string) => {
  const restart = orderForAll(lnid, 'restarting');
  if (restart) storeOrder({ ...restart, wasAway: true });
};

/** Whether the restart is still under way. `online`: how many devices are there now, if that is known. */
export const isUnderWay = (
  { at, online: onlineBefore, wasAway }: Pick<Order, 'at' | 'online' | 'wasAway'>,
  online: number | undefined,
): boolean => {
  const elapsedMs = Date.now() - at;
  if (elapsedMs >= MAX_DURATION_MS.restarting) return false;
  if (online === undefined || online < onlineBefore) return true;
  return !wasAway && elapsedMs < OFFLINE_DETECTION_MS;
};
