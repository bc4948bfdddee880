/*
 * Passes the call to `oneKeyLogin` unless accounts have mail addresses.
 */
import { oneKeyLogin } from '#/platform/oneKeyLogin';
import { usesMail } from '../shared/accountRules';

// Unused today.

export const clearPreLoginCache = (): void => {
  if (!usesMail()) oneKeyLogin.clearPreLoginCache();
};
