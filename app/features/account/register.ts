import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { back, innermostRoute, navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { getOwner } from '#/model/store/ownership';
import { nimboPost } from '#/services/cloud/transport';
import { type ChatUser, wechatRegister } from '#/services/cloud/wechat';
import { usesMail } from './accountRules';
import { type Credentials, freshCredentials } from './freshCredentials';
import { completeLogin, type LoginReply, leadOn, pageInFront } from './logIn';
import { AccountRefused, demandDone, messageOf, type Reply, Unclear } from './refusals';

const TIMEOUT = 10000;

/** What the international form sends. */
export type MailForm = { email: string; password: string; [field: string]: unknown };

/** What the domestic form sends; `userInfo` binds the WeChat user on the way. */
type PhoneForm = {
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

const signIn = async (credentials: Credentials): Promise<LoginReply> =>
  demandDone(await nimboPost<LoginReply>('/login/password', credentials, {}, TIMEOUT, false));

/** The account for which the cloud may have done what it was asked to: its answer never came. */
let unsure: string | undefined;

/**
 * Asks for something after which the password holds. When the answer is lost, signing in with it tells whether that was
 * done; so it does when the cloud then refuses a second try.
 */
const settle = async <R extends Reply>(credentials: Credentials, ask: () => Promise<R>): Promise<R | LoginReply> => {
  const { account } = credentials;
  try {
    return demandDone(await ask());
  } catch (error) {
    const isRefused = error instanceof AccountRefused && !error.reply.isUnanswered;
    if (!isRefused) unsure = account;
    if (unsure !== account) throw error;
    const login = await signIn(credentials).catch((reason) => {
      // A busy cloud may still be at it.
      throw isRefused && reason instanceof AccountRefused ? error : new Unclear();
    });
    unsure = undefined;
    return login;
  }
};

/** By mail address. The account can be tried at once and is activated by a link in the mail. */
const registerByMail = async (form: MailForm) => {
  const credentials = { account: form.email, password: form.password };
  const note = (state: string) => store.dispatch(appActions.setRegisterFetching(state));
  note('');
  try {
    await settle(credentials, () =>
      nimboPost<Reply>(Urls.nimboPath.noVerifyCodeRegister, { ...form }, {}, TIMEOUT, false),
    );
  } catch (error) {
    note(messageOf(error));
    throw error;
  }
  note('success');
  rememberAccount(form.email);
  freshCredentials.keep(credentials);
  leadOn(undefined, 'REGISTERED_SUCCEED');
};

/** By phone number and code, which signs in too: whoever has left the form by then is led on all the same. */
const registerByPhone = async ({ userInfo, ...form }: PhoneForm) => {
  const { tel, password, captcha } = form;
  const reply = await settle({ account: tel, password }, () =>
    userInfo
      ? wechatRegister(userInfo, Urls.ovraAppID, tel, password, captcha)
      : nimboPost<LoginReply>('/account/register/phone', form, {}, TIMEOUT, false),
  );
  await completeLogin({ ...reply, account: reply.account || tel }, { page: undefined, chatUser: userInfo });
};

export const register = (payload: { nimboRegisterData: MailForm } & PhoneForm): Promise<void> =>
  usesMail() ? registerByMail(payload.nimboRegisterData) : registerByPhone(payload);

/** Domestic forms name the account `tel`. */
type ResetForm = { account?: string; tel?: string; password: string; captcha: string };

/** The cloud ends every login of the account when its password changes: whoever did it here goes on with a new one. */
const renewLogin = async (nimboAuth: NimboAuth | null | undefined, credentials: Credentials): Promise<boolean> => {
  if (!nimboAuth?.key) return false;
  try {
    // An account may have several names: his networks are known by the one with which he has signed in.
    const { code, msg, success, account, ...login } = await signIn(credentials);
    // He may have signed out by now.
    if (login.userFlag !== nimboAuth.userFlag || getOwner() !== nimboAuth.account) return false;
    store.dispatch(appActions.setNimboAuth({ ...nimboAuth, ...login }));
    return true;
  } catch (error) {
    console.log('not signed in with the new password', error);
    return false;
  }
};

export const resetPassword = async (form: ResetForm): Promise<void> => {
  const { nav, app } = store.getState();
  const page = innermostRoute(nav);
  const { isBinding } = (page?.params ?? {}) as { isBinding?: boolean };
  const proxied = { method: 'POST', route: '/service/api/password/rest/reset/TELEPHONE', data: form, timeout: 8000 };
  const { forgotPassword, proxyNoKey } = Urls.nimboPath;
  const [path, body] = usesMail() ? [forgotPassword, form] : [proxyNoKey, proxied];
  const credentials = { account: form.account ?? form.tel ?? '', password: form.password };
  await settle(credentials, () => nimboPost<Reply>(path, body, {}, TIMEOUT, false));
  const isSignedIn = await renewLogin(app.nimboAuth, credentials);
  const isStillHere = page?.key === pageInFront();
  // The way back from what comes next doesn't lead to a form that is done with.
  if (isStillHere) back(page);
  if (isSignedIn || !isStillHere) return toast.showCenterTips(I18n.t('account.modPwdOk'));
  freshCredentials.keep({ ...credentials, isBinding });
  navigate('ResetPwdSucceed');
};
