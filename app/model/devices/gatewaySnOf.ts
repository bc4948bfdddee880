import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '../store/NetworkRecord';

/** The serial number of a network's first gateway; empty when it has none. */
export const gatewaySnOf = ({ gwLayerDevices }: Pick<NetworkRecord, 'gwLayerDevices'>): string =>
  gwLayerDevices?.[0]?.serialNumber ?? '';

/** Returns the devices that aren't gateways. A network may have two gateways. */
export const withoutGateways = <T extends { serialNumber: string }>(
  { gwLayerDevices = [] }: Pick<NetworkRecord, 'gwLayerDevices'>,
  devices: T[] = [],
): T[] => devices.filter((item) => gwLayerDevices.every(({ serialNumber }) => serialNumber !== item.serialNumber));

export const demandGateway = (network: NetworkRecord): string => {
  const sn = gatewaySnOf(network);
  if (!sn) throw new Error(I18n.t('NetSceneSmart.hasNotGW'));
  return sn;
};
