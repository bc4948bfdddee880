import { oneKeyLogin } from '#/platform/oneKeyLogin';
import { usesMail } from '../shared/accountRules';

// Nobody uses this today.

export const clearPreLoginCache = (): void => {
  if (!usesMail()) oneKeyLogin.clearPreLoginCache();
};
