import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { back, innermostRoute, navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { getOwner } from '#/model/store/ownership';
import type { ProxyRequest } from '#/services/cloud/cloudCall';
import { nimboPost } from '#/services/cloud/transport';
import { usesMail } from '../shared/accountRules';
import { type Credentials, freshCredentials } from '../shared/freshCredentials';
import type { Reply } from '../shared/refusals';
import { pageInFront } from '../signIn/logIn';
import { sendUntilClear, signIn } from '../signIn/sendUntilClear';

const TIMEOUT_MS = 10000;

/** Domestic forms name the account `tel`. */
type ResetFields = { account?: string; tel?: string; password: string; captcha: string };

/**
 * Signs in again after the password has changed, because the cloud then ends all logins of the account. Returns whether
 * that has worked.
 */
const renewLogin = async (nimboAuth: NimboAuth | null | undefined, credentials: Credentials): Promise<boolean> => {
  if (!nimboAuth?.key) return false;
  try {
    // Keeps the name of the first login: it marks the user's networks.
    const { code, msg, success, account, ...login } = await signIn(credentials);
    // The user may have signed out by now.
    if (!login.key || login.userFlag !== nimboAuth.userFlag || getOwner() !== nimboAuth.account) return false;
    store.dispatch(appActions.setNimboAuth({ ...nimboAuth, ...login }));
    return true;
  } catch (error) {
    console.log('not signed in with the new password', error);
    return false;
  }
};

/**
 * Sends the new password with the code. Then closes the form, and renews the user's login. If he wasn't signed in,
 * opens the page on which he can do so at one tap.
 */
export const resetPassword = async (form: ResetFields): Promise<void> => {
  const { nav, app } = store.getState();
  const page = innermostRoute(nav);
  // The user came from a login with WeChat, which is to be linked to this account.
  const { isBinding } = (page?.params ?? {}) as { isBinding?: boolean };
  const proxyRequest: ProxyRequest = {
    method: 'POST',
    route: '/service/api/password/rest/reset/TELEPHONE',
    data: form,
    timeout: 8000,
  };
  const { forgotPassword, proxyNoKey } = Urls.nimboPath;
  const [path, body] = usesMail() ? [forgotPassword, form] : [proxyNoKey, proxyRequest];
  const credentials = { account: form.account ?? form.tel ?? '', password: form.password };
  await sendUntilClear(credentials, () => nimboPost<Reply>(path, body, {}, TIMEOUT_MS, false));
  const isSignedIn = await renewLogin(app.nimboAuth, credentials);
  const isFormInFront = page?.key === pageInFront();
  // Closes the form, so that nothing leads back to it.
  if (isFormInFront) back(page);
  if (isSignedIn || !isFormInFront) return toast.showCenterTips(I18n.t('account.modPwdOk'));
  freshCredentials.keep({ ...credentials, isBinding });
  navigate('ResetPwdSucceed');
};
