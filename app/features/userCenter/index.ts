import { lazyScreen } from '#/core/lazyScreen';

export { askToSignIn } from './askToSignIn';

/** The tab "Me" of the installer's home. */
export const UserCenter = lazyScreen(() => import('./UserCenter'));
