import {
  checkIsBroadcastAddress,
  checkIsNetAddress,
  getGateway,
  getMaxIpAddress,
  ipToLong,
  isValidIpAddress,
  longToIp,
} from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type { IpSegment } from '#/services/cloud/ipManagement';

/** A gateway's address pool whose ranges are managed. */
export type IpPool = {
  name: string;
  desc: string;
  gwIpAddr: string;
  mask: string;
  /** The addresses that the gateway gives out, if any. */
  startIp?: string;
  endIp?: string;
  vlanId: number | string;
  sn?: string;
  dns?: string;
};

/** A range as it is edited. */
export type IpRangeItem = {
  key: number;
  /** Missing until it is saved. */
  id?: IpSegment['id'];
  ipRangeName: string;
  startIp: string;
  endIp: string;
  type: IpSegment['type'] | 'unknown';
  /** Its type can't be chosen any more. */
  isFixed: boolean;
  /** The user has changed it. Only such ranges are checked. */
  isEdited: boolean;
};

export type RangeFaults = { type?: string; startIp?: string; endIp?: string; ipRangeName?: string };

type Span = { first: number; last: number };

const spanOf = ({ startIp, endIp }: { startIp?: string; endIp?: string }): Span | undefined =>
  isValidIpAddress(startIp) && isValidIpAddress(endIp)
    ? { first: ipToLong(startIp), last: ipToLong(endIp) }
    : undefined;

const overlap = (span: Span | undefined, otherSpan: Span | undefined) =>
  !!span && !!otherSpan && span.first <= otherSpan.last && otherSpan.first <= span.last;

/** The addresses that clients of the pool can have: above the gateway, or below it if it has the last one. */
const hostsOf = ({ gwIpAddr, mask }: IpPool): Span => {
  const gateway = ipToLong(gwIpAddr);
  const last = ipToLong(getMaxIpAddress(gwIpAddr, mask));
  return gateway === last
    ? { first: ipToLong(getGateway(gwIpAddr, mask)), last: last - 1 }
    : { first: gateway + 1, last };
};

/** Returns the pool without the gateway's own address. */
export const withoutGateway = (pool: IpPool): IpPool => {
  const { gwIpAddr, startIp, endIp } = pool;
  const nextPool = { ...pool };
  if (startIp && startIp === gwIpAddr) nextPool.startIp = longToIp(ipToLong(gwIpAddr) + 1);
  if (endIp && endIp === gwIpAddr) nextPool.endIp = longToIp(ipToLong(gwIpAddr) - 1);
  return nextPool;
};

const MAX_NAME_LENGTH = 20;

/** Returns the saved ranges of an address pool as the user edits them. If there are none, he begins with a new one. */
export const itemsOf = (segments: IpSegment[], pool: IpPool): IpRangeItem[] => {
  if (!segments.length) {
    const ipRangeName = pool.desc.slice(0, MAX_NAME_LENGTH);
    return [{ key: 1, ipRangeName, startIp: '', endIp: '', type: 'unknown', isFixed: false, isEdited: true }];
  }
  return segments.map(({ id, remark, startIp, endIp, type }, index) => ({
    key: index + 1,
    id,
    ipRangeName: remark,
    startIp,
    endIp,
    type,
    isFixed: true,
    isEdited: false,
  }));
};

/** Returns the first free addresses of the pool, at least two. */
const findFreeSpan = (items: IpRangeItem[], pool: IpPool): Span | undefined => {
  const hosts = hostsOf(pool);
  const takenSpans = [spanOf(pool), ...items.map(spanOf)]
    .filter((span) => span !== undefined)
    .sort((a, b) => a.first - b.first);
  let first = hosts.first;
  for (const span of takenSpans) {
    const hasRoomBefore = span.first - 1 > first;
    if (hasRoomBefore) break;
    first = Math.max(first, span.last + 1);
  }
  const nextSpan = takenSpans.find((span) => span.first > first);
  const last = nextSpan ? Math.min(hosts.last, nextSpan.first - 1) : hosts.last;
  return first < last ? { first, last } : undefined;
};

/** Returns a free name of the allowed length. */
const freeName = (items: IpRangeItem[], { desc }: IpPool, suffix: string) => {
  const takenNames = items.map(({ ipRangeName }) => ipRangeName.trim());
  for (let number = items.length; ; number++) {
    const ending = `_${number}${suffix}`;
    const room = MAX_NAME_LENGTH - ending.length;
    // "VLAN 20" must not become "VLAN 2".
    const start = /^\d/.test(desc.slice(room)) ? desc.slice(0, room).replace(/[\s\d]+$/, '') : desc.slice(0, room);
    const name = start + ending;
    if (!takenNames.includes(name)) return name;
  }
};

const hasDhcpRange = (items: IpRangeItem[]) => items.some(({ type }) => type === 'DHCP');

/**
 * Returns a new range for the form, or undefined if the pool has no addresses left for it. As long as no range has the
 * addresses that the gateway gives out (DHCP), the user chooses the type of the new one. Otherwise it is static, and
 * gets the first free addresses.
 */
export const newRange = (items: IpRangeItem[], pool: IpPool): IpRangeItem | undefined => {
  const freeSpan = findFreeSpan(items, pool);
  // Only one range can have the addresses that the gateway gives out.
  const mustBeStatic = hasDhcpRange(items);
  const canBeDhcp = !mustBeStatic && !!pool.startIp;
  if (!freeSpan && !canBeDhcp) return undefined;
  let key = 1;
  while (items.some((item) => item.key === key)) key++;
  if (!mustBeStatic) {
    const ipRangeName = freeName(items, pool, '');
    return { key, ipRangeName, startIp: '', endIp: '', type: 'unknown', isFixed: false, isEdited: true };
  }
  return {
    key,
    ipRangeName: freeName(items, pool, I18n.t('IpManager.rangeNameStatic')),
    startIp: freeSpan ? longToIp(freeSpan.first) : '',
    endIp: freeSpan ? longToIp(freeSpan.last) : '',
    type: 'STATIC',
    isFixed: true,
    isEdited: true,
  };
};

/** Returns the range with that type, or why it can't have it. */
export const changeType = (
  item: IpRangeItem,
  type: IpSegment['type'],
  items: IpRangeItem[],
  pool: IpPool,
): IpRangeItem | string => {
  const { startIp, endIp } = pool;
  if (type === 'DHCP') {
    if (!startIp || !endIp) return I18n.t('IpManager.noDhcpIpSeg');
    if (hasDhcpRange(items.filter(({ key }) => key !== item.key))) return I18n.t('IpManager.oneDhcp');
    return { ...item, type, startIp, endIp };
  }
  return item.type === 'DHCP' ? { ...item, type, startIp: '', endIp: '' } : { ...item, type };
};

/** Returns a DHCP range with the addresses that the gateway gives out now, or undefined if it has them. */
export const followPool = (item: IpRangeItem, { startIp, endIp }: IpPool): IpRangeItem | undefined => {
  if (item.type !== 'DHCP' || !startIp || !endIp) return undefined;
  return item.startIp === startIp && item.endIp === endIp ? undefined : { ...item, startIp, endIp, isEdited: true };
};

const faultOfAddress = (ip: string, pool: IpPool): string => {
  const { gwIpAddr, mask } = pool;
  if (!isValidIpAddress(ip)) return I18n.t('IpManager.errorIpTips');
  if (checkIsNetAddress(ip, mask)) return I18n.t('IpManager.isNetIpTips');
  if (checkIsBroadcastAddress(ip, mask)) return I18n.t('IpManager.isBroadcastTips');
  if (ip === gwIpAddr) return I18n.t('IpManager.isGateWayTips');
  const { first, last } = hostsOf(pool);
  const address = ipToLong(ip);
  if (address >= first && address <= last) return '';
  return I18n.t('IpManager.outRangeIp', { startIp: longToIp(first), endIp: longToIp(last) });
};

/** Returns why the range can't stand beside the others. */
const faultOfRange = (item: IpRangeItem, otherRanges: IpRangeItem[], pool: IpPool): string => {
  const span = spanOf({ startIp: item.startIp, endIp: item.endIp || item.startIp });
  if (!span) return '';
  if (item.endIp && span.first === span.last) return I18n.t('IpManager.startEqualEnd');
  if (span.first > span.last) return I18n.t('IpManager.startLargeEnd');
  const otherRange = otherRanges.find((range) => overlap(span, spanOf(range)));
  if (otherRange) return I18n.t('IpManager.repeatAddr', { rangeName: otherRange.ipRangeName });
  const { startIp, endIp } = pool;
  return overlap(span, spanOf(pool)) ? I18n.t('IpManager.repeatAddr1', { startIp, endIp }) : '';
};

/**
 * Returns the errors of a range of IP addresses, by field; none if the user hasn't edited it. A missing type or address
 * is an error only on saving (`isFinal`).
 */
export const rangeFaultsOf = (item: IpRangeItem, items: IpRangeItem[], pool: IpPool, isFinal = false): RangeFaults => {
  if (!item.isEdited) return {};
  const otherRanges = items.filter(({ key }) => key !== item.key);
  const faults: RangeFaults = {};
  const name = item.ipRangeName.trim();
  if (!name || name.length > MAX_NAME_LENGTH) faults.ipRangeName = I18n.t('IpManager.rangeNameErrTips');
  else if (otherRanges.some(({ ipRangeName }) => ipRangeName === name))
    faults.ipRangeName = I18n.t('IpManager.rangeNaneRepeat');

  if (item.type === 'unknown') {
    if (isFinal) faults.type = I18n.t('IpManager.noSelectTypeError', { rangeName: name });
    return faults;
  }
  if (item.type === 'DHCP') return faults;
  if (item.startIp) faults.startIp = faultOfAddress(item.startIp, pool);
  else if (isFinal) faults.startIp = I18n.t('IpManager.startIpTips');
  if (item.endIp) faults.endIp = faultOfAddress(item.endIp, pool);
  else if (isFinal) faults.endIp = I18n.t('IpManager.endIpTips');
  if (!faults.startIp && !faults.endIp) faults.startIp = faultOfRange(item, otherRanges, pool);
  return faults;
};

export const segmentOf = (
  { id, type, startIp, endIp, ipRangeName }: IpRangeItem,
  { vlanId, gwIpAddr, mask }: IpPool,
): IpSegment => ({
  ...(id === undefined ? {} : { id }),
  vlan: vlanId,
  type: type as IpSegment['type'],
  startIp,
  endIp,
  mask,
  netSegment: gwIpAddr,
  remark: ipRangeName.trim(),
});
