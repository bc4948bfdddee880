import type { ModuleScreenMap } from '#/core/routes';

export const aclRoutes = { default: { default: {} } } satisfies ModuleScreenMap;
