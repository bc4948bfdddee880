import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { nimboPost } from '#/services/cloud/transport';
import { type ChatUser, wechatRegister } from '#/services/cloud/wechat';
import { usesMail } from '../shared/accountRules';
import { freshCredentials } from '../shared/freshCredentials';
import { messageOf, type Reply } from '../shared/refusals';
import { completeLogin, type LoginReply, leadOn } from '../signIn/logIn';
import { settle, signIn } from '../signIn/settle';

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
  const credentials = { account: tel, password };
  const registered: LoginReply = await settle(credentials, () =>
    userInfo
      ? wechatRegister(userInfo, Urls.ovraAppID, tel, password, captcha)
      : nimboPost<LoginReply>('/account/register/phone', form, {}, TIMEOUT, false),
  );
  // The account is there, also if the answer lacks its login.
  const reply = registered.key ? registered : await signIn(credentials);
  await completeLogin({ ...reply, account: reply.account || tel }, { page: undefined, chatUser: userInfo });
};

export const register = (payload: { nimboRegisterData: MailForm } & PhoneForm): Promise<void> =>
  usesMail() ? registerByMail(payload.nimboRegisterData) : registerByPhone(payload);
