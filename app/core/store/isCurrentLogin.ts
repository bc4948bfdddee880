import { store } from './store';
import type { NimboAuth } from './types';

/** Whether that login still lasts: an answer that comes after it is not for the next user to see. */
export const isCurrentLogin = (login: Pick<NimboAuth, 'key'> | null | undefined): boolean =>
  store.getState().app.nimboAuth?.key === login?.key;
