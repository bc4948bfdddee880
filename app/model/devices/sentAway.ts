import { kvStorage } from '#/core/storage/kvStorage';
import { queryClient } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Counts } from '#/model/topology/TopoLayer';
import { sumCounts } from '#/model/topology/typeCounts';
import type { DeviceRecord } from './DeviceRecord';
import { isOnlineNow } from './isOnlineNow';
import { phoneUpgradesOf } from './phoneUpgrades';

// Devices that the user has restarted or updated are offline for a while, without a fault. A restart explains that for
// five minutes, an update until the cloud says that it is over. Devices that were offline before stay unexplained. If one
// fails soon after its return, the user learns that some minutes later.

/** A device that is away longer isn't restarting any more. */
export const MAX_RESTART_MS = 5 * 60000;
/** The cloud updates one device after the other. */
const MAX_DURATION_MS = { restarting: MAX_RESTART_MS, updating: 60 * 60000 };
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
  /** If the order is for all devices: serial numbers of those that were offline before. */
  offlineBefore?: string[];
};
type Network = Pick<NetworkRecord, 'lnid' | 'layers' | 'productTypeCountList'>;

const KEY = 'sentAwayOrders';

/** The newest comes first. They are stored, because devices may still be away when the application is opened again. */
let orders: Order[] = [];
const loading = kvStorage.readData<Order[]>(KEY).then(
  (storedOrders) => {
    orders = [...orders, ...storedOrders];
  },
  () => {},
);

/** Returns the orders whose devices may still be away. One from the future is over: the phone's clock was set back. */
const recentOrders = (): Order[] => orders.filter(({ kind, at }) => Math.abs(Date.now() - at) < MAX_DURATION_MS[kind]);

const ordersOf = (lnid: string) => recentOrders().filter((order) => order.lnid === lnid);

/** Returns the order for all devices of the network. */
const orderForAll = (lnid: string, kind: OrderKind) => ordersOf(lnid).find((order) => order.kind === kind && !order.sn);

export const restartKey = keyOfNetwork('restart');

const setOrders = (lnid: string, newOrders: Order[]) => {
  orders = newOrders;
  const save = () => kvStorage.save(KEY, recentOrders());
  loading.then(save).catch((error) => console.log('the phone will forget who is restarting', error));
  void queryClient.invalidateQueries({ queryKey: restartKey({ lnid }) });
};

/** Serial numbers of the devices that were offline when they were last listed. */
const offlineSns = new Set<string>();

/** Takes note of a list of devices. */
export const noteStates = (devices: DeviceRecord[]): void => {
  for (const device of devices) {
    if (isOnlineNow(device)) offlineSns.delete(device.serialNumber);
    else offlineSns.add(device.serialNumber);
  }
};

/** Returns why a device is offline, if the user has caused it. */
export const taskOf = (device: Partial<DeviceRecord>): OrderKind | undefined => {
  const { serialNumber = '', networkId } = device;
  const isMeant = ({ lnid, sn, offlineBefore }: Order) =>
    sn ? sn === serialNumber : lnid === networkId && !offlineBefore?.includes(serialNumber);
  return isOnlineNow(device) ? undefined : recentOrders().find(isMeant)?.kind;
};

/** Whether a device is offline because the user has restarted it, or its whole network. */
export const isRestarting = (device: Partial<DeviceRecord>): boolean => taskOf(device) === 'restarting';

const onlineCountOf = ({ layers, productTypeCountList }: Network) =>
  sumCounts((layers?.length ? layers : productTypeCountList) ?? []).onlineCount;

/** Notes that all devices of a network were told to restart or to update. */
export const noteSentAway = (network: Network, kind: OrderKind): void => {
  const { lnid } = network;
  const order = { kind, lnid, at: Date.now(), online: onlineCountOf(network), offlineBefore: [...offlineSns] };
  setOrders(lnid, [order, ...orders]);
};

/** Notes that a single device was told to restart. */
export const noteRestart = (
  network: Network,
  device: Pick<DeviceRecord, 'serialNumber' | 'productType' | 'onlineStatus'>,
): void => {
  const { lnid } = network;
  const { serialNumber: sn, productType } = device;
  // A device that was offline is expected back from now on, too.
  const online = onlineCountOf(network) + (isOnlineNow(device) ? 0 : 1);
  setOrders(lnid, [{ kind: 'restarting', lnid, sn, productType, at: Date.now(), online }, ...orders]);
};

/** Notes that the network's devices have been updated: those that are offline from now on have another reason. */
export const noteUpdated = (lnid: string): void => {
  const openOrders = orders.filter((order) => order.lnid !== lnid || order.kind !== 'updating');
  if (openOrders.length < orders.length) setOrders(lnid, openOrders);
};

/** Whether the user has restarted a wireless bridge of the network that is missing among these. */
export const isBridgeRestarting = (lnid: string, presentSns: string[]): boolean =>
  ordersOf(lnid).some(({ sn, productType }) => !!sn && productType === 'PYK' && !presentSns.includes(sn));

export const isAnyRestarted = (): boolean => recentOrders().some(({ kind }) => kind === 'restarting');

/** Whether devices may be offline because the user has restarted or updated them. */
export const isAnySentAway = (): boolean => recentOrders().length > 0;

/** Whether the user has had devices of the network updated, and the phone doesn't know yet that this is over. */
export const isUpdating = (lnid: string): boolean =>
  !!orderForAll(lnid, 'updating') || phoneUpgradesOf({ lnid }).length > 0;

/**
 * Returns how many of the network's devices are offline without a known reason (`missingCount`), and what the other
 * offline ones are doing (`task`), if there are any.
 */
export const explainOffline = (
  { lnid }: Pick<NetworkRecord, 'lnid'>,
  { onlineCount, offlineCount, totalCount }: Counts,
): { missingCount: number; task?: OrderKind } => {
  const networkOrders = ordersOf(lnid);
  const installingCount = phoneUpgradesOf({ lnid }).length;
  // This many are online once those are back that restart or install firmware.
  const expectedCount = Math.max(onlineCount + installingCount, ...networkOrders.map(({ online }) => online));
  const missingCount = Math.max(0, totalCount - expectedCount);
  if (missingCount === offlineCount) return { missingCount };
  return { missingCount, task: networkOrders[0]?.kind ?? 'updating' };
};

/** Returns the restart of the whole network, if it may still be under way. An update since then has ended it. */
export const readRestart = async (lnid: string): Promise<{ restart?: Order }> => {
  await loading;
  const lastOrder = ordersOf(lnid).find(({ sn }) => !sn);
  return { restart: lastOrder?.kind === 'restarting' ? lastOrder : undefined };
};

/** Whether the restart is still under way. `online`: how many devices are there now, if that is known. */
export const isUnderWay = (
  { at, online: onlineBefore }: Pick<Order, 'at' | 'online'>,
  online: number | undefined,
): boolean => {
  const elapsedMs = Date.now() - at;
  if (elapsedMs >= MAX_RESTART_MS) return false;
  return online === undefined || online < onlineBefore || elapsedMs < OFFLINE_DETECTION_MS;
};
