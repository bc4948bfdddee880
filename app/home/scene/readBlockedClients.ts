import { type MacEntry, readNetworkFilter } from '#/model/clients/staFilter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Returns the clients that are blocked from the home's Wi-Fi, or none if it only admits listed ones. */
export const readBlockedClients = async (network: NetworkRecord): Promise<MacEntry[]> => {
  const { type, macList } = await readNetworkFilter(network, true);
  return type === 'allow' ? [] : macList;
};
