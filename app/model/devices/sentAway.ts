import { kvStorage } from '#/core/storage/kvStorage';
import { queryClient } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sumCounts } from '#/model/topology/typeCounts';

/** In milliseconds: who is still away after that has another reason. The cloud updates one device after the other. */
const LONGEST = { restarting: 6 * 60000, updating: 60 * 60000 };
/** By then the cloud has noticed that devices are gone. */
const NOTICED = 60000;

/** What the user has told devices of a network to do, how many were online then, and whether some were seen gone since. */
type Order = { what: keyof typeof LONGEST; at: number; online: number; wasAway?: boolean };
type Network = Pick<NetworkRecord, 'lnid' | 'layers' | 'productTypeCountList'>;

const KEY = 'sentAway';

/** By `lnid`. They outlive the application: whoever opens it again finds the devices restarting. */
let orders: Record<string, Order | undefined> = {};
const loading = kvStorage.readData<typeof orders>(KEY).then(
  (kept) => {
    orders = { ...kept, ...orders };
  },
  () => {},
);

const recent = (lnid: string): Order | undefined => {
  const order = orders[lnid];
  return order && Date.now() - order.at < LONGEST[order.what] ? order : undefined;
};

export const restartKey = keyOfNetwork('restart');

const keep = (lnid: string, order?: Order) => {
  orders = { ...orders, [lnid]: order };
  const save = () => kvStorage.save(KEY, Object.fromEntries(Object.keys(orders).map((one) => [one, recent(one)])));
  loading.then(save).catch((error) => console.log('the phone will forget who is restarting', error));
  void queryClient.invalidateQueries({ queryKey: restartKey({ lnid }) });
};

export const noteSentAway = ({ lnid, layers, productTypeCountList }: Network, what: Order['what']): void => {
  const counts = layers?.length ? layers : productTypeCountList;
  keep(lnid, { what, at: Date.now(), online: sumCounts(counts ?? []).onlineCount });
};

/** The cloud has done with the firmware, or all are back from a restart: who is away from now on has another reason. */
export const noteDone = (lnid: string, what: Order['what']): void => {
  if (orders[lnid]?.what === what) keep(lnid);
};

/** How many of a network's devices are away because of that. `online`: how many are there now. */
export const sentAway = (lnid: string, online: number): { what?: Order['what']; count: number } => {
  const { what, online: before = 0 } = recent(lnid) ?? {};
  return online < before ? { what, count: before - online } : { count: 0 };
};

export const readRestart = async (lnid: string): Promise<{ restart?: Order }> => {
  await loading;
  const order = recent(lnid);
  return { restart: order?.what === 'restarting' ? order : undefined };
};

/** The devices were seen gone: from now on they are back as soon as all are there. */
export const noteAway = (lnid: string) => {
  const order = orders[lnid];
  if (order) keep(lnid, { ...order, wasAway: true });
};

/** Whether the devices are still on their way. `online`: how many are there now, where that is known. */
export const isUnderWay = ({ at, online: before, wasAway }: Order, online: number | undefined): boolean => {
  const passed = Date.now() - at;
  if (passed >= LONGEST.restarting) return false;
  if (online === undefined || online < before) return true;
  return !wasAway && passed < NOTICED;
};
