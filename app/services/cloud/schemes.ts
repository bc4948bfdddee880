/*
 * Reads the content of the scheme centre's entrance with the user's login key and puts it into the
 * store.
 */
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { asUser } from '#/services/cloud/asUser';
import { cloudCall, route } from '#/services/cloud/cloudCall';

const getEntrance = cloudCall(() =>
  asUser<{ data: Record<string, unknown> }>(
    (key, flag) => route`/cauthscheme/demoScheme/getAppEntrance?userFlag=${flag}&accessKey=${key}`,
  ),
);

/** Refreshes what the scheme centre shows at its entrance. Without an answer the stored content stays. */
export const getSchemeCenter = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  const { success, data } = await getEntrance();
  // The login can change while the request runs; the answer then belongs to the earlier user and
  // must not reach the store.
  if (!isCurrentLogin(nimboAuth)) return;
  const entrance = success && data ? data : (store.getState().app.schemeCenter ?? {});
  store.dispatch(appActions.setSchemeCenter(entrance));
};
