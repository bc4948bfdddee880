import { Linking } from 'react-native';
import type { Links } from './types';

export type * from './types';

const links: Links = {
  canOpenLink: (url) => Linking.canOpenURL(url),
  openLink: async (url) => {
    await Linking.openURL(url);
  },
};

export const { canOpenLink, openLink } = links;
