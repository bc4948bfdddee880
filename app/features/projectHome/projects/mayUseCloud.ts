import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { getUserActivateState } from '#/features/account';

const LOGGED_OUT = 1070;

/** Returns false if the account is locked. The application then opens the login. */
export const mayUseCloud = async (): Promise<boolean> => {
  const { nimboAuth } = store.getState().app;
  if (!Constant.isIntlVersion() || !nimboAuth || nimboAuth.isActivate) return true;
  return (await getUserActivateState()).code !== LOGGED_OUT;
};
