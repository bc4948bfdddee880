/*
 * Loads the home overview through a dynamic import, wrapped by lazyScreen.
 */
import { lazyScreen } from '#/core/lazyScreen';

export const overview = lazyScreen(() => import('./HomeOverview'));
