import { lazyScreen } from '#/core/lazyScreen';

/** The pop-up of an account that waits for its activation. The page under it stays while it is loaded. */
export const ActivateAccountModal = lazyScreen(() => import('./ActivateAccount'));
