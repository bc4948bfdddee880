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

const isReserved = (address: string) =>
  checkIsNetAddress(address, MASK) || checkIsBroadcastAddress(address, MASK) || address === getGateway(address, MASK);

export type VpnBaseFault = { field: keyof VpnBaseArgs; msg: string };

/**
 * Checks the address range, the name server and the secret that the user has entered for a VPN. Returns the first fault
 * with its field, or undefined. `interfaces`: those of the router, whose addresses the VPN may not have.
 */
export const vpnBaseFault = (args: VpnBaseArgs, interfaces: Interface[] = []): VpnBaseFault | undefined => {
  const { startAddr, endAddr, dns, secretKey } = args;
  const faultAt = (field: VpnBaseFault['field'], key: string, params?: object) => ({ field, msg: I18n.t(key, params) });
  const subnet = getGateway(startAddr, MASK);
  if (!isValidIpAddress(startAddr)) return faultAt('startAddr', 'vpnConfig.startAddrErr');
  if (!isValidIpAddress(endAddr)) return faultAt('endAddr', 'vpnConfig.endAddrErr');
  if (!isValidIpAddress(dns)) return faultAt('dns', 'vpnConfig.dnsErr');
  if (!secretKey?.trim() || !isValidVpnSecretKey(secretKey)) return faultAt('secretKey', 'vpnConfig.secretKeyErr');
  if (subnet !== getGateway(endAddr, MASK)) return faultAt('endAddr', 'vpnConfig.nosameNetErr');
  if (isReserved(startAddr))
    return faultAt('startAddr', 'vpnConfig.addressError', { address: I18n.t('vpnConfig.addressStartTitle') });
  if (isReserved(endAddr))
    return faultAt('endAddr', 'vpnConfig.addressError', { address: I18n.t('vpnConfig.addressEndTitle') });
  if (ipToLong(startAddr) >= ipToLong(endAddr)) return faultAt('endAddr', 'vpnConfig.samAddr');
  const sameSubnet = interfaces.find(({ ipAddr = '', ipMask = '' }) =>
    isRepeatIPAddress(startAddr, MASK, ipAddr, ipMask),
  );
  return sameSubnet && faultAt('startAddr', 'vpnConfig.sameNetErr', { port: sameSubnet.name || sameSubnet.alias });
};
