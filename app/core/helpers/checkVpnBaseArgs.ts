import {
  checkIsBroadcastAddress,
  checkIsNetAddress,
  getGateway,
  isValidIpAddress,
  isValidVpnSecretKey,
} from '#/core/helpers/ipv4';
import type { Validity } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';

export type VpnBaseArgs = { startAddr: string; endAddr: string; dns: string; secretKey: string };
type Interface = { ipAddr?: string; ipMask?: string; name?: string; alias?: string };

const MASK = '255.255.255.0';

const isNoHost = (address: string) =>
  checkIsNetAddress(address, MASK) || checkIsBroadcastAddress(address, MASK) || address === getGateway(address, MASK);

const refusal = ({ startAddr, endAddr, dns, secretKey }: VpnBaseArgs, interfaces: Interface[]) => {
  const subnet = getGateway(startAddr, MASK);
  if (!isValidIpAddress(startAddr)) return I18n.t('vpnConfig.startAddrErr');
  if (!isValidIpAddress(endAddr)) return I18n.t('vpnConfig.endAddrErr');
  if (!isValidIpAddress(dns)) return I18n.t('vpnConfig.dnsErr');
  if (!secretKey?.trim() || !isValidVpnSecretKey(secretKey)) return I18n.t('vpnConfig.secretKeyErr');
  if (subnet !== getGateway(endAddr, MASK)) return I18n.t('vpnConfig.nosameNetErr');
  if (isNoHost(startAddr)) return I18n.t('vpnConfig.addressError', { address: I18n.t('vpnConfig.addressStartTitle') });
  if (isNoHost(endAddr)) return I18n.t('vpnConfig.addressError', { address: I18n.t('vpnConfig.addressEndTitle') });
  if (startAddr === endAddr) return I18n.t('vpnConfig.samAddr');
  const same = interfaces.find(({ ipAddr, ipMask }) => ipAddr && ipMask && getGateway(ipAddr, ipMask) === subnet);
  return same ? I18n.t('vpnConfig.sameNetErr', { port: same.name || same.alias }) : '';
};

/** Whether a VPN server's address range and key will do beside the device's interfaces. */
export const checkVpnBaseArgs = (args: VpnBaseArgs, interfaces: Interface[] = []): Validity => {
  const msg = refusal(args, interfaces);
  return { isValid: !msg, msg };
};
