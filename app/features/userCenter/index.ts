import { lazyScreen } from '#/core/lazyScreen';

/** The tab "Me" of the installer's home. */
export const UserCenter = lazyScreen(() => import('./UserCenter'));
