import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** "knet": a router that is configured by command lines leads the network. */
export type NetworkType = 'ovra' | 'knet';

/** How many VLANs a network can have besides the default one. */
export const MAX_VLANS: Record<NetworkType, number> = { ovra: 7, knet: 4000 };

export const getNetworkType = ({ gwLayerDevices }: Pick<NetworkRecord, 'gwLayerDevices'>): NetworkType =>
  gwLayerDevices?.[0]?.productType === 'GATEWAY' ? 'knet' : 'ovra';

/** Returns whether a router that is configured by command lines leads the network, in place of a gateway. */
export const isLedByRouter = (network: Pick<NetworkRecord, 'gwLayerDevices'>): boolean =>
  getNetworkType(network) === 'knet';
