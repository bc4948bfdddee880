import type { ModuleScreenMap } from '#/core/routes';

export const ipManageRoutes = { default: { default: {} } } satisfies ModuleScreenMap;
