import { push } from '#/platform/push';

let isRegistered = false;

const register = () => {
  isRegistered = true;
  push.addTagAliasListener(({ code }) => console.log('push alias', code));
  push.getRegistrationID().then(
    () => console.log('known to the push service'),
    (error) => console.log('not known to the push service', error),
  );
};

/** Registers this phone for push messages, once in a run, and under the account that is signed in. */
export const initJPush = (account = ''): void => {
  if (!isRegistered) register();
  // Signing out has taken the alias away, also from who signs in again.
  if (account) push.setAlias({ sequence: 0, alias: account });
};
