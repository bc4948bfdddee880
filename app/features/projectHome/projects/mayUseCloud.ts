import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { getUserActivateState } from '#/features/account';

const LOGGED_OUT = 1070;

/** False when the account turns out to be locked: the application is then on its way to the login. */
export const mayUseCloud = async (): Promise<boolean> => {
  const { nimboAuth } = store.getState().app;
  if (!Constant.isIntlVersion() || !nimboAuth || nimboAuth.isActivate) return true;
  return (await getUserActivateState()).code !== LOGGED_OUT;
};
