import {
  getGateway,
  getMaxIpAddress,
  ipToLong,
  isInvalidNetMask,
  isRepeatIPAddress,
  isValidIpAddress,
  longToIp,
} from '#/core/helpers/ipv4';
import { isLanAddress } from '#/core/privateAddress';
import { I18n } from '#/core/text/I18n';
import type { LanEntry, WanLanConfig, WanLine } from '#/services/device/wanLan';
import { lineName } from './lines';

/** Texts as the user types them. */
export type LanForm = {
  ip: string;
  mask: string;
  /** The gateway gives out addresses. */
  hasDhcp: boolean;
  start: string;
  addressCount: string;
  lease: string;
  /** The user has chosen the first address. */
  isStartChosen?: boolean;
};

export const lanFormOf = ({ ipaddr, netmask, ignore, ipstart, limit, leasetime }: LanEntry = {}): LanForm => ({
  ip: ipaddr ?? '',
  mask: netmask ?? '',
  hasDhcp: ignore === '0',
  start: ipstart ?? '',
  addressCount: `${limit ?? ''}`,
  lease: `${leasetime ?? ''}`,
});

const fields = {
  ip: 'ipaddr',
  mask: 'netmask',
  start: 'ipstart',
  addressCount: 'limit',
  lease: 'leasetime',
} as const;

/** The VLAN that devices assume for a range without one. */
const DEFAULT_VLAN = '233';

/** Changes the first range as the user did. */
export const withLan = ({ lan }: WanLanConfig, form: LanForm, before: LanForm): void => {
  const [firstLan] = lan ?? [];
  if (!firstLan) throw new Error(I18n.t('createNet.checknetOk'));
  firstLan.vlanid ??= DEFAULT_VLAN;
  for (const name of Object.keys(fields) as (keyof typeof fields)[]) {
    if (form[name] !== before[name]) firstLan[fields[name]] = form[name];
  }
  if (form.hasDhcp !== before.hasDhcp) firstLan.ignore = form.hasDhcp ? '0' : '1';
};

/** Returns how many addresses fit from the first one on, or 0 if that isn't valid. */
export const largestPool = ({ start, mask }: LanForm): number => {
  const lastAddress = getMaxIpAddress(start, mask);
  return lastAddress ? Math.max(0, ipToLong(lastAddress) - ipToLong(start) + 1) : 0;
};

/** Sets the first address, and the number of addresses to as many as fit. */
export const withStart = (form: LanForm, start: string): LanForm => {
  const nextForm = { ...form, start, isStartChosen: true };
  const most = largestPool(nextForm);
  return most > 1 ? { ...nextForm, addressCount: `${most - 1}` } : nextForm;
};

export const isSameLan = (a: LanForm, b: LanForm) =>
  (['ip', 'mask', 'hasDhcp', 'start', 'addressCount', 'lease'] as const).every((name) => a[name] === b[name]);

export const isInside = (ip: string, { ip: lan, mask }: Pick<LanForm, 'ip' | 'mask'>) =>
  !!getGateway(ip, mask) && getGateway(ip, mask) === getGateway(lan, mask);

/** Moves the first address along with the gateway, as long as the user has not chosen it himself. */
export const withMovedStart = (form: LanForm, before: LanForm): LanForm => {
  const oldGateway = ipToLong(getGateway(before.ip, before.mask));
  const newGateway = ipToLong(getGateway(form.ip, form.mask));
  if (form.isStartChosen || !oldGateway || !newGateway || !isInside(before.start, before)) return form;
  const start = longToIp(newGateway + ipToLong(before.start) - oldGateway);
  return isInside(start, form) ? { ...form, start } : form;
};

const isCount = (text: string) => /^[1-9]\d*$/.test(text);

/** Whether the address names its network as a whole, or is the one for broadcasts. */
const isReserved = (ip: string, mask: string) => {
  const address = ipToLong(ip);
  return address < ipToLong(getGateway(ip, mask)) || address > ipToLong(getMaxIpAddress(ip, mask));
};

type Faults = { [Name in keyof LanForm]?: string };

/**
 * Returns the first error in the addresses that the gateway gives out, under the name of its field. Empty if there is
 * none.
 */
const poolFaults = (form: LanForm, before: LanForm): Faults => {
  const { ip, mask, start, addressCount, lease } = form;
  const t = I18n.t;
  if (!isValidIpAddress(start)) return { start: t('createNet.inputBeginIpTip') };
  if (isReserved(start, mask)) return { start: t('createNet.beginIpError') };
  const ipNumber = largestPool(form);
  if (!isCount(addressCount)) return { addressCount: t('createNet.inputAnInteger') };
  if (Number(addressCount) > ipNumber) return { addressCount: t('createNet.ipNumberErr', { ipNumber }) };
  if (!isCount(lease)) return { lease: t('createNet.inputAnInteger') };

  const addressesBeforeGateway = ipToLong(ip) - ipToLong(start);
  const holdsGateway = addressesBeforeGateway >= 0 && addressesBeforeGateway < Number(addressCount);
  const isSame = (['ip', 'start', 'addressCount', 'hasDhcp'] as const).every((name) => form[name] === before[name]);
  // Gateways may come with such a range, and then don't give out their own address.
  if (isSame || !holdsGateway) return {};
  const most = addressesBeforeGateway;
  const first = longToIp(ipToLong(ip) + 1);
  if (isReserved(first, mask)) {
    // The gateway has the last address of its range, so only those before it are left.
    return most ? { addressCount: t('createNet.poolBefore', { ip, most }) } : { start: t('createNet.beginIpError') };
  }
  return { start: t(most ? 'createNet.poolAround' : 'createNet.poolAfter', { ip, first, most }) };
};

/**
 * Returns why the gateway can't have the address in `form`: its range overlaps that of an Internet line (`wan`), of
 * another port or of a VLAN. Undefined if it can.
 */
const overlapFaultOf = (
  { ip, mask }: LanForm,
  wan: WanLine[],
  [mainLan, ...otherLans]: LanEntry[],
  vlans: LanEntry[],
): string | undefined => {
  const overlaps = ({ ipaddr = '', netmask = '' }: { ipaddr?: string; netmask?: string }) =>
    isRepeatIPAddress(ip, mask, ipaddr, netmask);
  const lineIndex = wan.findIndex((line) => line.proto === 'static' && overlaps(line));
  if (lineIndex >= 0) {
    return I18n.t('createNet.lanMeetsLine', { wan: lineName(lineIndex), address: wan[lineIndex]?.ipaddr });
  }
  const overlappingLan = [...otherLans, ...vlans].find((lan) => lan.vlanid !== mainLan?.vlanid && overlaps(lan));
  if (!overlappingLan) return undefined;
  const { vlanid, ipaddr } = overlappingLan;
  return I18n.t('createNet.lanMeetsVlan', { vlan: vlanid, address: ipaddr });
};

/**
 * Returns the first error in the gateway's address or the addresses that it gives out, under the name of its field.
 * Empty if there is none. `vlans`: address ranges that the gateway itself doesn't know.
 */
export const lanFaults = (
  form: LanForm,
  before: LanForm,
  { lan = [], wan = [] }: WanLanConfig,
  vlans: LanEntry[] = [],
): Faults => {
  const { ip, mask } = form;
  const t = I18n.t;
  if (!isValidIpAddress(ip)) return { ip: t('createNet.inputIpError') };
  if (ip !== before.ip && !isLanAddress(ip)) return { ip: t('createNet.lanNotPrivate') };
  if (isInvalidNetMask(mask)) return { mask: t('createNet.needCorrectSubnetMask') };
  if (isReserved(ip, mask)) return { ip: t('createNet.IPCannotBeNetAddr') };

  const isMoved = ip !== before.ip || mask !== before.mask;
  const overlapFault = isMoved ? overlapFaultOf(form, wan, lan, vlans) : undefined;
  if (overlapFault) return { ip: overlapFault };
  return form.hasDhcp ? poolFaults(form, before) : {};
};

/**
 * Returns the warnings to show before saving. `isBoundOnly`: only clients with a bound address may use the Internet.
 */
export const warningsOf = (form: LanForm, before: LanForm, isBoundOnly = false): string[] => {
  const t = I18n.t;
  const warnings: string[] = [];
  if (form.ip !== before.ip || form.mask !== before.mask)
    warnings.push(t('createNet.moveLanTip', { address: form.ip }));
  if (isBoundOnly && !isInside(before.ip, form)) warnings.push(t('createNet.moveLanBound'));
  if (before.hasDhcp && !form.hasDhcp) warnings.push(t('createNet.dhcpOffTip'));
  if (form.hasDhcp && !isInside(form.start, form)) {
    warnings.push(t('createNet.poolOutside', { start: form.start, first: getGateway(form.ip, form.mask) }));
  }
  return warnings;
};
