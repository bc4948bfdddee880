import { lazyScreen } from '#/core/lazyScreen';

export { fetchHome, prepareFirstScreen, readAhead } from './firstScreens';
export { useTurn } from './popups/useTurn';
export { connectLegacyBridges } from './projects/legacyBridges';
export { openProject } from './projects/openProject';
export { onDeleteItem } from './projects/projectActions';
export { TabOptions, tabScreen, useTabBarLook } from './TabOptions';

export const UpdateOffer = lazyScreen(() => import('./popups/UpdateOffer'));
