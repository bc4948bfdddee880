import type { ChatUser, NimboAuth } from '#/core/store/types';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';

type Credentials = {
  appid: string;
  appName?: string;
  /** From the chat application. */
  code?: string;
  userInfo?: ChatUser;
  account?: string;
  tel?: string;
  password?: string;
  captcha?: string;
};

const post = <R = object>(path: string, data: Credentials): CloudRequest<R> => ({
  via: 'direct',
  method: 'POST',
  route: path,
  data: { ...data, appName: data.appName || 'ovra' } satisfies Credentials,
});

/** Signs in with the code that the chat application gave. `code` 6017: no account belongs to this chat user yet. */
export const wechatFirstlogin = cloudCall((code: string, appid: string, appName?: string) => ({
  ...post<NimboAuth & { userInfo: ChatUser }>('/app/wechat/firstlogin', { code, appid, appName }),
  quiet: true,
}));

/** Signs in by password and binds the chat user to the account. `code` 6020 and 6023 mean success, like 0. */
export const wechatLoginBind = cloudCall(
  (userInfo: ChatUser, appid: string, account: string, password: string, appName?: string) => ({
    ...post<NimboAuth>('/app/wechat/loginbind', { userInfo, appid, account, password, appName }),
    quiet: true,
  }),
);

/** Makes an account from a phone number and the code sent to it, and binds the chat user to it. */
export const wechatRegister = cloudCall(
  (userInfo: ChatUser, appid: string, tel: string, password: string, captcha: string, appName?: string) => ({
    ...post<NimboAuth>('/app/wechat/register', { userInfo, appid, tel, password, captcha, appName }),
    quiet: true,
  }),
);

/** Binds the chat user to the account that is logged in. */
export const wechatBind = cloudCall((code: string, appid: string, appName?: string) => ({
  ...post('/app/wechat/bind/key/{key}', { code, appid, appName }),
  quiet: true,
}));

export const wechatUnbind = cloudCall((appName?: string) => ({
  via: 'direct',
  method: 'GET',
  route: `/unbind/key/{key}${route`?isAppUnbind=true&appName=${appName || 'ovra'}`}`,
}));
