import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

export const isInCloud = ({ syncNimboStatus }: NetworkRecord) => syncNimboStatus === 'SYNCOK';

export const hasHomeRouter = ({ productTypeCountList }: NetworkRecord): boolean =>
  !!productTypeCountList?.some(({ productType }) => productType === 'WIM');

/**
 * Whether the network has a home router, or no device yet. Networks that aren't in the cloud were set up on this phone.
 */
const isHome = (network: NetworkRecord) => {
  const { syncNimboStatus, mainProductType, productTypeCountList } = network;
  if (!isInCloud(network)) return syncNimboStatus !== 'DELETE' && mainProductType === 'WIM';
  return !productTypeCountList?.length || hasHomeRouter(network);
};

/** Returns the user's networks without a home router, which only the installers' application shows. */
export const readOtherNetworks = (): NetworkRecord[] => {
  const isOwn = isOwnedBy(getOwner());
  return networkStore.queryNetwork({ filter: (network) => isInCloud(network) && !isHome(network) && isOwn(network) });
};

/** The user's homes and those shared with him, the newest first. */
export const readHomes = (): NetworkRecord[] => {
  const isOwn = isOwnedBy(getOwner());
  return networkStore.queryNetwork({
    filter: (network) => isHome(network) && isOwn(network),
    sort: ({ createTime: a = 0 }, { createTime: b = 0 }) => b - a,
  });
};
