import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type CloudRequest, type CloudResult, cloudCall, given } from '#/services/cloud/cloudCall';

type Id = string | number;
type Login = [userFlag: string | undefined, key: string | undefined];

/** Returns what each path needs to name the user. Throws if nobody is signed in, so that nothing is sent. */
export const userAndKey = (): Login => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
  return [nimboAuth.userFlag, nimboAuth.key];
};

const read = <R = object>(route: string): CloudRequest<R> => ({
  via: 'nimbo4AI',
  method: 'GET',
  route,
  wait: 10000,
  mayLack: ['data'],
});
const write = (route: string): CloudRequest => ({ via: 'nimbo4AI', method: 'POST', route, data: {} });

/** Asks a provider to take the user into his team. */
export const addCustomerBind = cloudCall((providerId: string, fullName?: string, phone?: string) =>
  write(
    Urls.nimbo4Path.addCustomerBind(...userAndKey(), providerId) +
      given('&fullName=', fullName || store.getState().app.nimboAuth?.account) +
      given('&phone=', phone),
  ),
);

export const cancelCustomerBind = cloudCall((requestId: Id) =>
  write(Urls.nimbo4Path.cancelCustomerBind(...userAndKey(), requestId)),
);

export type BindRequest = { id: Id; bindFullName: string; bindTeamName: string; bindPhone: string };

/** The request that still waits for an answer; `data` is empty when there is none. */
export const getCustomerBind = cloudCall(() =>
  read<{ data: BindRequest }>(Urls.nimbo4Path.getCustomerBind(...userAndKey())),
);

/** Whether a provider has this phone number. Needs no login. */
export const checkCustomerBindProvider = cloudCall((phone: string) =>
  read<{ data: unknown }>(Urls.nimbo4Path.checkCustomerBindProvider(phone)),
);

/** The provider to whom the user belongs; `data` is empty when there is none. */
export const getCustomerBindProvider = cloudCall(() =>
  read<{ data: { fullName: string; teamName: string; phone: string } }>(
    Urls.nimbo4Path.getCustomerBindProvider(...userAndKey()),
  ),
);

export const unbindCustomerBindProvider = cloudCall(() =>
  write(Urls.nimbo4Path.unbindCustomerBindProvider(...userAndKey())),
);

const permission = cloudCall(() =>
  read<{ data: { isPermission: boolean } }>(Urls.nimbo4Path.checkCustomerBindProviderAuth(...userAndKey())),
);

/** Refreshes whether the user may act as a provider. Returns a result only if no valid answer came. */
export const checkCustomerBindProviderAuth = async (): Promise<CloudResult | undefined> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return undefined;
  const { success, msg, data, isUnanswered } = await permission();
  if (success && isCurrentLogin(nimboAuth)) store.dispatch(appActions.setProviderPermission(!!data?.isPermission));
  return isUnanswered ? { success, msg } : undefined;
};

export const verifyCustomerBindProvider = cloudCall((bindMsgId: Id, accept: boolean) =>
  write(Urls.nimbo4Path.verifyCustomerBindProvider(...userAndKey(), bindMsgId, accept)),
);

export const verifyCustomerBindTeam = cloudCall((bindMsgId: Id, accept: boolean) =>
  write(Urls.nimbo4Path.verifyAuthBindBoss(...userAndKey(), bindMsgId, accept)),
);

export type BindMessage = { id: number };

/** One page of bind messages. Without an index or a size, the service chooses them. */
export const getBindMsgList = cloudCall((pageIndex?: number, pageSize?: number) =>
  read<{ data: BindMessage[] }>(
    Urls.nimbo4Path.getBindMsgList(...userAndKey()) +
      given('&pageIndex=', Number(pageIndex) >= 0 ? pageIndex : null) +
      given('&limit=', Number(pageSize) > 0 ? pageSize : null),
  ),
);

export type BindOutline = {
  unreadCount: number;
  haveReadCount: number;
  totalCount: number;
  title: string;
  firstMsg?: { title: string };
};

export const getBindMsgOutline = cloudCall(() =>
  read<{ data: BindOutline }>(Urls.nimbo4Path.getBindMsgOutline(...userAndKey())),
);

/** Marks one message read, or all of them. */
export const setReadBindMsg = cloudCall((bindMsgId?: number) =>
  write(
    Urls.nimbo4Path.setReadBindMsg(...userAndKey()) + given('&bindMsgId=', Number(bindMsgId) >= 0 ? bindMsgId : null),
  ),
);
