import { kvStorage } from '#/core/storage/kvStorage';
import { queryClient } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sumCounts } from '#/model/topology/typeCounts';

/** Devices that are away longer have another reason. The cloud updates one device after the other. */
const MAX_DURATION_MS = { restarting: 6 * 60000, updating: 60 * 60000 };
const OFFLINE_DETECTION_MS = 60000;

/** An order after which devices are offline for a while. */
type OrderKind = keyof typeof MAX_DURATION_MS;
type Order = {
  /** When the user gave the order. */
  at: number;
  /** How many devices were online then. */
  online: number;
  /** Some have been seen offline since. */
  wasAway?: boolean;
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

/** Notes that all devices of a network were told to restart or to update, and how many are online now. */
export const noteSentAway = ({ lnid, layers, productTypeCountList }: Network, kind: OrderKind): void => {
  const { onlineCount } = sumCounts((layers?.length ? layers : productTypeCountList) ?? []);
  const { restart, update } = ordersOf(lnid);
  // Devices that are away because of an earlier order come back, too.
  const online = Math.max(onlineCount, restart?.online ?? 0, update?.online ?? 0);
  storeOrder(kind, lnid, { at: Date.now(), online });
};

/** A single device was told to restart. */
export const noteRestart = (sn: string): void => storeOrder('restarting', sn, { at: Date.now(), online: 1 });

export const isRestarted = (sn: string): boolean => !!recentOrder(keyOf('restarting', sn));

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
