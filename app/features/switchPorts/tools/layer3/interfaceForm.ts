import { addressFault } from '#/components/form/AddressFields';
import {
  checkIsBroadcastAddress,
  checkIsNetAddress,
  getGateway,
  ipToLong,
  isValidIpAddress,
  longToIp,
} from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { portTitle } from '#/model/switch/portPlace';
import { isLinked, isMediumInUse } from '#/model/switch/portState';
import type { RouteAbility } from '#/services/switch/SwitchPort';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import { addressesOf, isSame, overlapping, poolOf, type SecondaryAddress, type ShownInterface } from './interfaces';

export type InterfaceForm = {
  /** "svi": on a VLAN; "route": on a port. */
  iftype: string;
  vlanId?: number;
  /** The routed port's number. */
  port?: number;
  networkType: 'static' | 'dhcp';
  ipAddr: string;
  mask: string;
  enableDhcp: boolean;
  /** The first address that the DHCP server gives, how many it gives, and for how long. */
  startIp: string;
  ipNum: string;
  leasetime: string;
  secondaryIps: SecondaryAddress[];
};

/** Returns the number that a value contains, or undefined if it is anything else. */
const numberIn = (value: unknown) => (/^\d+$/.test(`${value ?? ''}`) ? Number(value) : undefined);

/** Returns the form for an interface, or an empty one. `hasVlans`: the new interface may be on a VLAN. */
export const formOf = (entry?: L3InterfaceEntry, hasVlans = true): InterfaceForm => ({
  iftype: entry?.iftype ?? (hasVlans ? 'svi' : 'route'),
  vlanId: numberIn(entry?.vlanid),
  port: numberIn(entry?.lpid),
  networkType: entry?.proto === 'dhcp' ? 'dhcp' : 'static',
  ipAddr: entry?.ipaddr ?? '',
  mask: entry?.netmask ?? '',
  enableDhcp: `${entry?.ignore}` === '0',
  startIp: entry?.ipstart ?? '',
  ipNum: `${entry?.limit ?? ''}`,
  leasetime: `${entry?.leasetime ?? ''}`,
  secondaryIps: entry?.secondary_ip ?? [],
});

/**
 * Turns the form into an interface for the switch. If the interface exists already (`oldEntry`), it keeps its VLAN or
 * port, and all that isn't in the form. `lpid`: the port's number.
 */
export const entryOf = (form: InterfaceForm, oldEntry?: L3InterfaceEntry): L3InterfaceEntry => {
  const isStatic = form.networkType === 'static';
  const servesDhcp = isStatic && form.enableDhcp;
  return {
    iftype: form.iftype,
    ...(form.iftype === 'svi'
      ? ({ vlanid: form.vlanId } satisfies Partial<L3InterfaceEntry>)
      : ({ lpid: form.port } satisfies Partial<L3InterfaceEntry>)),
    ...oldEntry,
    proto: form.networkType,
    ipaddr: isStatic ? form.ipAddr : '',
    netmask: isStatic ? form.mask : '',
    ignore: servesDhcp ? '0' : '1',
    ipstart: servesDhcp ? form.startIp : '',
    limit: servesDhcp ? form.ipNum : '',
    leasetime: servesDhcp ? form.leasetime : '',
    secondary_ip: isStatic ? form.secondaryIps : [],
  };
};

const isAlike = (value: unknown, otherValue: unknown) => JSON.stringify(value) === JSON.stringify(otherValue);

/**
 * Returns the interface as it is now (`currentForm`), with what the user has changed between `before` and `after`. Of
 * the secondary addresses, those that another user has added stay.
 */
export const mergeForm = (before: InterfaceForm, after: InterfaceForm, currentForm: InterfaceForm): InterfaceForm => {
  const changedFields = Object.entries(after).filter(
    ([name, value]) => !isAlike(before[name as keyof InterfaceForm], value),
  );
  const has = ({ secondaryIps }: InterfaceForm, { ipaddr, netmask }: SecondaryAddress) =>
    secondaryIps.some((address) => address.ipaddr === ipaddr && address.netmask === netmask);
  const keptAddresses = currentForm.secondaryIps.filter((address) => has(after, address) || !has(before, address));
  const isKept = ({ ipaddr }: SecondaryAddress) => keptAddresses.some((address) => address.ipaddr === ipaddr);
  const addedAddresses = after.secondaryIps.filter((address) => !has(before, address) && !isKept(address));
  return {
    ...currentForm,
    ...Object.fromEntries(changedFields),
    secondaryIps: [...keptAddresses, ...addedAddresses],
  };
};

/** Returns whether the switch has exactly this interface already, as after a save whose answer got lost. */
export const isSaved = (form: InterfaceForm, entries: L3InterfaceEntry[]) => {
  const savedEntry = entryOf(form);
  return entries.some((entry) => isSame(entry, savedEntry) && isAlike(entryOf(formOf(entry)), savedEntry));
};

type NamedEntry = L3InterfaceEntry & Pick<ShownInterface, 'l3Name'>;

/** Returns with which of these interfaces an address overlaps, as a sentence, or ''. */
const overlapOf = (address: SecondaryAddress, entries: NamedEntry[]): string => {
  const overlappingEntry = entries.find((entry) => overlapping(address, addressesOf(entry)));
  return overlappingEntry ? I18n.t('switch.l3Overlap', { ip: address.ipaddr, name: overlappingEntry.l3Name }) : '';
};

/**
 * Returns what is wrong with the DHCP server's addresses or their lease time, or ''. All addresses have to lie in the
 * interface's subnet, and none may be its own.
 */
const poolFault = ({ ipAddr, mask, startIp, ipNum, leasetime }: InterfaceForm): string => {
  const t = I18n.t;
  /** Returns whether an address lies in the interface's subnet and can belong to a device. */
  const isHost = (ip: string) =>
    isValidIpAddress(ip) &&
    getGateway(ip, mask) === getGateway(ipAddr, mask) &&
    !checkIsNetAddress(ip, mask) &&
    !checkIsBroadcastAddress(ip, mask);
  const [address, start] = [ipToLong(ipAddr), ipToLong(startIp)];
  const count = numberIn(ipNum);
  const firstHost = getGateway(ipAddr, mask);
  const exampleStart = firstHost === ipAddr ? longToIp(address + 1) : firstHost;
  if (!isHost(startIp)) return t('switch.l3PoolStartTip', { ip: exampleStart });
  if (!count) return t('switch.l3PoolNumberTip');
  if (!isHost(longToIp(start + count - 1)) || count > 2 ** 24) return t('switch.l3PoolTooLong');
  if (start <= address && address < start + count) return t('switch.l3PoolHoldsOwn', { ip: ipAddr });
  return numberIn(leasetime) ? '' : t('switch.l3LeaseTip');
};

/** Returns what is wrong with an address or its mask, or ''. */
const faultOfAddress = ({ ipaddr: ip, netmask: mask }: SecondaryAddress): string => {
  const { name, fault } = addressFault({ ip, mask }) ?? {};
  if (!fault) return '';
  if (name === 'mask') return I18n.t('components.needsMask');
  return I18n.t(fault === 'invalid' ? 'components.needsIp' : 'components.reservedAddress');
};

/**
 * Returns with what an interface's addresses overlap, as a sentence, or '': with another interface, or with each other.
 */
const overlapFault = (
  mainAddress: SecondaryAddress,
  secondaryIps: SecondaryAddress[],
  otherEntries: NamedEntry[],
): string => {
  const overlaps = [mainAddress, ...secondaryIps].map((address) => overlapOf(address, otherEntries));
  const firstOverlap = overlaps.find(Boolean);
  if (firstOverlap) return firstOverlap;
  const secondaryAddress = overlapping(mainAddress, secondaryIps);
  return secondaryAddress ? I18n.t('switch.l3Overlap', { ip: mainAddress.ipaddr, name: secondaryAddress.ipaddr }) : '';
};

/** Returns a text if the DHCP servers of the switch would give more than `total` addresses together, or ''. */
const poolLimitFault = ({ ipNum }: InterfaceForm, otherEntries: ShownInterface[], total: number): string => {
  const freeAddresses = total - otherEntries.reduce((sum, entry) => sum + poolOf(entry), 0);
  if (Number(ipNum) <= freeAddresses) return '';
  return I18n.t('switch.ipNumLimitTips', { total, remian: Math.max(freeAddresses, 0) });
};

/**
 * Returns why the form's interface can't be saved beside the others of the switch, or '' if it can: something is
 * missing or invalid, its subnet overlaps with another, or its DHCP server gives too many addresses. `ability`: what
 * the switch can do at most.
 */
export const interfaceFault = (form: InterfaceForm, otherEntries: ShownInterface[], ability?: RouteAbility): string => {
  const t = I18n.t;
  if (form.iftype === 'svi' && !form.vlanId) return t('switch.selectVlanTips');
  if (form.iftype === 'route' && form.port === undefined) return t('switch.l3SelectPort');
  const sameEntry = otherEntries.find((entry) => isSame(entry, entryOf(form)));
  if (sameEntry) return t('switch.l3PortExistConfig', { portName: sameEntry.l3Name });
  if (form.networkType === 'dhcp') return '';

  const mainAddress = { ipaddr: form.ipAddr, netmask: form.mask };
  const fault = faultOfAddress(mainAddress) || overlapFault(mainAddress, form.secondaryIps, otherEntries);
  if (fault || !form.enableDhcp) return fault;
  const dhcpFault = poolFault(form);
  if (dhcpFault || !ability) return dhcpFault;
  return poolLimitFault(form, otherEntries, ability.staticDhcpNum);
};

/** Returns why an address can't be a secondary one, or ''. `entries`: all interfaces, including its own. */
export const secondaryFault = (address: SecondaryAddress, entries: NamedEntry[]): string =>
  faultOfAddress(address) || overlapOf(address, entries);

/** Returns why a port can't get an interface of its own, or ''. `entries`: the interfaces that the switch has. */
export const routedPortFault = (port: ShownPort, entries: L3InterfaceEntry[]): string => {
  const t = I18n.t;
  if (port.uplink || port.isUplink === 'true') return t('switch.l3UplinkError');
  if (!isMediumInUse(port)) return t('switch.l3MediaTypeError');
  if (Number(port.aggregate_port || -1) !== -1) return t('switch.l3AgError');
  // On a group's interface, `lpid` is the group's number.
  const isOnPort = ({ iftype, lpid }: L3InterfaceEntry) => iftype !== 'ap' && numberIn(lpid) === port.port;
  if (entries.some(isOnPort)) return t('switch.l3PortExistConfig', { portName: portTitle(port) });
  return port.linkDevMacArray?.length ? t('switch.l3PortLinkTlDevice') : '';
};

/**
 * Returns a warning if the port has a link and it isn't known to which devices, else ''. They are still being read, or
 * can't be read at all.
 */
export const routedPortRisk = (port: ShownPort): string =>
  !port.linkDevMacArray && isLinked(port) ? I18n.t('switch.l3PortUnread') : '';

/** Whether the switch is managed at an address of this interface. */
export const isWayIn = (entry: L3InterfaceEntry, ip?: string) =>
  !!ip && addressesOf(entry).some(({ ipaddr }) => ipaddr === ip);
