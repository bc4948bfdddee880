import { bareMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { searchTextOf } from '#/core/text/searchTextOf';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  getIpConfilctStaInfo,
  getSegIpInfo,
  getUnbindForbidNetStatus,
  type IpClient,
  type IpRecord,
  type IpSegment,
  triggerIpStaInfo,
} from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';

/** The read of a range with its addresses. */
export const ipRangeKey = keyOfNetwork('ipRange');

/** A client on an address, with the name that is shown. */
export type CellClient = IpClient & { clientAlias?: string; ip?: string };

/** One address of a range. */
export type IpAddressCell = {
  /** The last number of the address. */
  ipNumber: number;
  ip: string;
  status: 'online' | 'offline' | 'conflict' | 'unUsed';
  /** "iparpdiff": bound to another MAC; "unbindBlock": refused, as it isn't bound. */
  warnStatus?: 'iparpdiff' | 'unbindBlock' | '';
  isbinded: boolean;
  isGw: boolean;
  type?: string;
  mac: string;
  arpBindMac?: string;
  poolName?: string;
  staList: CellClient[];
};

/** Returns all MACs in a text. */
export const macsIn = (text = ''): string[] =>
  text.match(/\b(?:[\da-f]{2}([:-]?)(?:[\da-f]{2}\1){4}[\da-f]{2}|(?:[\da-f]{4}\.){2}[\da-f]{4})\b/gi) ?? [];

/** Returns the last number of an address, or `fallback` if it has none. */
const lastNumber = (ip: string | undefined, fallback: number) => {
  const number = Number.parseInt(ip?.split('.')[3] ?? '', 10);
  return Number.isNaN(number) ? fallback : number;
};

const unusedCell = (ip: string, isStatic: boolean): IpAddressCell => ({
  ip,
  ipNumber: lastNumber(ip, 0),
  isGw: false,
  mac: '',
  arpBindMac: '',
  poolName: '',
  type: '',
  warnStatus: '',
  status: 'unUsed',
  isbinded: false,
  staList: isStatic ? [{ ip }] : [],
});

const statusOf = (isOnline: boolean, isInConflict = false) => {
  if (isInConflict) return 'conflict';
  return isOnline ? 'online' : 'offline';
};

/** `isLimitNet`: clients without a bound address are refused. */
const warnStatusOf = ({ mac = '', arpBindMac = '', arpBinded }: IpRecord, isLimitNet: boolean) => {
  const isBoundToOther = !!arpBindMac && !mac.toLowerCase().includes(arpBindMac.toLowerCase());
  if (isBoundToOther) return 'iparpdiff';
  const isRefused = isLimitNet && !arpBinded && !!mac;
  return isRefused ? 'unbindBlock' : '';
};

/** Returns the clients on an address. A static one has its name even without a client. */
const clientsOf = ({ ip, remark, clientInfoList }: IpRecord, isStatic: boolean): CellClient[] => {
  const clients = Array.isArray(clientInfoList) ? clientInfoList : [];
  if (clients.length) return clients.map((client) => ({ ...client, clientAlias: client.alias || remark, ip }));
  return isStatic ? [{ clientAlias: remark, ip }] : [];
};

/**
 * Returns what the grid of a range's IP addresses shows of one that is, or was, in use. `isStatic`: the range's
 * addresses are set on the clients, not given out by DHCP. `isLimitNet`: clients without a bound address are refused.
 */
const usedCell = (record: IpRecord, isStatic: boolean, isLimitNet: boolean): IpAddressCell => {
  const { ip, mac = '', arpBindMac = '', poolName, type, binded, arpBinded } = record;
  // `arpBinded`: the gateway accepts only one client on the address. `binded`: DHCP also reserves it for that client.
  const isBound = !!arpBinded && (isStatic || !!binded);
  return {
    ip,
    ipNumber: lastNumber(ip, 0),
    isGw: false,
    mac,
    arpBindMac,
    poolName: poolName ?? '',
    // The cloud has another word for static addresses than for static ranges.
    type: type === 'SOLID' ? 'STATIC' : type,
    status: statusOf(record.onlineStatus === 'ON', record.conflicted),
    isbinded: isBound,
    warnStatus: warnStatusOf(record, isLimitNet),
    staList: clientsOf(record, isStatic),
  };
};

const gatewayOf = ({ gwLayerDevices }: NetworkRecord) => gwLayerDevices?.[0];

/** Returns what the grid shows of the gateway's own IP address. `record`: what the cloud knows of it. */
const gatewayCell = (network: NetworkRecord, ip: string, record?: Partial<IpRecord>): IpAddressCell => {
  const gateway = gatewayOf(network);
  const mac = record?.mac || (gateway?.mac as string | undefined) || '';
  const clients = record?.clientInfoList ?? [];
  return {
    ip,
    ipNumber: lastNumber(ip, 0),
    isGw: true,
    isbinded: false,
    mac,
    status: statusOf(isOnlineNow(gateway), record?.conflicted),
    staList: record
      ? clients.map((client) => ({ ...client, mac: client.mac || mac, clientAlias: client.alias, ip: record.ip }))
      : [{ mac }],
  };
};

export type CellList = {
  code?: number;
  msg: string;
  success: boolean;
  data: IpAddressCell[];
  /** Clients without a bound address are refused. Absent if that could not be read. */
  isLimitNet?: boolean;
};

/**
 * Reads all IP addresses of a range, whether in use or not, and at the end the gateway's. Never throws: without
 * `success`, `msg` says why.
 */
export const getSegAllIpList = async (network: NetworkRecord, range: IpSegment): Promise<CellList> => {
  const { id, netSegment: gatewayIp, sn = '', startIp, endIp, type } = range;
  const limit = await callInTenant(network, () => getUnbindForbidNetStatus(sn));
  const isLimitNet = limit.success ? !!limit.data : undefined;
  const reply = await callInTenant(network, () => getSegIpInfo(id, gatewayIp));
  const { success, code, msg } = reply;
  if (!reply.success) return { success, code, msg, data: [], isLimitNet };

  const isStatic = type === 'STATIC';
  const firstThreeNumbers = startIp.slice(0, startIp.lastIndexOf('.') + 1);
  const cells: IpAddressCell[] = [];
  const end = lastNumber(endIp, 254);
  for (let number = lastNumber(startIp, 2); number <= end; number++) {
    const ip = `${firstThreeNumbers}${number}`;
    const record = reply.data?.find((ipRecord) => ipRecord.ip === ip);
    cells.push(record ? usedCell(record, isStatic, !!isLimitNet) : unusedCell(ip, isStatic));
  }
  return { success, code: 0, msg: '', data: [...cells, gatewayCell(network, gatewayIp, reply.gateway)], isLimitNet };
};

/** Returns the cells whose address, client or MAC, in any notation, contains what the user has typed. */
export const searchCells = (cells: IpAddressCell[], typedText: string): IpAddressCell[] => {
  const searchText = searchTextOf(typedText.trim());
  if (!searchText) return cells;
  const digits = bareMac(searchText);
  return cells.filter(({ ip, mac, staList }) => {
    const names = staList.map(({ clientAlias = '' }) => searchTextOf(clientAlias));
    return [ip, ...names].some((word) => word.includes(searchText)) || (!!digits && bareMac(mac).includes(digits));
  });
};

/** Reads the clients with these MACs. Returns none if it fails. */
export const getIpStaList = async (network: NetworkRecord, macs: string): Promise<IpClient[]> => {
  const sn = gatewayOf(network)?.serialNumber ?? '';
  const reply = await callInTenant(network, () => getIpConfilctStaInfo(sn, macs));
  return reply.success && Array.isArray(reply.data) ? reply.data : [];
};

/** Has the cloud update the clients. */
export const refreshNetStaInfo = (network: NetworkRecord) => {
  const sn = gatewayOf(network)?.serialNumber;
  if (!network.nimboGroupId) return Promise.resolve({ success: false, msg: I18n.t('sync.noSync') });
  return callInTenant(network, () => triggerIpStaInfo(network.nimboGroupId, { sn }));
};
