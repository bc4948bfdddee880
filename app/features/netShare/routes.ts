import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';

const pages: RouteSet = {
  CreateShareCode: { screen: lazyScreen(() => import('./CreateShareCode')) },
  NetShareIndex: { screen: lazyScreen(() => import('./NetShareIndex')) },
  EditSharePermit: { screen: lazyScreen(() => import('./EditSharePermit')) },
  NetSend: { screen: lazyScreen(() => import('./NetSend')) },
  NetSendByQrCode: { screen: lazyScreen(() => import('./NetSendByQrCode')) },
};
const intl: RouteSet = { CreateShareCode: { screen: lazyScreen(() => import('./CreateShareCodeIntl')) } };

export const netShareRoutes: ModuleScreenMap = {
  default: { default: pages },
  intl: { default: pages, en: intl, zh: intl },
};
