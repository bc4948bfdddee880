import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

/** The cloud has it, and it has a router for homes, or none yet. */
const isHome = ({ syncNimboStatus, productTypeCountList }: NetworkRecord) =>
  syncNimboStatus === 'SYNCOK' &&
  (!productTypeCountList?.length || productTypeCountList.some(({ productType }) => productType === 'WIM'));

/** The user's homes and those shared with him, the newest first. */
export const readHomes = (): NetworkRecord[] => {
  const isOwn = isOwnedBy(getOwner());
  return networkStore.queryNetwork({
    filter: (network) => isHome(network) && isOwn(network),
    sort: ({ createTime: a = 0 }, { createTime: b = 0 }) => b - a,
  });
};
