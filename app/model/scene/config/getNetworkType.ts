import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** "knet": a router that is configured by command lines leads the network. */
export type NetworkType = 'ovra' | 'knet';

export const getNetworkType = ({ gwLayerDevices }: Pick<NetworkRecord, 'gwLayerDevices'>): NetworkType =>
  gwLayerDevices?.[0]?.productType === 'GATEWAY' ? 'knet' : 'ovra';
