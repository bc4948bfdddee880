import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { parseData } from '#/services/device/parseData';
import {
  type AggregateGroup,
  failureOf,
  type ServiceResult,
  switchCodes,
  type VlanEntry,
} from '#/services/switch/SwitchPort';
import { numExTora } from '#/services/switch/vlanText';
import {
  kestroGetPortCommon,
  kestroUpdatePortCommonList,
  type L3InterfaceEntry,
  type SwitchRoute,
} from './switchCommand';

const upperFirst = (text = '') => text.charAt(0).toUpperCase() + text.slice(1);

/** `i` is the interface; `port` its number in words, "Port 5"; `l` the switch's own number. */
export type FepMac = { mac: string; i: string; port: string; l?: number };

type MacPage = { total?: number; list?: string | { m: string; i: string; l?: number }[] };

/**
 * Reads on site one page of the devices that a managed switch has seen, with the port of each. Pages are counted from
 * 1. `macaddr`: reads only the device with this MAC. If there are none, `success` is false.
 */
export const getMacListFep = async (
  host: string,
  sid: string,
  page: { index: number; size: number; macaddr?: string },
): Promise<{ code: number; success: boolean; data?: FepMac[]; total?: number }> => {
  const { code, data } = await kestroGetPortCommon<MacPage>(host, sid, 'devSta.get', 'show_mac', page, true);
  if (code !== 0 || !data) return { code: code || switchCodes.unreachable, success: false };
  if (!(Number(data.total) > 0)) return { code: -1, success: false };
  const list = parseData(data.list);
  const rows = (Array.isArray(list) ? list : []).map(({ m: mac, i: interfaceName, ...entry }) => {
    const name = upperFirst(interfaceName);
    const number = /(?:Gi|Fa|Te|MT|Tw)(\d+)[A-Z]?/.exec(name)?.[1];
    return { ...entry, mac, i: name, port: number ? `Port ${number}` : name };
  });
  return { code: 0, success: true, data: rows, total: Number(data.total) };
};

/** What a port has sent and received so far, and the rates now. */
export type Counters = {
  lpid: number;
  output_rate: number;
  input_rate: number;
  output: number;
  input: number;
  output_packet: number;
  input_packet: number;
};

export const toTraffic = (counters: Counters) => ({
  port: counters.lpid,
  txSpeed: counters.output_rate,
  rxSpeed: counters.input_rate,
  txBytes: counters.output,
  rxBytes: counters.input,
  txGood: counters.output_packet,
  rxGood: counters.input_packet,
});

/** What each port sends and receives. `port` is the switch's own number, from 0. */
export const loqGetPortListStatFep = async (host: string, sid: string) => {
  const { code, data } = await kestroGetPortCommon(host, sid, 'devSta.get', 'flow_status', {}, true);
  const rows = parseData(data?.data) as Counters[] | undefined;
  if (code === 0 && Array.isArray(rows)) return { code, success: true, msg: '', data: rows.map(toTraffic) };
  const msg = code === 0 && data ? tryLater() : I18n.t('common.nothingForNow');
  return { code: -1, success: false, msg };
};

type GroupPort = { aggregate_port: number; port: number };

/** Returns "Port 1,Port 2,Port 3,Port 6,Ag1" for "0-2,5,30", if 30 is the port of group 1. */
const memberNames = (text: string, groups: GroupPort[]): string => {
  const names: string[] = [];
  for (const part of text.split(',').filter(Boolean)) {
    const [first = 0, last = first] = part.split('-').map(Number);
    for (let lpid = first; lpid <= last; lpid++) {
      const group = groups.find(({ port }) => Number(port) === lpid);
      names.push(group ? `Ag${group.aggregate_port}` : `Port ${lpid + 1}`);
    }
  }
  return names.join(',');
};

type VlanPage = { total: number; list: { v: number; l: string; f: unknown }[] };

type FepVlan = VlanEntry & { vlanId: number; forbid: boolean };

/** Reads on site the VLANs of a managed switch, with the ports and groups of joined ports that carry them. */
export const fepGetVlanList = async (host: string, sid: string): Promise<ServiceResult<FepVlan[]>> => {
  const failed = () => ({ code: -1, msg: tryLater(), success: false });
  const entries: VlanPage['list'] = [];
  for (let index = 1; ; index++) {
    const page = await kestroGetPortCommon<VlanPage>(host, sid, 'devSta.get', 'vlan_port', { index, size: 10 }, true);
    if (page.code !== 0) return { ...failureOf(page), success: false };
    const total = Number(page.data?.total) || 0;
    const list = page.data?.list ?? [];
    entries.push(...list);
    if (entries.length >= total) break;
    // An incomplete list would be taken for all VLANs.
    if (!list.length) return failed();
  }
  if (!entries.length) return failed();
  const groups = store.getState().switch.aggregatePortData as GroupPort[];
  const data = entries.map(({ v, l, f }) => ({
    vlanId: Number(v),
    ports: memberNames(l ?? '', groups ?? []),
    forbid: !!f,
  }));
  return { code: 0, msg: '', success: true, data };
};

/** Sets the native VLAN of ports and the VLANs that they let through. `ports`: the switch's own numbers. */
export const loqAddPortsToVlanFep = (
  host: string,
  sid: string,
  { vlanId, vlanIdList = [] }: { vlanId: number | string; vlanIdList?: (number | string)[] },
  ports: (number | string)[],
  type: 'Access' | 'Trunk',
) => {
  const permitvlan = vlanIdList.length ? numExTora(vlanIdList) : '1';
  const rows = ports.map((lpid) => ({ lpid, mode: type.toLowerCase(), pvid: vlanId, permitvlan }));
  return kestroUpdatePortCommonList(host, sid, 'devConfig.update', 'port_vlan', rows);
};

type Switch = { ip?: string; kestroUserToken?: string };

/** The groups of joined ports that a switch can have, including groups without members. */
export const _getAggregationPort = async (
  { item }: { item?: Switch },
  device: Switch | undefined = item,
): Promise<ServiceResult<AggregateGroup[]>> => {
  const { ip = '', kestroUserToken = '' } = device ?? {};
  const { data, ...reply } = await kestroGetPortCommon(ip, kestroUserToken, 'devConfig.get', 'aggregate_port');
  return { ...reply, data: data?.data ?? [] };
};

export const updateL3Interface = (host: string, sid: string, entry: L3InterfaceEntry) =>
  kestroGetPortCommon(host, sid, 'devConfig.update', 'l3_interface', { list: [entry] });

export const updateL3StaticRoute = (
  host: string,
  sid: string,
  new_route: SwitchRoute,
  old_route: SwitchRoute | Record<string, never>,
) => kestroGetPortCommon(host, sid, 'devConfig.update', 'static_route', { old_route, new_route }, true);

export const getL3InterfaceInfo = (host: string, sid: string) =>
  kestroGetPortCommon(host, sid, 'devConfig.get', 'l3_interface');

export const deleteL3Interface = (host: string, sid: string, entry: L3InterfaceEntry) =>
  kestroGetPortCommon(host, sid, 'devConfig.del', 'l3_interface', { list: [entry] });

export const getL3StaticRouteInfo = (host: string, sid: string) =>
  kestroGetPortCommon(host, sid, 'devConfig.get', 'static_route');

export const deleteL3StaticRoute = (host: string, sid: string, routes: { list: SwitchRoute[] }) =>
  kestroGetPortCommon(host, sid, 'devConfig.del', 'static_route', routes);

/** `n` is a VLAN's name. */
export const getVLanListLocal = (host: string, sid: string) =>
  kestroGetPortCommon<{ list: { v: number; n?: string }[] }>(host, sid, 'devConfig.get', 'vlan');
