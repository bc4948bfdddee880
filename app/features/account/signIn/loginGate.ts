import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';

/** Returns whether the user has to sign in before working in the cloud. */
export const needGoToLogin = (_network?: unknown): boolean => !store.getState().app.nimboAuth?.key;

export const gotoLogin = (_navigation?: unknown): void => navigate('Login');
