import {
  checkIsBroadcastAddress,
  checkIsNetAddress,
  isInvalidNetMask,
  isRepeatIPAddress,
  isValidIpAddress,
} from '#/core/helpers/ipv4';
import { isLanAddress } from '#/core/privateAddress';
import { I18n } from '#/core/text/I18n';
import type { LanConfig } from '#/model/wan/WanConfig';
import type { LanEntry } from '#/services/device/wanLan';
import type { RouterLines } from './routerLines';

/** By the ports' names on the panel. */
export type LanEdits = Record<string, Pick<LanConfig, 'name' | 'ip' | 'mask'>>;

const addressFault = (ip: string, mask: string): string | undefined => {
  if (!isValidIpAddress(ip)) return 'createNet.inputIpError';
  if (isInvalidNetMask(mask)) return 'createNet.needCorrectSubnetMask';
  return checkIsNetAddress(ip, mask) || checkIsBroadcastAddress(ip, mask) ? 'createNet.IPCannotBeNetAddr' : undefined;
};

/** Returns the edits without those that were taken back. */
export const changedLans = ({ lan }: Pick<RouterLines, 'lan'>, edits: LanEdits): LanEdits => {
  const changes: LanEdits = {};
  for (const { lanName, ip, mask } of lan) {
    const edit = edits[lanName];
    if (edit && (edit.ip !== ip || edit.mask !== mask)) changes[lanName] = edit;
  }
  return changes;
};

/**
 * Returns the edits without what the user has left as it was: there, the ports keep the values that the router has now.
 * `seenPorts`: as the user saw them.
 */
export const editCurrentLans = (currentPorts: LanConfig[], seenPorts: LanConfig[], edits: LanEdits): LanEdits => {
  const newEdits: LanEdits = {};
  for (const [portName, edit] of Object.entries(edits)) {
    const before = seenPorts.find(({ lanName }) => lanName === portName) ?? edit;
    const current = currentPorts.find(({ lanName }) => lanName === portName) ?? edit;
    newEdits[portName] = {
      name: current.name,
      ip: edit.ip === before.ip ? current.ip : edit.ip,
      mask: edit.mask === before.mask ? current.mask : edit.mask,
    };
  }
  return newEdits;
};

/**
 * Returns why the new addresses of a router's ports can't be saved, or undefined if they can. No port may take the
 * range of another, even if that one is moved away. `vpn`: the router's address in its VPN, a space, and the mask.
 */
export const lanEditFault = (
  { lan, wan }: RouterLines,
  edits: LanEdits,
  vpn = '',
  vlans: LanEntry[] = [],
): string | undefined => {
  const [vpnIp = '', vpnMask = ''] = vpn.split(' ');
  // A VLAN with a port's own address is that port's.
  const otherLans = vlans.filter(({ ipaddr }) => !lan.some(({ ip }) => ip === ipaddr));
  const takenRanges = [
    ...otherLans.map(({ vlanid, ipaddr: ip = '', netmask: mask = '' }) => ({ port: `VLAN ${vlanid}`, ip, mask })),
    { port: 'VPN', ip: vpnIp, mask: vpnMask },
    ...lan.map(({ lanName: port, ip, mask }) => ({ port, ip, mask })),
    ...wan.map(({ name: port, config }) => ({ port, ip: config?.ip ?? '', mask: config?.mask ?? '' })),
  ];
  for (const [port, { ip, mask }] of Object.entries(edits)) {
    const isMoved = lan.find(({ lanName }) => lanName === port)?.ip !== ip;
    const fault = addressFault(ip, mask) ?? (isMoved && !isLanAddress(ip) ? 'createNet.lanNotPrivate' : undefined);
    if (fault) return I18n.t('createNet.lineFault', { wan: port, reason: I18n.t(fault) });
    const overlappingRange = takenRanges.find(
      (range) => range.port !== port && isRepeatIPAddress(ip, mask, range.ip, range.mask),
    );
    if (overlappingRange) {
      return I18n.t('createNet.rangeTaken', { port, other: overlappingRange.port, address: overlappingRange.ip });
    }
    takenRanges.push({ port, ip, mask });
  }
  return undefined;
};
