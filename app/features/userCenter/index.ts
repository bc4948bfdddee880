import { lazy } from 'react';

/** The tab "Me" of the installer's home. */
export const UserCenter = lazy(() => import('./UserCenter'));
