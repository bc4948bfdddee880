import { lazyScreen } from '#/core/lazyScreen';

/** The pop-up for accounts that aren't activated. The page under it stays while it loads. */
export const ActivateAccountModal = lazyScreen(() => import('./ActivateAccount'));
