import { lazyScreen } from './lazyScreen';

export const projectTab = lazyScreen(() => import('./Project'));
