import { isPrivateAddress } from '#/core/privateAddress';
import { type Endpoints, settings } from '#/core/settings';

/** What serves pages or takes what they upload. */
const own: (keyof Endpoints)[] = [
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

const parse = (address: unknown) => {
  try {
    return typeof address === 'string' ? new URL(address) : undefined;
  } catch {
    return undefined;
  }
};

/** Whether an address lies on one of the cloud's own hosts. In the clear only what lies in the room counts as such. */
export const isCloudAddress = (address: unknown): address is string => {
  const url = parse(address);
  if (!url || (url.protocol !== 'https:' && !(url.protocol === 'http:' && isPrivateAddress(url.hostname))))
    return false;
  return own.some((name) => parse(settings.endpoints[name])?.origin === url.origin);
};

export const isWebAddress = (address: unknown): address is string => /^https?:$/.test(parse(address)?.protocol ?? '');
