const DOTTED = /^(?:(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(?:\.(?!$)|$)){4}$/;

/** Four decimal numbers from 0 to 255. Leading zeros are refused: some devices read them as octal. */
export const isValidIpAddress = (text: unknown): text is string => typeof text === 'string' && DOTTED.test(text);

/** Returns whether a device can have the address: no loopback, multicast or "this network" address. */
export const isHostAddress = (text: unknown): text is string => {
  const first = isValidIpAddress(text) ? Number.parseInt(text, 10) : 0;
  return first > 0 && first < 224 && first !== 127;
};

/** The address as an unsigned 32-bit number; 0 for what is no address. */
export const ipToLong = (ip: string): number =>
  isValidIpAddress(ip) ? ip.split('.').reduce((sum, octet) => sum * 256 + Number(octet), 0) : 0;

export const longToIp = (address: number): string => [24, 16, 8, 0].map((shift) => (address >>> shift) & 255).join('.');

/** The dotted mask of a prefix length. */
export const cacuNetMask = (prefixLength: number): string =>
  longToIp(prefixLength > 0 ? -1 << (32 - Math.min(prefixLength, 32)) : 0);

/** The prefix length of a dotted mask. */
export const cacuNetMaskNum = (mask: string): number => Math.clz32(~ipToLong(mask));

export const isMask = (mask: string) => isValidIpAddress(mask) && cacuNetMask(cacuNetMaskNum(mask)) === mask;

/** True unless the mask is ones followed by zeros and leaves room for hosts. */
export const isInvalidNetMask = (mask: string): boolean => {
  const length = cacuNetMaskNum(mask);
  return !isMask(mask) || length < 1 || length > 30;
};

/** The subnet's addresses without the broadcast address: 255 for a /24; 0 for what is no mask. */
export const cacuIpNum = (mask: string): number => (isMask(mask) ? 2 ** (32 - cacuNetMaskNum(mask)) - 1 : 0);

type Subnet = { first: number; last: number };

const subnetOf = (ip: string, mask: string): Subnet | undefined => {
  if (!isValidIpAddress(ip) || !isMask(mask)) return undefined;
  const first = (ipToLong(ip) & ipToLong(mask)) >>> 0;
  return { first, last: first + cacuIpNum(mask) };
};

export const checkIsNetAddress = (ip: string, mask: string): boolean => subnetOf(ip, mask)?.first === ipToLong(ip);

export const checkIsBroadcastAddress = (ip: string, mask: string): boolean => subnetOf(ip, mask)?.last === ipToLong(ip);

/** Returns whether it is the network or broadcast address of its subnet, which no device can have. */
export const isReserved = (ip: string, mask: string): boolean =>
  checkIsNetAddress(ip, mask) || checkIsBroadcastAddress(ip, mask);

/**
 * The first host address of the subnet, empty without a valid address and mask. Two addresses share a subnet exactly
 * when their results are equal.
 */
export const getGateway = (ip: string, mask: string): string => {
  const subnet = subnetOf(ip, mask);
  return subnet ? longToIp(subnet.first + 1) : '';
};

/** The highest host address of the subnet, empty without a valid address and mask. */
export const getMaxIpAddress = (ip: string, mask: string): string => {
  const subnet = subnetOf(ip, mask);
  return subnet ? longToIp(subnet.last - 1) : '';
};

/** The number of addresses from the first to the last, both counted; 0 when one of them is no address. */
export const cacuStartEndIpNum = (first: string, last: string): number =>
  isValidIpAddress(first) && isValidIpAddress(last) ? ipToLong(last) - ipToLong(first) + 1 : 0;

/** Whether the subnets of the two addresses overlap. */
export const isRepeatIPAddress = (ip: string, mask: string, otherIp: string, otherMask: string): boolean => {
  const subnet = subnetOf(ip, mask);
  const otherSubnet = subnetOf(otherIp, otherMask);
  return !!subnet && !!otherSubnet && subnet.first <= otherSubnet.last && otherSubnet.first <= subnet.last;
};

/** The address that lies `offset` places below the highest host address of the subnet; empty when there is none. */
export const getEndIpAddr = (ip = '', mask = '', offset = 0): string => {
  const first = getGateway(ip, mask);
  const span = cacuIpNum(mask) + 1 - offset;
  return first && span > 0 ? longToIp(ipToLong(first) + span - 3) : '';
};

/** Returns the range of `count` addresses from the first one, at most to the subnet's last host. */
export const poolRange = (first: string, mask: string, count: number): { first: string; last: string } => {
  const highest = getMaxIpAddress(first, mask);
  return { first, last: highest && longToIp(Math.min(ipToLong(first) + Math.max(count, 1) - 1, ipToLong(highest))) };
};

/** What a form suggests once the user has typed an address. */
export const createDefaultMaskIp = (_ip?: string): string => '255.255.255.0';
export const createDefaultGatewayIp = (ip: string): string => getGateway(ip, createDefaultMaskIp(ip));

/** The pre-shared key of a VPN server: 1 to 64 printable characters without blank, quote or backslash. */
export const isValidVpnSecretKey = (text: string): boolean => /^(?!.*['"\\])[!-~]{1,64}$/.test(text);
