/** Whether a host is reached without leaving the site: only there may anything travel in the clear. */
export const isPrivateAddress = (host: string): boolean => {
  if (host === 'localhost' || host === '[::1]' || host.endsWith('.local')) return true;
  const octets = /^(\d+)\.(\d+)\.(\d+)\.(\d+)$/.exec(host)?.slice(1).map(Number);
  if (!octets || octets.some((octet) => octet > 255)) return false;
  const [first = 0, second = 0] = octets;
  return (
    first === 10 ||
    first === 127 ||
    (first === 172 && second >= 16 && second < 32) ||
    (first === 192 && second === 168) ||
    (first === 169 && second === 254)
  );
};
