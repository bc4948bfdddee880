import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import type { MailForm, Payloads, PhoneForm } from '#/core/store/payloads';
import { store } from '#/core/store/store';
import { nimboPost } from '#/services/cloud/transport';
import { wechatRegister } from '#/services/cloud/wechat';

import { freshCredentials } from '../shared/freshCredentials';
import { messageOf, type Reply } from '../shared/refusals';
import { completeLogin, type LoginReply, leadOn } from '../signIn/logIn';
import { settle, signIn } from '../signIn/settle';

const TIMEOUT_MS = 10000;

const rememberAccount = (account: string) => {
  const { accountList = [] } = store.getState().app;
  store.dispatch(appActions.setAccountList([...new Set([account, ...accountList])].slice(0, 12)));
};

/** Registers a mail address. The account works at once, and is activated by a link in the mail. */
const registerByMail = async (form: MailForm) => {
  const credentials = { account: form.email, password: form.password };
  const note = (state: string) => store.dispatch(appActions.setRegisterFetching(state));
  note('');
  try {
    await settle(credentials, () =>
      nimboPost<Reply>(Urls.nimboPath.noVerifyCodeRegister, { ...form }, {}, TIMEOUT_MS, false),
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

/** Registers a phone number with a code, and signs in. Opens the home screen even if the user has left the form. */
const registerByPhone = async ({ userInfo, ...form }: PhoneForm) => {
  const { tel, password, captcha } = form;
  const credentials = { account: tel, password };
  const registered: LoginReply = await settle(credentials, () =>
    userInfo
      ? wechatRegister(userInfo, Urls.ovraAppID, tel, password, captcha)
      : nimboPost<LoginReply>('/account/register/phone', form, {}, TIMEOUT_MS, false),
  );
  // The account exists, even if the answer lacks the login.
  const reply = registered.key ? registered : await signIn(credentials);
  await completeLogin({ ...reply, account: reply.account || tel }, { page: undefined, chatUser: userInfo });
};

export const register = (payload: Payloads['register']): Promise<void> =>
  'nimboRegisterData' in payload ? registerByMail(payload.nimboRegisterData) : registerByPhone(payload);
