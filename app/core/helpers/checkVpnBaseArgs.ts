import {
  checkIsBroadcastAddress,
  checkIsNetAddress,
  getGateway,
  ipToLong,
  isRepeatIPAddress,
  isValidIpAddress,
  isValidVpnSecretKey,
} from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';

export type VpnBaseArgs = { startAddr: string; endAddr: string; dns: string; secretKey: string };
export type Interface = { ipAddr?: string; ipMask?: string; name?: string; alias?: string };

const MASK = '255.255.255.0';

const isNoHost = (address: string) =>
  checkIsNetAddress(address, MASK) || checkIsBroadcastAddress(address, MASK) || address === getGateway(address, MASK);

export type VpnBaseFault = { field: keyof VpnBaseArgs; msg: string };

/** Returns the first fault with its field, or undefined. */
export const vpnBaseFault = (args: VpnBaseArgs, interfaces: Interface[] = []): VpnBaseFault | undefined => {
  const { startAddr, endAddr, dns, secretKey } = args;
  const wrong = (field: VpnBaseFault['field'], key: string, params?: object) => ({ field, msg: I18n.t(key, params) });
  const noHost = (title: string) => ({ address: I18n.t(title) });
  const subnet = getGateway(startAddr, MASK);
  if (!isValidIpAddress(startAddr)) return wrong('startAddr', 'vpnConfig.startAddrErr');
  if (!isValidIpAddress(endAddr)) return wrong('endAddr', 'vpnConfig.endAddrErr');
  if (!isValidIpAddress(dns)) return wrong('dns', 'vpnConfig.dnsErr');
  if (!secretKey?.trim() || !isValidVpnSecretKey(secretKey)) return wrong('secretKey', 'vpnConfig.secretKeyErr');
  if (subnet !== getGateway(endAddr, MASK)) return wrong('endAddr', 'vpnConfig.nosameNetErr');
  if (isNoHost(startAddr)) return wrong('startAddr', 'vpnConfig.addressError', noHost('vpnConfig.addressStartTitle'));
  if (isNoHost(endAddr)) return wrong('endAddr', 'vpnConfig.addressError', noHost('vpnConfig.addressEndTitle'));
  if (ipToLong(startAddr) >= ipToLong(endAddr)) return wrong('endAddr', 'vpnConfig.samAddr');
  const same = interfaces.find(({ ipAddr = '', ipMask = '' }) => isRepeatIPAddress(startAddr, MASK, ipAddr, ipMask));
  return same && wrong('startAddr', 'vpnConfig.sameNetErr', { port: same.name || same.alias });
};
