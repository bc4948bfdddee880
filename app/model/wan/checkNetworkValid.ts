/*
 * Judges one line's settings by its mode and turns the first fault found into translated text;
 * modes other than "pppoe" and "static" pass unchecked.
 */
import { getGateway, isInvalidNetMask, isReserved, isValidIpAddress } from '#/core/helpers/ipv4';
import type { Validity } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';

/** Returns the key of the text that says what is wrong with fixed addresses, or undefined. */
const faultOfAddresses = (ip = '', gateway = '', mask = '', dns = '', isNeedDns = true): string | undefined => {
  if (!isValidIpAddress(ip)) return 'createNet.needCorrectIPAddr';
  if (isInvalidNetMask(mask)) return 'createNet.needCorrectSubnetMask';
  if (!isValidIpAddress(gateway)) return 'createNet.needCorrectGWAddr';
  if (ip === gateway) return 'createNet.ipGatewaySame';
  // Without `isNeedDns` even a malformed name server passes.
  if (isNeedDns && !isValidIpAddress(dns)) return 'createNet.needCorrectDNSAddr';
  // From here on the mask is applied to the addresses, so their formats have to be checked before.
  if (isReserved(ip, mask)) return 'createNet.IPCannotBeNetAddr';
  if (isReserved(gateway, mask)) return 'createNet.GWCannotBeNetAddr';
  if (getGateway(ip, mask) !== getGateway(gateway, mask)) return 'createNet.IPGWNotInSameSeg';
  return undefined;
};

/** Whether an internet line can work as it was entered. */
export const checkNetworkValid = (
  proto?: string,
  user?: string,
  password?: string,
  ip?: string,
  gateway?: string,
  mask?: string,
  dns?: string,
  isNeedDns = true,
): Validity => {
  let fault: string | undefined;
  if (proto === 'pppoe' && (!user || !password)) fault = 'domain.enterBroadBand';
  if (proto === 'static') fault = faultOfAddresses(ip, gateway, mask, dns, isNeedDns);
  return { isValid: !fault, msg: fault ? I18n.t(fault) : '' };
};
