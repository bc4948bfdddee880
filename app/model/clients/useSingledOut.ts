import { useRead } from '#/core/useRead';
import { atCloudIfSupported } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getGuardDetail } from '#/services/cloud/childGuard';
import type { Ssid } from '#/services/device/wireless';
import { getAccessCtrlInCheck } from './aclDocument';
import { filterFor, getAllWirelessStaFilter } from './staFilter';
import { useBoundOnly } from './useBoundOnly';

/** Whether clients of a Wi-Fi are allowed, blocked, bound or limited one by one, which goes by their MACs. */
export const useSingledOut = (network: NetworkRecord, fromNimbo: boolean, wlanId: Ssid['wlanId']): boolean => {
  const isBoundOnly = useBoundOnly(network);
  const { data } = useRead(['singledOut', network.lnid, `${fromNimbo}`, `${wlanId}`], async () => {
    const [filters, { ruleList }, guards] = await Promise.all([
      getAllWirelessStaFilter(network, fromNimbo),
      getAccessCtrlInCheck(network),
      atCloudIfSupported(network, getGuardDetail),
    ]);
    const lists = [filterFor(filters).macList, filterFor(filters, wlanId).macList, ruleList, guards.list ?? []];
    return { hasAny: lists.some(({ length }) => length > 0) };
  });
  return isBoundOnly || !!data?.hasAny;
};
