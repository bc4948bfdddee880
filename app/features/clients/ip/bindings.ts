import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type BindEntity, bindIpMacList, type IpSegment, unbindIpMacList } from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { type IpAddressCell, macsIn } from './ipCells';
import type { IpPool } from './ipRanges';

/** Whether an address can be given to whoever is on it now. */
export const mayBind = ({ isGw, mac, status, warnStatus }: IpAddressCell) =>
  !isGw && !!mac && (status === 'online' || status === 'offline' || warnStatus === 'unbindBlock');

/** Those that one press binds. Where several clients were seen somebody has to say which one is meant. */
export const unboundIn = (cells: IpAddressCell[]) =>
  cells.filter((cell) => mayBind(cell) && !cell.isbinded && macsIn(cell.mac).length === 1);

export const boundIn = (cells: IpAddressCell[]) => cells.filter(({ isbinded, isGw }) => isbinded && !isGw);

type Where = { network: NetworkRecord; pool: IpPool; range: IpSegment };

const refusal = ({ success, msg }: { success: boolean; msg: string }) => {
  if (!success) throw new Error(msg);
};

/** Gives these addresses to their clients for good; `mac` chooses among several on one address. */
export const bind = async ({ network, pool, range }: Where, cells: IpAddressCell[], mac?: string) => {
  const isStatic = range.type === 'STATIC';
  const entities = cells.map(
    (cell): BindEntity => ({
      ip: cell.ip,
      poolName: cell.poolName || cell.ip,
      mac: mac ?? cell.mac,
      mask: pool.mask,
      dns: pool.dns || pool.gwIpAddr,
      gateway: pool.gwIpAddr,
      onlineStatus: cell.status === 'online' ? 'ON' : 'OFF',
      only_bind_arp: isStatic,
    }),
  );
  refusal(await callInTenant(network, () => bindIpMacList(pool.sn ?? '', isStatic, entities)));
};

export const unbind = async ({ network, pool }: Where, cells: IpAddressCell[]) =>
  refusal(
    await callInTenant(network, () =>
      unbindIpMacList(
        pool.sn ?? '',
        cells.map(({ ip }) => ip),
      ),
    ),
  );
