import { isPrivateAddress } from '#/core/privateAddress';
import { type Endpoints, settings } from '#/core/settings';

/** The endpoints that serve pages or take their uploads. */
const pageEndpoints: (keyof Endpoints)[] = [
  'nimbo',
  'nimboIntl',
  'nimboAS',
  'nimboEU',
  'nimboRU',
  'nimbo4',
  'nimbo4Intl',
  'nimbo4AI',
  'nimbo4AIIntl',
  'nimboWeb',
  's2b2c',
  'trueName',
];

/**
 * An address whose host has no user name before it, no backslash and nothing encoded. Phones read such addresses
 * differently, so they could open another host than the one that was checked.
 */
const plainAddress = /^https?:\/\/[^\s\\/?#@%]+(?:[/?#]|$)/i;

const parse = (address: unknown) => {
  try {
    return typeof address === 'string' && plainAddress.test(address) ? new URL(address) : undefined;
  } catch {
    return undefined;
  }
};

/** Whether an address is on one of the cloud's own hosts. Unencrypted addresses count only if they are private. */
export const isCloudAddress = (address: unknown): address is string => {
  const url = parse(address);
  if (!url || (url.protocol !== 'https:' && !isPrivateAddress(url.hostname))) return false;
  return pageEndpoints.some((name) => parse(settings.endpoints[name])?.origin === url.origin);
};

export const isWebAddress = (address: unknown): address is string => !!parse(address);
