import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';

export type AccountInfo = {
  account: string;
  userName: string;
  phone: string;
  email: string;
  country: string;
  timeZone: string;
  isBindWechat: boolean;
  wechatNickname: string;
};

export const getAccountInfo = cloudCall(
  (): CloudRequest<AccountInfo> => ({ method: 'GET', route: Urls.nimboPath.getAccountInfo }),
);

export const upDataeAccountInfo = cloudCall((fields: Partial<AccountInfo>) => ({
  method: 'PUT',
  route: Urls.nimboPath.getAccountInfo,
  data: fields,
}));

/** Succeeds if the name is free. `code` 1021: it is taken. */
export const checkAccount = cloudCall((account: string) => ({
  via: 'open',
  method: 'GET',
  route: route`/service/api/signup/check?account=${account.trim()}`,
}));

/** Sends a code for signing in or registering. A refusal comes without a reason. */
export const sendCodeLoinMsg = cloudCall(
  (phone: string): CloudRequest => ({
    via: 'open',
    method: 'GET',
    route: route`/service/api/signup/captcha/${phone}/REGIST_LOGIN`,
  }),
  () => ({ msg: '' }),
);

/** Sends a code to a number that the user wants to add to the account. */
export const getVerifyCodeForBindPhone = cloudCall((phone: string) => ({
  method: 'GET',
  route: route`/service/api/org/account/info/tel/${phone}?access_token=`,
}));

export const bindPhoneToAccount = cloudCall((tel: string, captcha: string) => ({
  method: 'PUT',
  route: '/service/api/org/account/info/tel/bind?access_token=',
  data: { tel, captcha },
}));
