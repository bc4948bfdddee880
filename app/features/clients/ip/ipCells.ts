import { bareMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { searchTextOf } from '#/core/text/searchTextOf';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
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

const lastNumber = (ip: string | undefined, none: number) => {
  const number = Number.parseInt(ip?.split('.')[3] ?? '', 10);
  return Number.isNaN(number) ? none : number;
};

const cellOf = (ip: string, type: IpSegment['type'], isStrict: boolean, record?: IpRecord): IpAddressCell => {
  const isStatic = type === 'STATIC';
  const cell = { ip, ipNumber: lastNumber(ip, 0), isGw: false };
  if (!record) {
    const noClient = { mac: '', arpBindMac: '', poolName: '', type: '', warnStatus: '' } as const;
    return { ...cell, ...noClient, status: 'unUsed', isbinded: false, staList: isStatic ? [{ ip }] : [] };
  }
  const { mac = '', arpBindMac = '', binded, arpBinded, conflicted, onlineStatus, remark, clientInfoList } = record;
  const clients = Array.isArray(clientInfoList) ? clientInfoList : [];
  const isOther = !!arpBindMac && !mac.toLowerCase().includes(arpBindMac.toLowerCase());
  return {
    ...cell,
    mac,
    arpBindMac,
    poolName: record.poolName ?? '',
    type: record.type === 'SOLID' ? 'STATIC' : record.type,
    status: conflicted ? 'conflict' : onlineStatus === 'ON' ? 'online' : 'offline',
    isbinded: !!arpBinded && (isStatic || !!binded),
    warnStatus: isOther ? 'iparpdiff' : isStrict && !arpBinded && mac ? 'unbindBlock' : '',
    staList: clients.length
      ? clients.map((client) => ({ ...client, clientAlias: client.alias || remark, ip }))
      : isStatic
        ? [{ clientAlias: remark, ip }]
        : [],
  };
};

const gatewayOf = ({ gwLayerDevices }: NetworkRecord) => gwLayerDevices?.[0];

const gatewayCell = (network: NetworkRecord, ip: string, record?: Partial<IpRecord>): IpAddressCell => {
  const device = gatewayOf(network);
  const mac = record?.mac || (device?.mac as string | undefined) || '';
  const isOnline = isOnlineNow(device);
  const clients = record?.clientInfoList ?? [];
  return {
    ip,
    ipNumber: lastNumber(ip, 0),
    isGw: true,
    isbinded: false,
    mac,
    status: record?.conflicted ? 'conflict' : isOnline ? 'online' : 'offline',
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

/** Reads all addresses of a range, and at the end the gateway's. */
export const getSegAllIpList = async (network: NetworkRecord, range: IpSegment): Promise<CellList> => {
  const { id, netSegment, sn = '', startIp, endIp, type } = range;
  const strict = await callInTenant(network, () => getUnbindForbidNetStatus(sn));
  const isLimitNet = strict.success ? !!strict.data : undefined;
  const reply = await callInTenant(network, () => getSegIpInfo(id, netSegment));
  const { success, code, msg } = reply;
  if (!reply.success) return { success, code, msg, data: [], isLimitNet };
  const records = new Map([...(reply.data ?? [])].reverse().map((record) => [record.ip, record]));
  const [first, last] = [lastNumber(startIp, 2), lastNumber(endIp, 254)];
  const before = startIp.slice(0, startIp.lastIndexOf('.') + 1);
  const ips = Array.from({ length: Math.max(last - first + 1, 0) }, (_, index) => `${before}${first + index}`);
  const cells = ips.map((ip) => cellOf(ip, type, !!isLimitNet, records.get(ip)));
  return { success, code: 0, msg: '', data: [...cells, gatewayCell(network, netSegment, reply.gateway)], isLimitNet };
};

/** Returns the cells whose address, client or MAC, in any notation, contains `typed`. */
export const searchCells = (cells: IpAddressCell[], typed: string): IpAddressCell[] => {
  const wanted = searchTextOf(typed.trim());
  if (!wanted) return cells;
  const digits = bareMac(wanted);
  return cells.filter(({ ip, mac, staList }) => {
    const names = staList.map(({ clientAlias = '' }) => searchTextOf(clientAlias));
    return [ip, ...names].some((word) => word.includes(wanted)) || (!!digits && bareMac(mac).includes(digits));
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
