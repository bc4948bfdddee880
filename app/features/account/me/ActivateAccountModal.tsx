import { lazy, Suspense } from 'react';
import type { ActivateAccountProps } from './ActivateAccount';

const ActivateAccount = lazy(() => import('./ActivateAccount'));

/** The pop-up of an account that waits for its activation. The page under it stays while it is loaded. */
export const ActivateAccountModal = (props: ActivateAccountProps) => (
  <Suspense fallback={null}>
    <ActivateAccount {...props} />
  </Suspense>
);
