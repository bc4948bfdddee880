import type { ModuleScreenMap } from '#/core/routes';

export const switchNetworkRoutes = { default: { default: {} } } satisfies ModuleScreenMap;
