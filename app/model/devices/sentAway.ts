import { kvStorage } from '#/core/storage/kvStorage';
import { queryClient } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sumCounts } from '#/model/topology/typeCounts';

/** Devices that are away longer have another reason. The cloud updates one device after the other. */
const MAX_DURATION_MS = { restarting: 6 * 60000, updating: 60 * 60000 };
const OFFLINE_DETECTION_MS = 60000;

type What = keyof typeof MAX_DURATION_MS;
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
  (kept) => {
    orders = { ...kept, ...orders };
  },
  () => {},
);

const keyOf = (what: What, id: string) => `${what} ${id}`;

const recent = (key: string): Order | undefined => {
  const order = orders[key];
  const what = key.startsWith('restarting') ? 'restarting' : 'updating';
  return order && Date.now() - order.at < MAX_DURATION_MS[what] ? order : undefined;
};

export const restartKey = keyOfNetwork('restart');

const keep = (what: What, id: string, order?: Order) => {
  orders = { ...orders, [keyOf(what, id)]: order };
  const save = () => kvStorage.save(KEY, Object.fromEntries(Object.keys(orders).map((one) => [one, recent(one)])));
  loading.then(save).catch((error) => console.log('the phone will forget who is restarting', error));
  void queryClient.invalidateQueries({ queryKey: restartKey({ lnid: id }) });
};

const ordersOf = (lnid: string) => [recent(keyOf('restarting', lnid)), recent(keyOf('updating', lnid))] as const;

export const noteSentAway = ({ lnid, layers, productTypeCountList }: Network, what: What): void => {
  const counts = layers?.length ? layers : productTypeCountList;
  // Devices that are away because of an earlier order come back, too.
  const before = ordersOf(lnid).map((order) => order?.online ?? 0);
  keep(what, lnid, { at: Date.now(), online: Math.max(sumCounts(counts ?? []).onlineCount, ...before) });
};

/** A single device was told to restart. */
export const noteRestart = (sn: string): void => keep('restarting', sn, { at: Date.now(), online: 1 });

export const isRestarted = (sn: string): boolean => !!recent(keyOf('restarting', sn));

export const isAnyRestarted = (): boolean =>
  Object.keys(orders).some((key) => key.startsWith('restarting') && recent(key));

/** Ends an order: the firmware is installed, or all devices are back. Devices that are away from now on have another reason. */
export const noteDone = (lnid: string, what: What): void => {
  if (orders[keyOf(what, lnid)]) keep(what, lnid);
};

/** Returns how many of the network's devices are away because of an order, and of which. `online`: how many are there now. */
export const sentAway = (lnid: string, online: number): { what?: What; count: number } => {
  const [restart, update] = ordersOf(lnid);
  const { online: before = 0 } = restart ?? update ?? {};
  return online < before ? { what: restart ? 'restarting' : 'updating', count: before - online } : { count: 0 };
};

export const readRestart = async (lnid: string): Promise<{ restart?: Order }> => {
  await loading;
  return { restart: recent(keyOf('restarting', lnid)) };
};

/** Notes that devices have gone offline: from now on, the restart is over as soon as all are online. */
export const noteAway = (lnid: string) => {
  const order = orders[keyOf('restarting', lnid)];
  if (order) keep('restarting', lnid, { ...order, wasAway: true });
};

/** Whether the restart is still under way. `online`: how many devices are there now, if that is known. */
export const isUnderWay = ({ at, online: before, wasAway }: Order, online: number | undefined): boolean => {
  const passed = Date.now() - at;
  if (passed >= MAX_DURATION_MS.restarting) return false;
  if (online === undefined || online < before) return true;
  return !wasAway && passed < OFFLINE_DETECTION_MS;
};
