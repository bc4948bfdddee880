import type { NetworkRecord } from '../store/NetworkRecord';

/** The serial number of a network's first gateway; empty when it has none. */
export const gatewaySnOf = ({ gwLayerDevices }: Pick<NetworkRecord, 'gwLayerDevices'>): string =>
  gwLayerDevices?.[0]?.serialNumber ?? '';
