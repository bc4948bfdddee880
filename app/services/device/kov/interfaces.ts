import { getGateway, ipToLong, longToIp } from '#/core/helpers/ipv4';
import { tryLater } from '#/core/text/tryLater';
import { type KovReply, kovConfigCall, kovShow, kovStatusCall, NOTHING_FOUND, parseOutput } from './kovCall';

export type WanInterface = {
  /** A PPPoE line has an interface of its own, "Di1", which runs over a port. */
  name: string;
  type: 'dhcp' | 'static' | 'pppoe' | 'none';
  ip: string;
  mask: string;
  nexthop: string;
  /** The port under a PPPoE line. */
  relate?: string;
  username?: string;
  password?: string;
};
export type LanInterface = { name: string; ip: string; mask: string; lineStatus?: boolean };
type Interfaces = { wan?: WanInterface[]; lan?: LanInterface[] };

export const kovGetInterfaceInfo = (address: string, auth: string, slow = false) =>
  kovStatusCall<Interfaces>(address, 'getInterface', { auth }, slow ? 30000 : 8000);

/** `des`: the port's label, "WAN0" or "LAN3"; "LAN3/WAN1" for a port that can be either. */
export type PortLabel = { name: string; des: string };

export const kovGetInterfaceMap = async (
  address: string,
  auth: string,
  slow = false,
): Promise<{ code: number; msg?: string; listUp?: PortLabel[] }> => {
  const { code, msg, lines } = await kovShow(address, auth, ['show eth-info json'], slow ? 30000 : 8000);
  if (!lines) return { code, msg };
  const listUp = parseOutput(lines[0]?.rsp)?.data?.listUp;
  return listUp ? { code: 0, msg: '', listUp } : { code: NOTHING_FOUND, msg: tryLater() };
};

/** A WAN line as the user sets it. */
export type KovWan = {
  intfName?: string;
  proto: WanInterface['type'];
  ipaddr?: string;
  netmask?: string;
  gateway?: string;
  dns?: string;
  username?: string;
  password?: string;
};

/** A WAN line as the router takes it. */
type WanItem = {
  type: 'wan';
  name: string;
  proto: WanInterface['type'];
  /** Removes its settings. */
  isClear: boolean;
  old_name?: string;
  old_proto?: string;
  ip?: string;
  mask?: string;
  gateway?: string;
  dns?: string;
  account?: string;
  password?: string;
  entry?: boolean;
  /** The port that a line with a PPPoE account uses. */
  relate?: string;
};

const DIALER = 'Di';
const numberOf = ({ name }: WanInterface) => Number(/\d+/.exec(name)?.[0] ?? 0);

/**
 * Returns the user's settings for an Internet line in the form that a command-line router takes. `dialerFor` returns
 * the name of the router's interface for a line with a PPPoE account over this port.
 */
const wanItemFor = (currentLine: WanInterface, wantedLine: KovWan, dialerFor: (port: string) => string): WanItem => {
  const { name, type, relate } = currentLine;
  const { proto, ipaddr: ip, netmask: mask, gateway, dns, username: account, password } = wantedLine;
  const port = relate || name;
  const item: WanItem = {
    type: 'wan',
    name,
    proto,
    isClear: proto === 'none',
    old_name: name || undefined,
    old_proto: type || undefined,
  };
  if (proto === 'static') return { ...item, ip, mask, gateway, dns: dns || undefined };
  if (proto === 'pppoe') return { ...item, name: dialerFor(port), account, password, entry: false, relate: port };
  return proto === 'none' && relate ? { ...item, relate } : item;
};

/**
 * Changes Internet lines of a router that is configured by command lines. `lines`: the settings by the name of the
 * line; names that the router does not have are left out.
 */
export const kovSetWanInfo = async (
  address: string,
  auth: string,
  lines: Record<string, KovWan>,
): Promise<KovReply> => {
  const { code, msg, data } = await kovGetInterfaceInfo(address, auth);
  if (code !== 0) return { code, msg };
  const wan = data?.wan;
  if (!wan) return { code: -1, msg: tryLater() };

  const dialers = wan.filter(({ name }) => name.includes(DIALER));
  let lastNumber = Math.max(0, ...dialers.map(numberOf));
  const dialerFor = (port: string) => dialers.find(({ relate }) => relate === port)?.name ?? `${DIALER}${++lastNumber}`;
  const intfArr = Object.entries(lines).flatMap(([name, wantedLine]) => {
    const currentLine = wan.find((line) => line.name === name);
    return currentLine ? [wanItemFor(currentLine, wantedLine, dialerFor)] : [];
  });
  return kovConfigCall(address, 'setInterface', { auth, intfArr });
};

/** `delay`: how long the router waits before it changes its own address. */
export const kovSetLanInfo = async (
  address: string,
  auth: string,
  lines: Record<string, Pick<LanInterface, 'name' | 'ip' | 'mask'>>,
  delay = 0,
): Promise<KovReply> => {
  const { code, msg, data } = await kovGetInterfaceInfo(address, auth);
  if (code !== 0) return { code, msg };
  if (!data?.lan) return { code: -1, msg: tryLater() };
  const intfArr = Object.values(lines).map(({ ip, mask, name }) => ({ ip, mask, name, type: 'lan' }));
  return kovConfigCall(address, 'setInterface', { auth, intfArr, ...(delay ? { delay } : {}) });
};

/** The DNS server of the router's WAN lines; empty when there is none. */
export const kovGetDns = async (address: string, auth: string): Promise<string> => {
  const { lines } = await kovShow(address, auth, ['show hosts | include static']);
  const rows = (lines?.[0]?.rsp ?? '').split('\n').reverse();
  for (const row of rows) {
    const [server = '', ...otherWords] = row.split(' ');
    if (otherWords.length && server.trim()) return server.trim();
  }
  return '';
};

const shortNames = [
  ['FortyGigabitEthernet', 'Fo'],
  ['TenGigabitEthernet', 'Te'],
  ['dialer', 'di'],
  ['GigabitEthernet', 'Gi'],
  ['AggregatePort', 'Ag'],
  ['FastEthernet', 'Fa'],
] as const;

/** "Gi0/1" for "GigabitEthernet 0/1". */
export const kovShortIntfName = (name: string): string =>
  shortNames.reduce((text, [long, short]) => text.replaceAll(`${long} `, short).replaceAll(long, short), name);

/** A WAN line was given an address in the range of another interface, which could move to `newIp`. */
export type IntfConflict = { wanIntf: string; conflictIntf: string; ip: string; mask: string; newIp: string };

/** The first address of the next range of the same size. */
const nextGateway = (ip: string, mask: string) => {
  const bits = ipToLong(mask);
  const size = (bits & -bits) >>> 0;
  const start = (ipToLong(getGateway(ip, mask)) & bits) >>> 0;
  return getGateway(longToIp(start + size), mask);
};

const CONFLICT = 2;

/**
 * Finds the Internet lines of a command-line router whose provider gave them an address in the range of another
 * interface, and proposes another range for that interface (`newIp`). `checkDhcp`, `checkPppoe`: whether there are
 * lines with DHCP or PPPoE. Routers report conflicts only of those with DHCP.
 */
export const kovCheckIntfConflict = async (
  address: string,
  auth: string,
  checkDhcp: boolean,
  checkPppoe: boolean,
): Promise<{ code: number; conflict: boolean; conflictList: IntfConflict[] }> => {
  if (!checkDhcp && !checkPppoe) return { code: 0, conflict: false, conflictList: [] };
  const { code, lines } = await kovShow(address, auth, checkDhcp ? ['show dhcp client interface-status'] : []);
  const status = lines?.find(({ cmd }) => cmd.includes('interface-status'));
  const rows = parseOutput(status?.rsp)?.data?.list;
  /**
   * The conflicts by the interface that has to move, because each moves only once. If two Internet lines are in
   * conflict, each reports the other: then only one of them moves.
   */
  const conflicts = new Map<string, IntfConflict>();
  for (const row of Array.isArray(rows) ? rows : []) {
    const { 'intf-name': wanIntf, 'conflict-interface': otherInterface, address: ip, mask } = row;
    if (row['handle-result'] !== CONFLICT || conflicts.has(wanIntf)) continue;
    const conflictIntf = kovShortIntfName(`${otherInterface}`);
    conflicts.set(otherInterface, { wanIntf, conflictIntf, ip, mask, newIp: nextGateway(ip, mask) });
  }
  // If the router prints nothing, there is no conflict.
  return {
    code: code === NOTHING_FOUND ? 0 : code,
    conflict: conflicts.size > 0,
    conflictList: [...conflicts.values()],
  };
};
