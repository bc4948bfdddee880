import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { asUser } from '#/services/cloud/asUser';
import { cloudCall, type Row, route } from '#/services/cloud/cloudCall';

/** A saved quote. */
export type CloudScheme = { schemeId?: string | number; projectName?: string; [field: string]: unknown };

/** One page of ten of the user's saved schemes, counted from 1. */
export const getSchemeList = cloudCall(
  (pageIndex: number): Row<{ list: CloudScheme[]; count: number; data: CloudScheme[]; totalCount: number }> => ({
    ...asUser(
      (key, flag) =>
        route`/cauthscheme/scheme/list?accessKey=${key}&userFlag=${flag}&page_index=${pageIndex}&page_size=10`,
      { version: 8 },
    ),
    failure: { data: [], totalCount: 0 },
  }),
  ({ list, count }) => ({ data: list ?? [], totalCount: count ?? 0 }),
);

export const delScheme = cloudCall(
  (id: string | number) =>
    asUser((key, flag) => route`/cauthscheme/scheme/delete?accessKey=${key}&userFlag=${flag}`, { id, version: 8 }),
  () => ({}),
);

const getEntrance = cloudCall(() =>
  asUser<{ data: Record<string, unknown> }>(
    (key, flag) => route`/cauthscheme/demoScheme/getAppEntrance?userFlag=${flag}&accessKey=${key}`,
  ),
);

/** Refreshes what the scheme centre shows at its entrance. Without an answer the stored one stays. */
export const getSchemeCenter = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  const { success, data } = await getEntrance();
  if (!isCurrentLogin(nimboAuth)) return;
  const entrance = success && data ? data : (store.getState().app.schemeCenter ?? {});
  store.dispatch(appActions.setSchemeCenter(entrance));
};

/** Whether a model may stand behind the main device in a market demonstration. */
export const checkMarketDeviceClass = cloudCall(
  (mainDeviceSn: string, productClass: string, business: unknown, params: unknown) =>
    asUser<Record<string, unknown>>((key, flag) => route`/demobox/deviceClassCheck?accessKey=${key}&userFlag=${flag}`, {
      mainDeviceSn,
      productClass,
      business,
      params,
    }),
  (reply) => reply,
);
