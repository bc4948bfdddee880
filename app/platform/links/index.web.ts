import { reachable } from '../simulatedPhone';
import type { Links } from './types';

export type * from './types';

const opens = /^(https?|mailto|tel|sms):/i;

const links: Links = {
  canOpenLink: async (url) => opens.test(url),
  openLink: async (url) => {
    if (!opens.test(url)) throw new Error(`Nothing here opens ${url.split(':')[0]}: links`);
    window.open(/^http/i.test(url) ? reachable(url) : url, '_blank', 'noopener');
  },
};

export const { canOpenLink, openLink } = links;
