import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { sumCounts } from '#/model/topology/typeCounts';

/** In milliseconds: who is still away after that has another reason. The cloud updates one device after the other. */
const LONGEST = { restarting: 6 * 60000, updating: 60 * 60000 };

type Order = { what: keyof typeof LONGEST; since: number; online: number };

/** By `lnid`: what the user has told the devices of a network to do, and how many were online then. */
const orders = new Map<string, Order>();

export const noteSentAway = (
  { lnid, productTypeCountList }: Pick<NetworkRecord, 'lnid' | 'productTypeCountList'>,
  what: Order['what'],
): void => {
  orders.set(lnid, { what, since: Date.now(), online: sumCounts(productTypeCountList ?? []).onlineCount });
};

/** The cloud has done with the firmware: who is still away needs a look. */
export const noteUpdated = ({ lnid }: Pick<NetworkRecord, 'lnid'>): void => {
  if (orders.get(lnid)?.what === 'updating') orders.delete(lnid);
};

/** How many of a network's devices are away because of that. `online`: how many are there now. */
export const sentAway = (lnid: string, online: number): { what?: Order['what']; count: number } => {
  const { what, since, online: before } = orders.get(lnid) ?? { since: 0, online: 0 };
  const isRecent = !!what && Date.now() - since < LONGEST[what];
  return isRecent && online < before ? { what, count: before - online } : { count: 0 };
};
