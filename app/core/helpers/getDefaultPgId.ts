import { store } from '#/core/store/store';

/** The parent group of the current tenant in the cloud. */
export const getDefaultPgId = (): string => store.getState().app.pgid ?? '';
