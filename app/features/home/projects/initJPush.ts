import { store } from '#/core/store/store';
import { push } from '#/platform/push';

let isDone = false;

/** Makes this phone known to the push service under the user's account; once in a run. */
export const initJPush = async (): Promise<void> => {
  if (isDone) return;
  isDone = true;
  try {
    push.addTagAliasListener((result) => console.log('push alias', result.code));
    await push.getRegistrationID();
    const { account } = store.getState().app.nimboAuth ?? {};
    if (account) push.setAlias({ sequence: 0, alias: account });
  } catch (error) {
    console.log('not registered for push messages', error);
  }
};
