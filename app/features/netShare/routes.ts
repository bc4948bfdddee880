import { lazy } from 'react';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';

const pages: RouteSet = {
  CreateShareCode: { screen: lazy(() => import('./CreateShareCode')) },
  NetShareIndex: { screen: lazy(() => import('./NetShareIndex')) },
  EditSharePermit: { screen: lazy(() => import('./EditSharePermit')) },
  NetSend: { screen: lazy(() => import('./NetSend')) },
  NetSendByQrCode: { screen: lazy(() => import('./NetSendByQrCode')) },
};
const intl: RouteSet = { CreateShareCode: { screen: lazy(() => import('./CreateShareCodeIntl')) } };

export const netShareRoutes: ModuleScreenMap = {
  default: { default: pages },
  intl: { default: pages, en: intl, zh: intl },
};
