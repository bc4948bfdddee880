import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { sameMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import {
  type BindEntity,
  bindIpMacList,
  getSmartSceneIpSegs,
  getUnbindForbidNetStatus,
  type IpSegment,
  unbindForbidNet,
  unbindIpMacList,
} from '#/services/cloud/ipManagement';
import { getSegAllIpList, type IpAddressCell, macsIn } from './ipCells';
import type { IpPool } from './ipRanges';

/** Whether an address can be bound to its present client. */
export const mayBind = ({ isGw, mac, status, warnStatus }: IpAddressCell) =>
  !isGw && !!mac && (status === 'online' || status === 'offline' || warnStatus === 'unbindBlock');

/** Returns the addresses that can be bound together. If one has several clients, the user has to choose. */
export const unboundIn = (cells: IpAddressCell[]) =>
  cells.filter((cell) => mayBind(cell) && !cell.isbinded && macsIn(cell.mac).length === 1);

export const boundIn = (cells: IpAddressCell[]) => cells.filter(({ isbinded, isGw }) => isbinded && !isGw);

export type Where = { network: NetworkRecord; pool: IpPool; range: IpSegment };

/** Reads the present addresses of the range. */
const readNow = async ({ network, range }: Where) => {
  const { data } = await ensureSuccess(getSegAllIpList(network, range));
  return new Map(data.filter(({ isGw }) => !isGw).map((cell) => [cell.ip, cell]));
};

/** Whether each address is bound to its `ownerOf`, or unbound if that is empty. */
const areBound = async (where: Where, cells: IpAddressCell[], ownerOf: (cell: IpAddressCell) => string) => {
  const all = await readNow(where);
  return cells.every((cell) => {
    const now = all.get(cell.ip);
    const owner = ownerOf(cell);
    return owner ? !!now?.isbinded && sameMac(now.arpBindMac ?? '', owner) : !now?.isbinded;
  });
};

/** Returns the addresses that still have the client that the user saw, and no new binding except to `owner`. */
const unchanged = async (where: Where, cells: IpAddressCell[], owner?: string) => {
  const all = await readNow(where);
  return cells.filter(({ ip, mac, arpBindMac = '' }) => {
    const now = all.get(ip);
    return now?.mac === mac && [arpBindMac, owner ?? mac].some((one) => sameMac(now.arpBindMac ?? '', one));
  });
};

/**
 * Binds the addresses to their clients; `mac` chooses among several on one address. Returns the addresses that it bound:
 * those with another client by now stay as they are.
 */
export const bind = async (where: Where, cells: IpAddressCell[], mac?: string) => {
  const { network, pool, range } = where;
  const isStatic = range.type === 'STATIC';
  const same = await unchanged(where, cells, mac);
  if (!same.length) throw new Error(I18n.t('IpManageDetail.changedHands'));
  const entities = same.map(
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
  await changeAtCloud(
    network,
    () => bindIpMacList(pool.sn ?? '', isStatic, entities),
    () => areBound(where, same, (cell) => mac ?? cell.mac),
  );
  return same;
};

type AtGateway = { network: NetworkRecord; pool: Pick<IpPool, 'sn'> };

const isLimited = async ({ network, pool: { sn = '' } }: AtGateway) =>
  !!(await atCloud(network, () => getUnbindForbidNetStatus(sn))).data;

/** Sets whether clients without a bound address are refused. */
export const limitToBound = (where: AtGateway, isOn: boolean) =>
  changeAtCloud(
    where.network,
    () => unbindForbidNet(where.pool.sn ?? '', isOn),
    async () => (await isLimited(where)) === isOn,
  );

/** Ends the limit if no range is left, as no page would show it any more. Returns whether it did. */
export const endLimitWithLast = async (network: NetworkRecord): Promise<boolean> => {
  const where = { network, pool: { sn: gatewaySnOf(network) } };
  const { data } = await atCloud(network, () => getSmartSceneIpSegs(network));
  if (demandList(data).length || !where.pool.sn || !(await isLimited(where))) return false;
  await limitToBound(where, false);
  return true;
};

/** Unbinds the addresses. Returns those that it unbound: the others have been bound to another client meanwhile. */
export const unbind = async (where: Where, cells: IpAddressCell[]) => {
  const all = await readNow(where);
  const same = cells.filter(({ ip, arpBindMac = '' }) => {
    const owner = all.get(ip)?.arpBindMac;
    return !owner || sameMac(owner, arpBindMac);
  });
  if (!same.length) throw new Error(I18n.t('IpManageDetail.boundToOther'));
  const ips = same.map(({ ip }) => ip);
  await changeAtCloud(
    where.network,
    () => unbindIpMacList(where.pool.sn ?? '', ips),
    () => areBound(where, same, () => ''),
  );
  return same;
};
