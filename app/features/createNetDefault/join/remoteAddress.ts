import { isPrivateAddress } from '#/core/privateAddress';

const LABEL = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const address = new RegExp(`^(?:(https?)://)?(${LABEL}(?:\\.${LABEL})+)(?::(\\d{1,5}))?/?$`, 'i');
const isNumbers = /^[\d.]+$/;
const ip = /^(?:(?:25[0-5]|2[0-4]\d|1?\d?\d)(?:\.(?!$)|$)){4}$/;

type RemoteAddress = {
  /** Where the main device's web interface begins. */
  url: string;
  host: string;
  /** It is reached without leaving this site. */
  isNear: boolean;
};

/**
 * Reads the address of a device that is elsewhere: a host and perhaps a port, nothing more. Returns undefined for
 * anything else. Over the Internet only an encrypted connection is made.
 */
export const readRemoteAddress = (text = ''): RemoteAddress | undefined => {
  const [, scheme, host = '', port] = address.exec(text.trim()) ?? [];
  if (!host || (isNumbers.test(host) && !ip.test(host))) return undefined;
  if (port && (Number(port) < 1 || Number(port) > 65535)) return undefined;
  const isNear = isPrivateAddress(host);
  const protocol = isNear ? (scheme?.toLowerCase() ?? 'http') : 'https';
  return { url: `${protocol}://${host.toLowerCase()}${port ? `:${Number(port)}` : ''}`, host, isNear };
};
