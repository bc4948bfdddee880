import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { back, currentNav, innermostRoute, navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { nimboPost } from '#/services/cloud/transport';
import { type ChatUser, wechatRegister } from '#/services/cloud/wechat';
import { freshCredentials } from './freshCredentials';
import { completeLogin, type LoginReply, leadOn } from './logIn';
import { accepted, messageOf, type Reply } from './refusals';

const TIMEOUT = 10000;

/** What the international form sends. */
export type MailForm = { email: string; password: string; [field: string]: unknown };

/** What the domestic form sends; `userInfo` binds the WeChat user on the way. */
export type PhoneForm = {
  tel: string;
  password: string;
  captcha: string;
  role?: string;
  serviceProvider?: string;
  teamName?: string;
  userName?: string;
  userInfo?: ChatUser;
};

const rememberAccount = (account: string) => {
  const { accountList = [] } = store.getState().app;
  store.dispatch(appActions.setAccountList([...new Set([account, ...accountList])].slice(0, 12)));
};

/** By mail address. The account can be tried at once and is activated by a link in the mail. */
const registerByMail = async (form: MailForm) => {
  const note = (state: string) => store.dispatch(appActions.setRegisterFetching(state));
  note('');
  try {
    accepted(await nimboPost<Reply>(Urls.nimboPath.noVerifyCodeRegister, { ...form }, {}, TIMEOUT, false));
  } catch (error) {
    note(messageOf(error));
    throw error;
  }
  note('success');
  rememberAccount(form.email);
  freshCredentials.keep({ account: form.email, password: form.password });
  leadOn('REGISTERED_SUCCEED');
};

/** By phone number and code, which signs in too. */
const registerByPhone = async ({ userInfo, ...form }: PhoneForm) => {
  const reply = userInfo
    ? await wechatRegister(userInfo, Urls.ovraAppID, form.tel, form.password, form.captcha)
    : await nimboPost<LoginReply>('/account/register/phone', form, {}, TIMEOUT, false);
  await completeLogin({ account: form.tel, ...accepted(reply) }, undefined, userInfo);
};

export const register = (payload: { nimboRegisterData: MailForm } & PhoneForm): Promise<void> =>
  Constant.isIntlVersion() ? registerByMail(payload.nimboRegisterData) : registerByPhone(payload);

/** Domestic forms name the account `tel`. */
export type ResetForm = { account?: string; tel?: string; password: string; captcha: string };

export const resetPassword = async (form: ResetForm): Promise<void> => {
  const page = innermostRoute(currentNav());
  const proxied = { method: 'POST', route: '/service/api/password/rest/reset/TELEPHONE', data: form, timeout: 8000 };
  const { forgotPassword, proxyNoKey } = Urls.nimboPath;
  const [path, body] = Constant.isIntlVersion() ? [forgotPassword, form] : [proxyNoKey, proxied];
  accepted(await nimboPost<Reply>(path, body, {}, TIMEOUT, false));
  freshCredentials.keep({ account: form.account ?? form.tel ?? '', password: form.password });
  // The way back from there doesn't lead to a form that is done with.
  back(page);
  navigate('ResetPwdSucceed');
};
