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
import type { RouteAbility } from '#/services/switch/SwitchPort';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import { addressesOf, isSame, overlapping, poolOf, type SecondaryAddress, type ShownInterface } from './interfaces';

export type InterfaceForm = {
  iftype: string;
  vlanId?: number;
  /** The routed port's number. */
  port?: number;
  networkType: 'static' | 'dhcp';
  ipAddr: string;
  mask: string;
  enableDhcp: boolean;
  startIp: string;
  ipNum: string;
  leasetime: string;
  secondaryIps: SecondaryAddress[];
};

export const isNumber = (text: string) => /^\d+$/.test(text);

const numberIn = (value: unknown) => (isNumber(`${value ?? ''}`) ? Number(value) : undefined);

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

/** Turns the form into an interface for the switch. What the form lacks is taken from `knownLayer3Interface`. */
export const entryOf = (form: InterfaceForm, knownLayer3Interface?: L3InterfaceEntry): L3InterfaceEntry => {
  const isStatic = form.networkType === 'static';
  const serves = isStatic && form.enableDhcp;
  return {
    iftype: form.iftype,
    ...(form.iftype === 'svi' ? { vlanid: form.vlanId } : { lpid: form.port }),
    ...knownLayer3Interface,
    proto: form.networkType,
    ipaddr: isStatic ? form.ipAddr : '',
    netmask: isStatic ? form.mask : '',
    ignore: serves ? '0' : '1',
    ipstart: serves ? form.startIp : '',
    limit: serves ? form.ipNum : '',
    leasetime: serves ? form.leasetime : '',
    secondary_ip: isStatic ? form.secondaryIps : [],
  };
};

const isAlike = (value: unknown, other: unknown) => JSON.stringify(value) === JSON.stringify(other);

/** Applies the user's changes to the present interface. */
export const mergeForm = (before: InterfaceForm, after: InterfaceForm, currentForm: InterfaceForm): InterfaceForm => {
  const changed = Object.entries(after).filter(([name, value]) => !isAlike(before[name as keyof InterfaceForm], value));
  const isIn = (list: SecondaryAddress[]) => (address: SecondaryAddress) =>
    list.some(({ ipaddr, netmask }) => ipaddr === address.ipaddr && netmask === address.netmask);
  const [had, has] = [isIn(before.secondaryIps), isIn(after.secondaryIps)];
  const keptAddresses = currentForm.secondaryIps.filter((address) => has(address) || !had(address));
  const isKept = ({ ipaddr }: SecondaryAddress) => keptAddresses.some((address) => address.ipaddr === ipaddr);
  const added = after.secondaryIps.filter((address) => !had(address) && !isKept(address));
  return { ...currentForm, ...Object.fromEntries(changed), secondaryIps: [...keptAddresses, ...added] };
};

/** Whether the switch has exactly this interface already, as after a save whose answer got lost. */
export const isSaved = (form: InterfaceForm, interfaces: L3InterfaceEntry[]) => {
  const wantedLayer3Interface = entryOf(form);
  return interfaces.some(
    (layer3Interface) =>
      isSame(layer3Interface, wantedLayer3Interface) &&
      isAlike(entryOf(formOf(layer3Interface)), wantedLayer3Interface),
  );
};

type Named = L3InterfaceEntry & Pick<ShownInterface, 'l3Name'>;

/** Returns which of these interfaces an address overlaps with, or ''. */
const overlapWith = (address: SecondaryAddress, interfaces: Named[]): string => {
  const other = interfaces.find((one) => overlapping(address, addressesOf(one)));
  return other ? I18n.t('switch.l3Overlap', { ip: address.ipaddr, name: other.l3Name }) : '';
};

/** The whole pool has to lie in the interface's subnet, and can't contain the interface's own address. */
const poolFault = ({ ipAddr, mask, startIp, ipNum, leasetime }: InterfaceForm): string => {
  const t = I18n.t;
  const isHost = (ip: string) =>
    isValidIpAddress(ip) &&
    getGateway(ip, mask) === getGateway(ipAddr, mask) &&
    !checkIsNetAddress(ip, mask) &&
    !checkIsBroadcastAddress(ip, mask);
  const [address, start, count] = [ipToLong(ipAddr), ipToLong(startIp), Number(isNumber(ipNum) && ipNum)];
  const lowest = getGateway(ipAddr, mask);
  if (!isHost(startIp)) return t('switch.l3PoolStartTip', { ip: lowest === ipAddr ? longToIp(address + 1) : lowest });
  if (!count) return t('switch.l3PoolNumberTip');
  if (!isHost(longToIp(start + count - 1)) || count > 2 ** 24) return t('switch.l3PoolTooLong');
  if (start <= address && address < start + count) return t('switch.l3PoolHoldsOwn', { ip: ipAddr });
  return Number(isNumber(leasetime) && leasetime) ? '' : t('switch.l3LeaseTip');
};

/** Returns what is wrong with an address or its mask, or ''. */
const faultOfAddress = ({ ipaddr: ip, netmask: mask }: SecondaryAddress): string => {
  const { name, fault } = addressFault({ ip, mask }) ?? {};
  if (!fault) return '';
  if (name === 'mask') return I18n.t('components.needsMask');
  return I18n.t(fault === 'invalid' ? 'components.needsIp' : 'components.reservedAddress');
};

/** Returns why the interface can't be saved beside the switch's others, or ''. */
export const interfaceFault = (
  form: InterfaceForm,
  otherLayer3Interfaces: ShownInterface[],
  ability?: RouteAbility,
): string => {
  const t = I18n.t;
  if (form.iftype === 'svi' && !form.vlanId) return t('switch.selectVlanTips');
  if (form.iftype === 'route' && form.port === undefined) return t('switch.l3SelectPort');
  const knownLayer3Interface = otherLayer3Interfaces.find((layer3Interface) => isSame(layer3Interface, entryOf(form)));
  if (knownLayer3Interface) return t('switch.l3PortExistConfig', { portName: knownLayer3Interface.l3Name });
  if (form.networkType === 'dhcp') return '';

  const mainAddress = { ipaddr: form.ipAddr, netmask: form.mask };
  const fault = faultOfAddress(mainAddress);
  if (fault) return fault;
  const overlap = [mainAddress, ...form.secondaryIps]
    .map((address) => overlapWith(address, otherLayer3Interfaces))
    .find(Boolean);
  if (overlap) return overlap;
  const inner = overlapping(mainAddress, form.secondaryIps);
  if (inner) return t('switch.l3Overlap', { ip: mainAddress.ipaddr, name: inner.ipaddr });
  if (!form.enableDhcp) return '';

  const wrongPool = poolFault(form);
  if (wrongPool || !ability) return wrongPool;
  const remian =
    ability.staticDhcpNum - otherLayer3Interfaces.reduce((sum, layer3Interface) => sum + poolOf(layer3Interface), 0);
  return Number(form.ipNum) > remian
    ? t('switch.ipNumLimitTips', { total: ability.staticDhcpNum, remian: Math.max(remian, 0) })
    : '';
};

/** Returns why an address can't be a secondary one, or ''. `interfaces`: all, including its own. */
export const secondaryFault = (address: SecondaryAddress, interfaces: Named[]): string =>
  faultOfAddress(address) || overlapWith(address, interfaces);

/** Returns why a port can't become a routed one, or ''. */
export const routedPortFault = (port: ShownPort, interfaces: L3InterfaceEntry[]): string => {
  const t = I18n.t;
  if (port.uplink || port.isUplink === 'true') return t('switch.l3UplinkError');
  if (port.media_flag === 1 && port.media_type_real !== port.media_type) return t('switch.l3MediaTypeError');
  if (Number(port.aggregate_port || -1) !== -1) return t('switch.l3AgError');
  // On a group's interface, `lpid` is the group's number.
  const isTaken = ({ iftype, lpid }: L3InterfaceEntry) => iftype !== 'ap' && numberIn(lpid) === port.port;
  if (interfaces.some(isTaken)) return t('switch.l3PortExistConfig', { portName: port.portName });
  return port.linkDevMacArray?.length ? t('switch.l3PortLinkTlDevice') : '';
};

/** Whether the switch is managed at an address of this interface. */
export const isWayIn = (entry: L3InterfaceEntry, ip?: string) =>
  !!ip && addressesOf(entry).some(({ ipaddr }) => ipaddr === ip);
