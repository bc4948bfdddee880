import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { keyOfDevice } from '#/model/readKeys';
import { askSwitch } from '#/model/switch/askSwitch';
import { portTitle } from '#/model/switch/portPlace';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import { demandList } from '#/services/cloud/cloudCall';
import { getL3InterfaceInfoNimbo, type L3Interface } from '#/services/switch/cloud/layer3';
import { getVlanList } from '#/services/switch/cloud/vlans';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import { getL3InterfaceInfo, getVLanListLocal } from '#/services/switch/webApi/switchReads';

export const layer3Key = keyOfDevice('layer3');

export type SecondaryAddress = NonNullable<L3InterfaceEntry['secondary_ip']>[number];

/** `aggregate`: the group of its port, or "-1". */
export type ShownInterface = L3InterfaceEntry & { l3Name: string; aggregate: string };

export type VlanChoice = { vlanId: number; vlanName: string };

export type Layer3 = { l3ConfigList: ShownInterface[]; vlanList: VlanChoice[]; totalIpNum: number };

export type Layer3Switch = Pick<SwitchTarget, 'network' | 'item' | 'fromNimbo'>;

const asList = <Row>(list: unknown): Row[] => (Array.isArray(list) ? list : []);

/** Returns a list from the switch itself, which writes an empty one as a record. Throws if there is none. */
export const listIn = <Row>({ data }: { data?: { list?: unknown } }): Row[] => {
  if (!data?.list) throw new Error(I18n.t('common.noData'));
  return asList(data.list);
};

/**
 * Turns an interface as the cloud writes it into one as the switch itself does. There `ignore` "0" means that it gives
 * addresses by DHCP. `lpid`: the number of its port or group.
 */
const fromCloud = (row: L3Interface): L3InterfaceEntry => {
  const servesDhcp = `${row.dhcpEnable}` === '1';
  return {
    id: row.id,
    iftype: row.iftype,
    lpid: row.lpid,
    vlanid: row.vlan,
    proto: row.proto,
    ipaddr: row.ipaddr,
    netmask: row.netmask,
    ignore: servesDhcp ? '0' : '1',
    ipstart: row.ipStart,
    ...(servesDhcp &&
      ({ limit: `${row.ipNum ?? ''}`, leasetime: `${row.leaseTime ?? ''}` } satisfies Partial<L3InterfaceEntry>)),
    secondary_ip: (row.secondaryIpList ?? []) as SecondaryAddress[],
  };
};

/**
 * Turns an interface as the switch itself writes it into one for the cloud. `ignore` "0" means that it gives addresses
 * by DHCP. `lpid`: the number of its port or group.
 */
export const toCloud = (entry: L3InterfaceEntry): L3Interface => {
  const servesDhcp = entry.ignore === '0';
  const isVlan = entry.iftype === 'svi';
  return {
    ...(entry.id !== undefined && ({ id: entry.id } satisfies Partial<L3Interface>)),
    iftype: entry.iftype,
    ...(isVlan
      ? ({ vlan: Number(entry.vlanid) } satisfies Partial<L3Interface>)
      : ({ lpid: Number(entry.lpid) } satisfies Partial<L3Interface>)),
    proto: entry.proto,
    ipaddr: entry.ipaddr,
    netmask: entry.netmask,
    dhcpEnable: servesDhcp ? '1' : '0',
    ...(servesDhcp &&
      ({
        ipStart: entry.ipstart,
        ipNum: Number(entry.limit),
        leaseTime: Number(entry.leasetime),
      } satisfies Partial<L3Interface>)),
    secondaryIpList: entry.secondary_ip ?? [],
  };
};

const hasNumber = ({ lpid }: L3InterfaceEntry) => lpid !== undefined && lpid !== null && lpid !== '';

/** Adds the name under which users know the interface: that of its port, group or VLAN. */
const withName = (entry: L3InterfaceEntry, ports: SwitchPort[]): ShownInterface => {
  const isGroup = entry.iftype === 'ap';
  const port = !isGroup && hasNumber(entry) ? ports.find((row) => row.port === Number(entry.lpid)) : undefined;
  const otherName = isGroup ? I18n.t('switch.aggrNumber', { number: entry.lpid }) : `VLAN${entry.vlanid}`;
  const l3Name = port ? portTitle(port) : otherName;
  return { ...entry, l3Name, aggregate: `${port?.aggregate_port || -1}` };
};

/** Returns how many addresses the DHCP server on this interface gives. */
export const poolOf = ({ ignore, limit }: L3InterfaceEntry) =>
  `${ignore}` === '0' ? Number.parseInt(`${limit}`, 10) || 0 : 0;

export const readInterfaces = async (device: Layer3Switch): Promise<L3InterfaceEntry[]> => {
  if (device.fromNimbo) {
    const { data } = await atCloud(device.network, () => getL3InterfaceInfoNimbo(device.item.serialNumber));
    return demandList(data).map(fromCloud);
  }
  const list = listIn<L3InterfaceEntry>(await ensureSuccess(askSwitch(device, getL3InterfaceInfo)));
  return list.map((entry) => ({ ...entry, secondary_ip: asList(entry.secondary_ip) }));
};

const readVlans = async (device: Layer3Switch): Promise<VlanChoice[]> => {
  if (device.fromNimbo) {
    const { data } = await atCloud(device.network, () => getVlanList(device.item.serialNumber));
    return demandList(data).map(({ vlanId }) => ({ vlanId: Number(vlanId), vlanName: `VLAN${vlanId}` }));
  }
  const list = listIn<{ v: number; n?: string }>(await ensureSuccess(askSwitch(device, getVLanListLocal)));
  return list.map(({ v, n }) => ({ vlanId: Number(v), vlanName: n || `VLAN${v}` }));
};

export const readLayer3 = async (device: Layer3Switch, ports: SwitchPort[]): Promise<Layer3> => {
  const l3ConfigList = (await readInterfaces(device)).map((entry) => withName(entry, ports));
  // VLAN 1 carries the switch's own management and gets no interface here.
  const vlanList = (await readVlans(device)).filter(({ vlanId }) => vlanId !== 1);
  return { l3ConfigList, vlanList, totalIpNum: l3ConfigList.reduce((sum, entry) => sum + poolOf(entry), 0) };
};

/** Whether both are the same interface, by type and number. */
export const isSame = (entry: L3InterfaceEntry, otherEntry: L3InterfaceEntry) => {
  if (entry.iftype !== otherEntry.iftype) return false;
  const isOnVlan = entry.iftype === 'svi' || entry.iftype === 'manage';
  return isOnVlan ? Number(entry.vlanid) === Number(otherEntry.vlanid) : Number(entry.lpid) === Number(otherEntry.lpid);
};

/** Returns the interface's own address, and its secondary ones. */
export const addressesOf = ({ ipaddr = '', netmask = '', secondary_ip = [] }: L3InterfaceEntry): SecondaryAddress[] =>
  [{ ipaddr, netmask }, ...secondary_ip].filter((address) => address.ipaddr);

/** Returns the first of these addresses whose subnet overlaps with that of an address. */
export const overlapping = ({ ipaddr, netmask }: SecondaryAddress, otherAddresses: SecondaryAddress[]) =>
  otherAddresses.find((address) => isRepeatIPAddress(ipaddr, netmask, address.ipaddr, address.netmask));
