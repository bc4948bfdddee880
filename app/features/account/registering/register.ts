import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import type { MailForm, Payloads, PhoneForm } from '#/core/store/payloads';
import { store } from '#/core/store/store';
import { nimboPost } from '#/services/cloud/transport';
import { wechatRegister } from '#/services/cloud/wechat';

import { freshCredentials } from '../shared/freshCredentials';
import { messageOf, type Reply } from '../shared/refusals';
import { completeLogin, type LoginReply, openAfterLogin } from '../signIn/logIn';
import { sendUntilClear, signIn } from '../signIn/sendUntilClear';

const TIMEOUT_MS = 10000;

const rememberAccount = (account: string) => {
  const { accountList = [] } = store.getState().app;
  store.dispatch(appActions.setAccountList([...new Set([account, ...accountList])].slice(0, 12)));
};

/**
 * Creates an account with a mail address, then opens the page that tells the user so. He can sign in at once, but has
 * to activate the account with the link in a mail before long.
 */
const registerByMail = async (form: MailForm) => {
  const credentials = { account: form.email, password: form.password };
  /** Empty while the request runs, then "success" or the error. */
  const setFormState = (state: string) => store.dispatch(appActions.setRegisterFetching(state));
  setFormState('');
  try {
    await sendUntilClear(credentials, () =>
      nimboPost<Reply>(Urls.nimboPath.noVerifyCodeRegister, { ...form }, {}, TIMEOUT_MS, false),
    );
  } catch (error) {
    setFormState(messageOf(error));
    throw error;
  }
  setFormState('success');
  rememberAccount(form.email);
  freshCredentials.keep(credentials);
  openAfterLogin('REGISTERED_SUCCEED');
};

/** Registers a phone number with a code, and signs in. Opens the home screen even if the user has left the form. */
const registerByPhone = async ({ userInfo, ...form }: PhoneForm) => {
  const { tel, password, captcha } = form;
  const credentials = { account: tel, password };
  const registration: LoginReply = await sendUntilClear(credentials, () =>
    userInfo
      ? wechatRegister(userInfo, Urls.ovraAppID, tel, password, captcha)
      : nimboPost<LoginReply>('/account/register/phone', form, {}, TIMEOUT_MS, false),
  );
  // The account exists, even if the answer lacks the login.
  const reply = registration.key ? registration : await signIn(credentials);
  await completeLogin({ ...reply, account: reply.account || tel }, { page: undefined, wechatUser: userInfo });
};

export const register = (payload: Payloads['register']): Promise<void> =>
  'nimboRegisterData' in payload ? registerByMail(payload.nimboRegisterData) : registerByPhone(payload);
