/*
 * Declares the parameters of the sharing pages and maps the page names to their screens for each
 * edition and language.
 */
import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, noHeader, type RouteSet } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { Partner } from './managers';

/**
 * Merges these pages into the app-wide `Routes` interface, from which `ScreenProps` takes the type
 * of `route.params`. A new page needs an entry both here and in `pages`.
 */
declare module '#/core/navigation' {
  interface Routes {
    CreateShareCode: { network: NetworkRecord };
    NetShareIndex: NetworkParams;
    EditSharePermit: { network: NetworkRecord; manager: Partner };
    NetSend: { network: NetworkRecord };
    NetSendByQrCode: {
      sendParams: {
        phone: string;
        qrCodeUrl?: string;
        /** Whether the owner sees the network in the home application, too. */
        isAtHome?: boolean;
      };
    };
  }
}

/**
 * Each `import()` stands in a function, so a page's code isn't loaded when this table is built.
 */
const pages = {
  CreateShareCode: { screen: lazyScreen(() => import('./CreateShareCode')), navigationOptions: noHeader },
  NetShareIndex: { screen: lazyScreen(() => import('./NetShareIndex')) },
  EditSharePermit: { screen: lazyScreen(() => import('./EditSharePermit')) },
  NetSend: { screen: lazyScreen(() => import('./NetSend')) },
  NetSendByQrCode: { screen: lazyScreen(() => import('./NetSendByQrCode')) },
} satisfies RouteSet;
/**
 * Holds just the page that differs in the `intl` edition, under the same name as in `pages`.
 */
const intl = {
  CreateShareCode: { screen: lazyScreen(() => import('./CreateShareCodeIntl')), navigationOptions: noHeader },
} satisfies RouteSet;

export const netShareRoutes = {
  default: { default: pages },
  intl: { default: pages, en: intl, zh: intl },
} satisfies ModuleScreenMap;
