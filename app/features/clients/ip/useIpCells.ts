import { macKey } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { queryClient, useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneIpSegs, type IpSegment } from '#/services/cloud/ipManagement';
import {
  type CellClient,
  getIpStaList,
  getSegAllIpList,
  type IpAddressCell,
  ipRangeKey,
  refreshNetStaInfo,
} from './ipCells';

export const cellIdOf = ({ isGw, ip }: IpAddressCell) => `${isGw}${ip}`;

export type CellEdit = (change: (cell: IpAddressCell) => IpAddressCell) => void;

/** Reads a range as it is now: the list from which it was opened (`listedRange`) may be older than its last change. */
const readRange = async (network: NetworkRecord, listedRange: IpSegment): Promise<IpSegment> => {
  const { data = [] } = await atCloud(network, () => getSmartSceneIpSegs(network));
  return data.find(({ id }) => id === listedRange.id) ?? listedRange;
};

/**
 * Reads a range and its IP addresses. The returned functions change what the screen shows of them until the next read.
 */
export const useIpCells = (network: NetworkRecord, listedRange: IpSegment) => {
  const { id, startIp, endIp } = listedRange;
  const key = ipRangeKey(network, `${id}`, startIp, endIp);
  const query = useRead(key, async () => {
    const [range, { success, msg }] = await Promise.all([readRange(network, listedRange), refreshNetStaInfo(network)]);
    if (!success) toast.showCenterTips(msg);
    return { ...(await getSegAllIpList(network, range)), range };
  });
  const edit: CellEdit = (change) =>
    queryClient.setQueryData<typeof query.data>(
      key,
      (current) => current && { ...current, data: current.data.map(change) },
    );

  const editClients = (ip: string, change: (client: CellClient) => CellClient) =>
    edit((cell) => (cell.ip === ip ? { ...cell, staList: cell.staList.map(change) } : cell));

  /** Reads more about the clients on an address. */
  const lookUp = async ({ ip, mac }: IpAddressCell) => {
    if (!mac) return;
    const foundClients = await getIpStaList(network, mac);
    if (!foundClients.length) return;
    editClients(ip, (client) => {
      const foundClient = foundClients.find(
        (otherClient) => macKey(otherClient.mac ?? '') === macKey(client.mac ?? ''),
      );
      return { ...client, ...foundClient, ip };
    });
  };
  return { key, query, range: query.data?.range ?? listedRange, edit, editClients, lookUp };
};
