import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readWanVlans, type WanVlan } from './readWanVlans';

/** The VLANs of the Internet lines, which nothing else can get: none until the cloud has answered, undefined if it doesn't tell. */
export const useWanVlans = (network: NetworkRecord): WanVlan[] | undefined => {
  const { data } = useRead(['wanVlans', network.lnid], async () => ({ list: await readWanVlans(network) }));
  return data ? data.list : [];
};
