import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readWanVlans, type WanVlan } from './readWanVlans';

/**
 * Returns the VLANs of the Internet lines, which nothing else may use: none until they are read, undefined if they
 * can't be.
 */
export const useWanVlans = (network: NetworkRecord): WanVlan[] | undefined => {
  const { data } = useRead(['wanVlans', network.lnid], async () => ({ list: await readWanVlans(network) }));
  return data ? data.list : [];
};
