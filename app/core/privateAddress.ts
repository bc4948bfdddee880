const octetsOf = (host: string): number[] | undefined => {
  const octets = /^(\d+)\.(\d+)\.(\d+)\.(\d+)$/.exec(host)?.slice(1).map(Number);
  return octets?.every((octet) => octet < 256) ? octets : undefined;
};

/** Returns whether the local network of a site may use this address. */
export const isLanAddress = (ip: string): boolean => {
  const [first, second = 0] = octetsOf(ip) ?? [];
  return first === 10 || (first === 172 && second >= 16 && second < 32) || (first === 192 && second === 168);
};

/** Returns whether a host is reached without leaving the site. Only there may data travel unencrypted. */
export const isPrivateAddress = (host: string): boolean => {
  if (host === 'localhost' || host === '[::1]' || host.endsWith('.local')) return true;
  const [first, second] = octetsOf(host) ?? [];
  return isLanAddress(host) || first === 127 || (first === 169 && second === 254);
};
