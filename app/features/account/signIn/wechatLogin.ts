import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { wechat } from '#/platform/socialShare';
import { wechatFirstlogin, wechatLoginBind } from '#/services/cloud/wechat';
import { mayUseNetwork } from '../shared/mayUseNetwork';
import { refusalOf } from '../shared/refusals';

const TIP_MS = 3000;
const NOT_BOUND_CODE = 6017;
/** The last two also carry a message for the user. */
const BOUND_CODES = [0, 6020, 6023];

const showTip = (text: string) => toast.show(text, TIP_MS);

/** Returns whether WeChat is on this phone and knows the application. */
export const isWechatUsable = async (): Promise<boolean> => {
  try {
    return (await wechat.registerApp(Urls.ovraAppID)) && (await wechat.isWXAppInstalled());
  } catch {
    return false;
  }
};

/** Asks the WeChat user for permission. Returns a code that proves it to the cloud, or what to tell the user. */
export const authorise = async (purpose: string): Promise<{ code?: string; problem: string }> => {
  try {
    const { code } = await wechat.sendAuthRequest('snsapi_userinfo', purpose);
    return { code, problem: I18n.t('login.wechatAuthFail') };
  } catch {
    return { problem: I18n.t('login.wechatAuthAbnormal') };
  }
};

/**
 * Signs in as the WeChat user. If he has no account yet, opens a page that asks for his phone number and passes it to
 * `onNumber`. `isStillWaiting`: false once the user has left or signs in another way. `navMethod`: what the login
 * opens.
 */
export const logInWithWechat = async (
  isInstalled: boolean,
  onNumber: (phone: string) => void,
  isStillWaiting: () => boolean,
  navMethod?: string,
): Promise<void> => {
  trackEvent(eventRecords.evClickWechatLogin);
  if (!(await mayUseNetwork())) return;
  if (!isInstalled) return showTip(I18n.t('netShare.notInstalledWeChat'));
  const { code, problem } = await authorise('login');
  if (!code) return showTip(problem);
  const reply = await wechatFirstlogin(code, Urls.ovraAppID);
  if (!isStillWaiting()) return;
  if (reply.userInfo) store.dispatch(appActions.setUserInfo(reply.userInfo));
  else return showTip(reply.isUnanswered ? reply.msg : I18n.t('login.noWechatInfo2'));
  if (reply.code === NOT_BOUND_CODE) return navigate('CompleteAccount', { cb: onNumber });
  if (!reply.success) return showTip(refusalOf(reply));
  const { userInfo, ...login } = reply;
  store.dispatch(appActions.wechatLogin({ ...login, navMethod }));
};

/** Signs in with an account and binds the WeChat user of the last authorisation to it. */
export const bindAndLogIn = async (account: string, password: string, navMethod?: string): Promise<void> => {
  trackEvent(eventRecords.evClickWechatLoginBind);
  const { userInfo } = store.getState().app;
  if (!userInfo) return showTip(I18n.t('login.noWechatInfo1'));
  const login = await wechatLoginBind(userInfo, Urls.ovraAppID, account, password);
  if (login.code !== 0) showTip(refusalOf(login));
  if (BOUND_CODES.includes(login.code ?? -1)) store.dispatch(appActions.wechatLogin({ ...login, account, navMethod }));
};
