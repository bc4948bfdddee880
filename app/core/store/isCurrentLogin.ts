import { store } from './store';
import type { NimboAuth } from './types';

/** Returns whether this login still lasts. The next user must not see an answer that comes later. */
export const isCurrentLogin = (login: Pick<NimboAuth, 'key'> | null | undefined): boolean =>
  store.getState().app.nimboAuth?.key === login?.key;
