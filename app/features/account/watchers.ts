import { createElement } from 'react';
import { call, delay, take } from 'redux-saga/effects';
import { ask } from '#/components/overlay/ask';
import { Loading } from '#/components/overlay/Loading';
import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { route } from '#/core/constants/paths/route';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { toast } from '#/core/helpers/toast';
import { lazyScreen } from '#/core/lazyScreen';
import { back, currentNav, innermostRoute, isOpen } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { RESTORE } from '#/core/storage/keepSlices';
import { type Action, appActions, type Creator } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { addWatcher, type Watcher } from '#/core/store/watchers';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { ProxyRequest } from '#/services/cloud/cloudCall';
import { nimboGet, nimboPost } from '#/services/cloud/transport';
import { resetPassword } from './passwords/resetPassword';
import { register } from './registering/register';
import { usesMail } from './shared/accountRules';
import { tellUnactivated } from './shared/activation';
import { AccountRefused, demandDone, messageOf, type Reply, Unclear } from './shared/refusals';
import { endLogin, handleNoLogin } from './shared/session';
import { completeLogin, type LoginReply, leadOn, nameLogin, pageInFront } from './signIn/logIn';
import { logOut } from './signIn/logOut';

const TIMEOUT_MS = 10000;
const DOUBLE_TAP_MS = 500;
const TIP_MS = 4000;

type Rule<P> = {
  /** Shows the screens' buttons as busy meanwhile. */
  busy?: boolean;
  /** Only after success, so that a failed attempt can be repeated at once. */
  pause?: number;
  failed?: (error: unknown, payload: P) => void;
};

/** Runs `work` for each action of this type. Ignores further ones while it runs. */
const on = <P>(
  action: Pick<Creator, 'type'>,
  work: (payload: P) => unknown,
  { busy, pause, failed }: Rule<P> = {},
): Watcher =>
  function* () {
    while (true) {
      const { payload }: Action<P> = yield take(action.type);
      console.log('account task', action.type);
      if (busy) store.dispatch(appActions.setFetching(true));
      let done = false;
      try {
        yield call(work, payload as P);
        done = true;
        console.log(action.type, 'done');
      } catch (error) {
        console.log(action.type, 'failed', error);
        failed?.(error, payload as P);
      }
      if (busy) store.dispatch(appActions.setFetching(false));
      if (done && pause) yield delay(pause);
    }
  };

const alert = (titleKey: string) => (error: unknown) =>
  tell(error instanceof Unclear ? 'common.notice' : titleKey, messageOf(error));

type Login = { account: string; navMethod?: string };

/** Signs in with a password, a code, or the carrier's token. */
const logInBy =
  (path: string) =>
  async ({ navMethod, ...payload }: Login): Promise<void> => {
    const page = pageInFront();
    const reply = demandDone(await nimboPost<LoginReply>(path, payload, {}, TIMEOUT_MS, false));
    await completeLogin({ ...reply, account: reply.account || payload.account }, { page, navMethod });
  };

/** The carrier's page has closed, and the screen below it may be any, so this shows that the login goes on. */
const logInByCarrier = async (payload: Login) => {
  Loading.show({ text: I18n.t('common.pleaseWait2') });
  try {
    await logInBy('/login/onekey')(payload);
  } finally {
    Loading.hide();
  }
};

const loginFailed = (error: unknown, { account }: Login) => {
  const refusal = error instanceof AccountRefused ? error.reply : {};
  if (refusal.code === 1070 && usesMail()) tellUnactivated(account, refusal.area);
  else alert('account.loginFailed')(error);
};

const logInByCode = async (payload: Login) => {
  await logInBy('/login/captcha')(payload);
  if (Constant.isHomeApp()) trackEvent(eventRecords.rspLogin);
};

const codeFailed = (error: unknown, payload: Login) => {
  const isTip = error instanceof AccountRefused && !(error.reply.code === 1070 && usesMail());
  if (isTip) toast.showCenterTips(error.message, TIP_MS);
  else loginFailed(error, payload);
};

/** For a WeChat user whom the cloud has recognised already. */
const logInByWechat = ({ navMethod, ...login }: LoginReply & { navMethod?: string }) =>
  completeLogin(login, { page: pageInFront(), navMethod, chatUser: store.getState().app.userInfo });

/** Runs when the stored login has been read, perhaps only after the start. Closes the login screen if it is open. */
const resume = async () => {
  const { app, nav } = store.getState();
  const login = app.nimboAuth;
  if (!login?.key) return;
  if (!app.fetching && innermostRoute(nav)?.routeName === 'Login') leadOn(pageInFront());
  if (!login.account) await nameLogin(login);
};

/** Asks for a code by SMS. `smsMsg` tells the screen the result. */
const smsTask = (action: Creator, request: (tel: string) => Promise<Reply>, refused: string, broken: string) => {
  const note = (state: string) => store.dispatch(appActions.setSmsFetching(state));
  let form: string | undefined;
  const work = async (tel: string) => {
    form = pageInFront();
    note('');
    demandDone(await request(tel));
    note('success');
  };
  const failed = (error: unknown) => {
    note('failed');
    // No error if the user has left the form.
    if (!form || isOpen(form, store.getState().nav?.routes))
      alert(error instanceof AccountRefused ? refused : broken)(error);
  };
  return on(action, work, { pause: DOUBLE_TAP_MS, failed });
};

/** `page`: the feedback form, which closes after sending; by default the current screen. */
const sendFeedback = async ({ page = innermostRoute(currentNav()), ...form }: { page?: { key?: string } }) => {
  const { staId: phoneMac } = appUtil._getStaIdAndNimboAuth();
  // Not logged, because it contains the log.
  demandDone(await nimboPost<Reply>(Urls.nimboPath.feedback, { ...form, phoneMac }, {}, TIMEOUT_MS, false));
  const buttons = [{ text: I18n.t('common.confirm'), onPress: () => back(page) }];
  ask({ title: '', message: I18n.t('suggestion.feedback'), buttons, cancelable: false });
};

const HelpVideo = lazyScreen(() => import('./HelpVideo'));
let helpVideo = { close: () => {} };

const showHelpVideo = ({ showHelpVedioFloatWindow = false, vedioUrl = '' } = {}) => {
  helpVideo.close();
  if (!showHelpVedioFloatWindow) return;
  helpVideo = overlays.show({
    kind: 'element',
    render: (close) => createElement(HelpVideo, { url: vedioUrl, close }),
  });
};

const expire = () => {
  endLogin();
  handleNoLogin();
};

const login = { busy: true, pause: DOUBLE_TAP_MS, failed: loginFailed };

addWatcher(
  on(appActions.login, logInBy('/login/password'), login),
  on(appActions.wechatLogin, logInByWechat, { ...login, failed: alert('account.loginFailed') }),
  smsTask(
    appActions.sendRegisterSms,
    (tel) => nimboGet(route`/sms/send/tel/${tel}`, {}, TIMEOUT_MS),
    'account.sendMsgFail',
    'account.registerFailed',
  ),
  smsTask(
    appActions.sendResetPwdSms,
    (tel) => {
      const path = route`/service/api/password/rest/captcha/${tel}/TELEPHONE`;
      const body: ProxyRequest = { method: 'GET', route: path, timeout: 8000 };
      return nimboPost(Urls.nimboPath.proxyNoKey, body, {}, TIMEOUT_MS);
    },
    'account.sendMessageFailed',
    'account.resetPasswordFailed',
  ),
  on(appActions.register, register, { busy: true, pause: DOUBLE_TAP_MS, failed: alert('account.registerFailed') }),
  on(appActions.resetPwd, resetPassword, {
    busy: true,
    pause: DOUBLE_TAP_MS,
    failed: alert('account.resetPasswordFailed'),
  }),
  on(appActions.suggestion, sendFeedback, { busy: true, failed: alert('account.feedbackFailed') }),
  on(appActions.setNimboAuth, () => {}),
  on(appActions.logout, logOut, { busy: true, failed: alert('account.exitAccountFail') }),
  on(appActions.keyExpire, expire),
  on({ type: RESTORE }, resume),
  on(appActions.indexData, () => {}),
  on(appActions.toggleHelpVedioFloatWindow, showHelpVideo),
  on(appActions.oneKeyLogin, logInByCarrier, login),
  on(appActions.codeLogin, logInByCode, { ...login, failed: codeFailed }),
);
