import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneIpSegs } from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { type CellClient, getIpStaList, getSegAllIpList, macsIn, refreshNetStaInfo } from './ipCells';

/** An address and the clients that use it. `ip` is empty for clients from an alarm. */
export type Conflict = { ip: string; clients: CellClient[] };

/** Reads the clients with these MACs. If nothing is known of them, returns only the MACs. */
const readClients = async (network: NetworkRecord, macs: string, ip: string): Promise<CellClient[]> => {
  const clients = await getIpStaList(network, macs);
  if (!clients.length) return macsIn(macs).map((mac) => ({ mac, ip }));
  return clients.map((client) => ({ ...client, clientAlias: client.alias, ip }));
};

/**
 * Reads which IP addresses several clients use at the same time. If there are none, returns the clients that the alarm
 * `noticeData` names.
 */
export const readConflicts = async (network: NetworkRecord, noticeData: object = {}): Promise<Conflict[]> => {
  await refreshNetStaInfo(network);
  const ranges = await callInTenant(network, () => getSmartSceneIpSegs(network));
  if (!ranges.success) throw new Error(ranges.msg);
  const conflicts: Conflict[] = [];
  for (const range of (ranges.data ?? []).filter(({ existConflict }) => existConflict)) {
    const { success, msg, data } = await getSegAllIpList(network, range);
    if (!success) throw new Error(msg);
    for (const { ip, mac, status } of data) {
      if (status !== 'conflict' || conflicts.some((conflict) => conflict.ip === ip)) continue;
      conflicts.push({ ip, clients: await readClients(network, mac, ip) });
    }
  }
  if (conflicts.length) return conflicts;
  const macsOfAlarm = [...new Set(macsIn(JSON.stringify(noticeData)))];
  return macsOfAlarm.length ? [{ ip: '', clients: await readClients(network, macsOfAlarm.join(','), '') }] : [];
};
