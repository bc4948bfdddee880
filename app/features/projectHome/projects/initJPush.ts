import { addTagAliasListener, getRegistrationID, setAlias, setGlobleInitFinish } from '#/features/notices';

let isRegistered = false;

const register = () => {
  isRegistered = true;
  addTagAliasListener(({ code }) => console.log('push alias', code));
  getRegistrationID(() => console.log('known to the push service'));
};

/**
 * Registers this phone for push messages, once in a run, and under the user's account. A message that he pressed before
 * the home was there opens now.
 */
export const initJPush = (account = ''): void => {
  if (!isRegistered) register();
  // Signing out removes the alias, so each login sets it.
  if (account) setAlias(account);
  setGlobleInitFinish();
};
