import { lazyScreen } from '#/core/lazyScreen';

export const projectTab = lazyScreen(() => import('../project/Project'));
