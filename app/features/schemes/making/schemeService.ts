import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getOwner } from '#/model/store/ownership';
import { asUser } from '#/services/cloud/asUser';
import { type CloudRequest, cloudCall, route, send } from '#/services/cloud/cloudCall';
import type { SchemeListEntry, SchemeRequest, SchemeResult } from './schemeRecords';

// Requests for the user's quotes. Quotes made without a login belong to the phone, and after a login to the account.

type Id = string | number;

/** Throws if the login has expired: without it, the cloud would answer as for a new user. */
export const demandLogin = (): void => {
  if (!store.getState().app.nimboAuth && getOwner()) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
};

/** Makes a request about quotes that belong to the user. */
const asOwner: typeof asUser = (path, more) => {
  demandLogin();
  return asUser(path, more);
};

const ofVersion = { version: 8 };

const quoteRequest = <R = object>(operation: string, more: { id: Id }): CloudRequest<R> =>
  asOwner((key, flag) => route`/cauthscheme/scheme/${operation}?accessKey=${key}&userFlag=${flag}`, {
    ...more,
    ...ofVersion,
  });

/** Reads a page of the user's quotes. Pages count from 1. */
export const getSchemeList = cloudCall(
  (pageIndex: number, pageSize: number): CloudRequest<{ list: SchemeListEntry[]; count: number }> => ({
    ...asOwner(
      (key, flag) =>
        route`/cauthscheme/scheme/list?accessKey=${key}&userFlag=${flag}&page_index=${pageIndex}&page_size=${pageSize}`,
      ofVersion,
    ),
    mayLack: ['list'],
  }),
  ({ list, count }) => ({ result: { list, count } }),
);

/** How many quotes the user has. */
export const getSchemeCount = async () => {
  const { success, result, msg } = await getSchemeList(1, 1);
  return { success, schemeCount: result?.count, msg };
};

export const getScheme = cloudCall(
  (id: Id) => quoteRequest<{ data: SchemeResult }>('get', { id }),
  ({ code, data }) => ({ code, success: code === 0 && !!data, result: data }),
);

export const copyScheme = cloudCall((id: Id) => quoteRequest('copy', { id }));
export const deleteScheme = cloudCall((id: Id) => quoteRequest('delete', { id }));

/** Reads the quote with its cost prices, if the account is verified. */
export const getRealPrice = cloudCall(
  (id: Id) => quoteRequest<{ data: { isChecked: boolean; realPriceResult?: SchemeResult } }>('realPrice', { id }),
  ({ data }) => ({ isChecked: !!data?.isChecked, realPriceResult: data?.realPriceResult }),
);

type SavedScheme = { id?: Id; designResult: string };

/** Stores the whole quote. Returns false if the cloud refuses it. Throws if no answer comes. */
export const saveScheme = async (scheme: SchemeResult): Promise<boolean> => {
  const { status_code } = await send<{ status_code: number }>(
    asOwner((key, flag) => route`/ovraapp/scheme/updateV4?accessKey=${key}&userFlag=${flag}`, {
      id: scheme.schemeId,
      designResult: JSON.stringify(scheme),
    } satisfies SavedScheme),
  );
  return status_code === 0;
};

/** What a quote is made from: the answers of the steps, or a ready-made quote. */
export type SchemeWish = { scheme: SchemeRequest } | { scene: string; grade: string; begun?: number; name?: string };

type Needs = SchemeRequest['sceneReq'];
type SchemeOrder = Pick<SchemeRequest, 'projectName' | 'sceneType'> & {
  isShowPrice: boolean;
  sceneReq: Omit<Needs, 'aps'> & { aps: Pick<Needs['aps'], 'floor' | 'rooms'> };
};

/**
 * Has the cloud make and store a quote with devices and prices: a ready-made one of the chosen grade, or one from the
 * user's answers. Throws if no answer comes.
 */
export const calculateScheme = (projectName: string, isShowPrice: boolean, wish: SchemeWish) => {
  if ('grade' in wish) {
    const { scene, grade } = wish;
    return send<SchemeResult>(
      asOwner((key, flag) => route`/ovraapp/scheme/getClassicSchemeV4?accessKey=${key}&userFlag=${flag}`, {
        projectName,
        scene,
        grade,
        isShowPrice,
      }),
    );
  }
  const { sceneType, sceneReq } = wish.scheme;
  const { gateways, switchs, aps } = sceneReq;
  return send<SchemeResult>(
    asOwner((key, flag) => route`/ovraapp/scheme/calculatorV4?accessKey=${key}&userFlag=${flag}`, {
      projectName,
      sceneType,
      isShowPrice,
      sceneReq: { gateways, switchs, aps: { floor: aps.floor, rooms: aps.rooms } },
    } satisfies SchemeOrder),
  );
};
