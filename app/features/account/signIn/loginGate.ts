import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';

/** Asked before cloud work on a network: whether somebody has to sign in first. */
export const needGoToLogin = (_network?: unknown): boolean => !store.getState().app.nimboAuth?.key;

export const gotoLogin = (_navigation?: unknown): void => navigate('Login');
