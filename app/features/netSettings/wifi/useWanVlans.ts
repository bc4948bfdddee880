import { useRead } from '#/core/useRead';
import { readWanVlans, type WanVlan } from '#/model/scene/readWanVlans';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The VLANs of the Internet lines, which no Wi-Fi can get; none until the cloud has told. */
export const useWanVlans = (network: NetworkRecord): WanVlan[] =>
  useRead(['wanVlans', network.lnid], () => readWanVlans(network)).data ?? [];
