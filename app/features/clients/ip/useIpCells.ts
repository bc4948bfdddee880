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

export const idOf = ({ isGw, ip }: IpAddressCell) => `${isGw}${ip}`;

export type CellEdit = (change: (cell: IpAddressCell) => IpAddressCell) => void;

/** The addresses of a range, and what the screen learns or changes before they are read again. */
export const useIpCells = (network: NetworkRecord, range: IpSegment) => {
  const key = ['ipRange', network.lnid, `${range.id}`];
  const read = useRead(key, async () => {
    const refreshed = await refreshNetStaInfo(network);
    if (!refreshed.success) toast.showCenterTips(refreshed.msg);
    return getSegAllIpList(network, range);
  });
  const edit: CellEdit = (change) =>
    queryClient.setQueryData<CellList>(key, (now) => now && { ...now, data: now.data.map(change) });

  const editClients = (ip: string, change: (client: CellClient) => CellClient) =>
    edit((cell) => (cell.ip === ip ? { ...cell, staList: cell.staList.map(change) } : cell));

  /** Adds what is known of the clients on an address beyond the list. */
  const lookUp = async ({ ip, mac }: IpAddressCell) => {
    if (!mac) return;
    const found = await getIpStaList(network, mac);
    const known = new Map([...found].reverse().map((client) => [macKey(client.mac ?? ''), client]));
    if (known.size) editClients(ip, (client) => ({ ...client, ...known.get(macKey(client.mac ?? '')), ip }));
  };
  return { key, read, edit, editClients, lookUp };
};
