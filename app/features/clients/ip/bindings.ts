import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { sameMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { readPatiently } from '#/model/cloud/omittedLists';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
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
export const bindableCellsOf = (cells: IpAddressCell[]) =>
  cells.filter((cell) => mayBind(cell) && !cell.isbinded && macsIn(cell.mac).length === 1);

export const boundCellsOf = (cells: IpAddressCell[]) => cells.filter(({ isbinded, isGw }) => isbinded && !isGw);

export type RangeTarget = { network: NetworkRecord; pool: IpPool; range: IpSegment };

/** Reads the addresses of the range as they are now, by address. */
const readCurrentCells = async ({ network, range }: RangeTarget) => {
  const { data } = await ensureSuccess(getSegAllIpList(network, range));
  return new Map(data.filter(({ isGw }) => !isGw).map((cell) => [cell.ip, cell]));
};

/** Whether each address is bound to its `ownerOf`, or unbound if that is empty. */
const areBound = async (target: RangeTarget, cells: IpAddressCell[], ownerOf: (cell: IpAddressCell) => string) => {
  const currentCells = await readCurrentCells(target);
  return cells.every((cell) => {
    const currentCell = currentCells.get(cell.ip);
    const owner = ownerOf(cell);
    return owner ? !!currentCell?.isbinded && sameMac(currentCell.arpBindMac ?? '', owner) : !currentCell?.isbinded;
  });
};

/** Returns the addresses that still have the client that the user saw, and no new binding except to `owner`. */
const filterUnchanged = async (target: RangeTarget, cells: IpAddressCell[], owner?: string) => {
  const currentCells = await readCurrentCells(target);
  return cells.filter(({ ip, mac, arpBindMac = '' }) => {
    const currentCell = currentCells.get(ip);
    if (currentCell?.mac !== mac) return false;
    const currentOwner = currentCell.arpBindMac ?? '';
    return sameMac(currentOwner, arpBindMac) || sameMac(currentOwner, owner ?? mac);
  });
};

/**
 * Binds IP addresses to the clients that use them; `mac` chooses among several clients on one address. Returns the
 * addresses that it bound: those with another client by now stay as they are.
 */
export const bindAddresses = async (target: RangeTarget, cells: IpAddressCell[], mac?: string) => {
  const { network, pool, range } = target;
  const isStatic = range.type === 'STATIC';
  const unchangedCells = await filterUnchanged(target, cells, mac);
  if (!unchangedCells.length) throw new Error(I18n.t('IpManageDetail.changedHands'));
  const entities = unchangedCells.map(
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
    () => areBound(target, unchangedCells, (cell) => mac ?? cell.mac),
  );
  return unchangedCells;
};

type GatewayTarget = { network: NetworkRecord; pool: Pick<IpPool, 'sn'> };

const isLimited = async ({ network, pool: { sn = '' } }: GatewayTarget) =>
  !!(await atCloud(network, () => getUnbindForbidNetStatus(sn))).data;

/** Sets whether clients without a bound address are refused. */
export const limitToBound = (target: GatewayTarget, isOn: boolean) =>
  changeAtCloud(
    target.network,
    () => unbindForbidNet(target.pool.sn ?? '', isOn),
    async () => (await isLimited(target)) === isOn,
  );

/** Ends the limit if no range is left, as no page would show it any more. Returns whether it did. */
export const endLimitWithLast = async (network: NetworkRecord): Promise<boolean> => {
  const target = { network, pool: { sn: gatewaySnOf(network) } };
  const read = () => atCloud(network, () => getSmartSceneIpSegs(network));
  const { data: ranges } = await readPatiently(read, ({ data }) => data);
  if (ranges?.length || !target.pool.sn || !(await isLimited(target))) return false;
  await limitToBound(target, false);
  return true;
};

/** Unbinds the addresses. Returns those that it unbound: the others have been bound to another client meanwhile. */
export const unbindAddresses = async (target: RangeTarget, cells: IpAddressCell[]) => {
  const currentCells = await readCurrentCells(target);
  const cellsWithSameOwner = cells.filter(({ ip, arpBindMac = '' }) => {
    const currentOwner = currentCells.get(ip)?.arpBindMac;
    return !currentOwner || sameMac(currentOwner, arpBindMac);
  });
  if (!cellsWithSameOwner.length) throw new Error(I18n.t('IpManageDetail.boundToOther'));
  const ips = cellsWithSameOwner.map(({ ip }) => ip);
  await changeAtCloud(
    target.network,
    () => unbindIpMacList(target.pool.sn ?? '', ips),
    () => areBound(target, cellsWithSameOwner, () => ''),
  );
  return cellsWithSameOwner;
};
