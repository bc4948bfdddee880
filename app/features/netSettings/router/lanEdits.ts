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

/** The edits without those that were taken back. */
export const changedLans = ({ lan }: Pick<RouterLines, 'lan'>, edits: LanEdits): LanEdits =>
  Object.fromEntries(
    lan.flatMap(({ lanName, ip, mask }) => {
      const edit = edits[lanName];
      return edit && (edit.ip !== ip || edit.mask !== mask) ? [[lanName, edit]] : [];
    }),
  );

/** Applies what the user has changed to the ports as the router has them now. */
export const editCurrentLans = (current: LanConfig[], opened: LanConfig[], edits: LanEdits): LanEdits =>
  Object.fromEntries(
    Object.entries(edits).map(([port, edit]) => {
      const find = (ports: LanConfig[]) => ports.find(({ lanName }) => lanName === port) ?? edit;
      const [currentPort, before] = [find(current), find(opened)];
      const ip = edit.ip === before.ip ? currentPort.ip : edit.ip;
      const mask = edit.mask === before.mask ? currentPort.mask : edit.mask;
      return [port, { name: currentPort.name, ip, mask }];
    }),
  );

/**
 * Returns why the edits can't be saved, or undefined if they can. No port may take the range of another, even if that one is
 * moved away. `vpn`: the router's address in its VPN, with the mask behind it.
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
  const taken = [
    ...otherLans.map(({ vlanid, ipaddr: ip = '', netmask: mask = '' }) => ({ port: `VLAN ${vlanid}`, ip, mask })),
    { port: 'VPN', ip: vpnIp, mask: vpnMask },
    ...lan.map(({ lanName: port, ip, mask }) => ({ port, ip, mask })),
    ...wan.map(({ name: port, config }) => ({ port, ip: config?.ip ?? '', mask: config?.mask ?? '' })),
  ];
  for (const [port, { ip, mask }] of Object.entries(edits)) {
    const isMoved = lan.find(({ lanName }) => lanName === port)?.ip !== ip;
    const fault = addressFault(ip, mask) ?? (isMoved && !isLanAddress(ip) ? 'createNet.lanNotPrivate' : undefined);
    if (fault) return I18n.t('createNet.lineFault', { wan: port, reason: I18n.t(fault) });
    const other = taken.find((one) => one.port !== port && isRepeatIPAddress(ip, mask, one.ip, one.mask));
    if (other) return I18n.t('createNet.rangeTaken', { port, other: other.port, address: other.ip });
    taken.push({ port, ip, mask });
  }
  return undefined;
};
