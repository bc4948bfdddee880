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
import { ACTIVATION_EXPIRED } from './shared/mailState';
import { AccountRefused, demandDone, messageOf, type Reply, Unclear } from './shared/refusals';
import { endLogin, handleNoLogin } from './shared/session';
import { completeLogin, type LoginReply, nameLogin, pageInFront } from './signIn/logIn';
import { logOut } from './signIn/logOut';

const TIMEOUT_MS = 10000;
const DOUBLE_TAP_MS = 500;
const TIP_MS = 4000;

type WatchOptions<P> = {
  /** Shows the screens' buttons as busy meanwhile. */
  busy?: boolean;
  /** In milliseconds. There is none after a failure, so that the user can try again at once. */
  pause?: number;
  failed?: (error: unknown, payload: P) => void;
};

/**
 * Returns a watcher that runs `work` for each action of this type. It ignores further ones while `work` runs, and for
 * `pause` milliseconds after a success.
 */
const watchAction = <P>(
  action: Pick<Creator, 'type'>,
  work: (payload: P) => unknown,
  { busy, pause, failed }: WatchOptions<P> = {},
): Watcher =>
  function* () {
    while (true) {
      const { payload }: Action<P> = yield take(action.type);
      console.log('account task', action.type);
      if (busy) store.dispatch(appActions.setFetching(true));
      let isDone = false;
      try {
        yield call(work, payload as P);
        isDone = true;
        console.log(action.type, 'done');
      } catch (error) {
        console.log(action.type, 'failed', error);
        failed?.(error, payload as P);
      }
      if (busy) store.dispatch(appActions.setFetching(false));
      if (isDone && pause) yield delay(pause);
    }
  };

/** Returns an error handler that shows the error in a dialog. The title says so if the outcome is unknown. */
const alertWith = (titleKey: string) => (error: unknown) =>
  tell(error instanceof Unclear ? 'common.notice' : titleKey, messageOf(error));

type Login = { account: string; navMethod?: string };

/** Returns a function that signs in with a password, a code, or the carrier's token. */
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

const tellLoginFailure = (error: unknown, { account }: Login) => {
  const refusal = error instanceof AccountRefused ? error.reply : {};
  if (refusal.code === ACTIVATION_EXPIRED && usesMail()) tellUnactivated(account, refusal.area);
  else alertWith('account.loginFailed')(error);
};

const logInByCode = async (payload: Login) => {
  await logInBy('/login/captcha')(payload);
  if (Constant.isHomeApp()) trackEvent(eventRecords.rspLogin);
};

const tellCodeFailure = (error: unknown, payload: Login) => {
  const isTip = error instanceof AccountRefused && !(error.reply.code === ACTIVATION_EXPIRED && usesMail());
  if (isTip) toast.showCenterTips(error.message, TIP_MS);
  else tellLoginFailure(error, payload);
};

/** For a WeChat user whom the cloud has recognised already. */
const logInByWechat = ({ navMethod, ...login }: LoginReply & { navMethod?: string }) =>
  completeLogin(login, { page: pageInFront(), navMethod, wechatUser: store.getState().app.userInfo });

/** Adds the account's name to the stored login: an earlier version may have stored it without. */
const nameStoredLogin = async () => {
  const login = store.getState().app.nimboAuth;
  if (login?.key && !login.account) await nameLogin(login);
};

/**
 * Returns a watcher that requests a code by SMS for each `action`. The field `smsMsg` of the store tells the screen the
 * result. `refusalTitle`: the title if the cloud refuses, `errorTitle`: for other errors.
 */
const watchCodeRequests = (
  action: Creator,
  request: (tel: string) => Promise<Reply>,
  refusalTitle: string,
  errorTitle: string,
) => {
  /** Empty while the request runs. */
  const setSmsState = (state: string) => store.dispatch(appActions.setSmsFetching(state));
  let form: string | undefined;
  const work = async (tel: string) => {
    form = pageInFront();
    setSmsState('');
    demandDone(await request(tel));
    setSmsState('success');
  };
  const failed = (error: unknown) => {
    setSmsState('failed');
    // No error if the user has left the form.
    if (!form || isOpen(form, store.getState().nav?.routes))
      alertWith(error instanceof AccountRefused ? refusalTitle : errorTitle)(error);
  };
  return watchAction(action, work, { pause: DOUBLE_TAP_MS, failed });
};

/**
 * Sends feedback, with the application's log. `page`: the form, which closes after sending; by default the current
 * screen.
 */
const sendFeedback = async ({ page = innermostRoute(currentNav()), ...form }: { page?: { key?: string } }) => {
  const { staId: phoneMac } = appUtil._getStaIdAndNimboAuth();
  // Not logged, because it contains the log.
  demandDone(await nimboPost<Reply>(Urls.nimboPath.feedback, { ...form, phoneMac }, {}, TIMEOUT_MS, false));
  const buttons = [{ text: I18n.t('common.confirm'), onPress: () => back(page) }];
  ask({ title: '', message: I18n.t('suggestion.feedback'), buttons, cancelable: false });
};

const HelpVideo = lazyScreen(() => import('./HelpVideo'));
let helpVideo = { close: () => {} };

/** Shows a video in a window above all screens, or closes it. */
const showHelpVideo = ({ showHelpVedioFloatWindow = false, vedioUrl = '' } = {}) => {
  helpVideo.close();
  if (!showHelpVedioFloatWindow) return;
  helpVideo = overlays.show({
    kind: 'element',
    render: (close) => createElement(HelpVideo, { url: vedioUrl, close }),
  });
};

const endExpiredLogin = () => {
  endLogin();
  handleNoLogin();
};

const loginOptions = { busy: true, pause: DOUBLE_TAP_MS, failed: tellLoginFailure };

addWatcher(
  watchAction(appActions.login, logInBy('/login/password'), loginOptions),
  watchAction(appActions.wechatLogin, logInByWechat, { ...loginOptions, failed: alertWith('account.loginFailed') }),
  watchCodeRequests(
    appActions.sendRegisterSms,
    (tel) => nimboGet(route`/sms/send/tel/${tel}`, {}, TIMEOUT_MS),
    'account.sendMsgFail',
    'account.registerFailed',
  ),
  watchCodeRequests(
    appActions.sendResetPwdSms,
    (tel) => {
      const path = route`/service/api/password/rest/captcha/${tel}/TELEPHONE`;
      const body: ProxyRequest = { method: 'GET', route: path, timeout: 8000 };
      return nimboPost(Urls.nimboPath.proxyNoKey, body, {}, TIMEOUT_MS);
    },
    'account.sendMessageFailed',
    'account.resetPasswordFailed',
  ),
  watchAction(appActions.register, register, {
    busy: true,
    pause: DOUBLE_TAP_MS,
    failed: alertWith('account.registerFailed'),
  }),
  watchAction(appActions.resetPwd, resetPassword, {
    busy: true,
    pause: DOUBLE_TAP_MS,
    failed: alertWith('account.resetPasswordFailed'),
  }),
  watchAction(appActions.suggestion, sendFeedback, { busy: true, failed: alertWith('account.feedbackFailed') }),
  watchAction(appActions.setNimboAuth, () => {}),
  watchAction(appActions.logout, logOut, { busy: true, failed: alertWith('account.exitAccountFail') }),
  watchAction(appActions.keyExpire, endExpiredLogin),
  watchAction({ type: RESTORE }, nameStoredLogin),
  watchAction(appActions.indexData, () => {}),
  watchAction(appActions.toggleHelpVedioFloatWindow, showHelpVideo),
  watchAction(appActions.oneKeyLogin, logInByCarrier, loginOptions),
  watchAction(appActions.codeLogin, logInByCode, { ...loginOptions, failed: tellCodeFailure }),
);
