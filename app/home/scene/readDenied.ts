import { type MacEntry, readNetworkFilter } from '#/model/clients/staFilter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Whom the home's Wi-Fi turns away: nobody in particular where only listed devices are let in. */
export const readDenied = async (network: NetworkRecord): Promise<MacEntry[]> => {
  const { type, macList } = await readNetworkFilter(network, true);
  return type === 'allow' ? [] : macList;
};
