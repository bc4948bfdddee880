import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneIpSegs } from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { type CellClient, getIpStaList, getSegAllIpList, macsIn, refreshNetStaInfo } from './ipCells';

/** An address and who claims it. Without an address: whom the alarm named. */
export type Conflict = { ip: string; clients: CellClient[] };

const readClients = async (network: NetworkRecord, macs: string, ip: string): Promise<CellClient[]> => {
  const clients = await getIpStaList(network, macs);
  return clients.map((client) => ({ ...client, clientAlias: client.alias, ip }));
};

/** The addresses that several clients claim in the ranges that are managed; when there are none, what the alarm knew. */
export const readConflicts = async (network: NetworkRecord, noticeData: object = {}): Promise<Conflict[]> => {
  await refreshNetStaInfo(network);
  const ranges = await callInTenant(network, () => getSmartSceneIpSegs(network));
  if (!ranges.success) throw new Error(ranges.msg);
  const found: Conflict[] = [];
  for (const range of (ranges.data ?? []).filter(({ existConflict }) => existConflict)) {
    const { success, msg, data } = await getSegAllIpList(network, range);
    if (!success) throw new Error(msg);
    for (const { ip, mac, status } of data) {
      if (status !== 'conflict' || found.some((one) => one.ip === ip)) continue;
      const clients = await readClients(network, mac, ip);
      found.push({ ip, clients: clients.length ? clients : macsIn(mac).map((one) => ({ mac: one, ip })) });
    }
  }
  if (found.length) return found;
  const named = [...new Set(macsIn(JSON.stringify(noticeData)))];
  const clients = named.length ? await readClients(network, named.join(','), '') : [];
  return clients.length ? [{ ip: '', clients }] : [];
};
