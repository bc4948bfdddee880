import { lazyScreen } from '#/core/lazyScreen';

export const homeTabs = lazyScreen(() => import('./HomeTabs'));
