import { lazyScreen } from './lazyScreen';

export const homeTabs = lazyScreen(() => import('./HomeTabs'));
export const introduction = lazyScreen(() => import('./pages/Introduction'));
