import { macKey } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { queryClient, useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { IpSegment } from '#/services/cloud/ipManagement';
import {
  type CellClient,
  type CellList,
  getIpStaList,
  getSegAllIpList,
  type IpAddressCell,
  refreshNetStaInfo,
} from './ipCells';

export const cellIdOf = ({ isGw, ip }: IpAddressCell) => `${isGw}${ip}`;

export type CellEdit = (change: (cell: IpAddressCell) => IpAddressCell) => void;

/**
 * Reads the IP addresses of a range. The returned functions change what the screen shows of them until the next read.
 */
export const useIpCells = (network: NetworkRecord, range: IpSegment) => {
  const key = ['ipRange', network.lnid, `${range.id}`];
  const query = useRead(key, async () => {
    const { success, msg } = await refreshNetStaInfo(network);
    if (!success) toast.showCenterTips(msg);
    return getSegAllIpList(network, range);
  });
  const edit: CellEdit = (change) =>
    queryClient.setQueryData<CellList>(key, (current) => current && { ...current, data: current.data.map(change) });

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
  return { key, query, edit, editClients, lookUp };
};
