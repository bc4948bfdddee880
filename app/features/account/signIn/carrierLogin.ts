import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { navigateByName } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { oneKeyLogin } from '#/platform/oneKeyLogin';
import { platformName } from '#/platform/phone';
import { usesMail } from '../shared/accountRules';

const READY_CODE = 8000;
const TOKEN_GIVEN_CODE = 6000;
/** The number of the button that closes the page. The others lead to another way to sign in. */
const CLOSE_BUTTON = -1;

/** The look of the carrier's login page. Chinese only, like the networks on which it works. */
const carrierPage = () => ({
  privacyOne: ['朗拓注册协议', Urls.privacyUrl],
  logoImage: 'logo_home',
  sloganTextColor: Colors.text3,
  loginBtnText: '一键登录/注册',
  loginBtnTextSize: 16,
  loginBtnTextColor: Colors.bg3,
  loginBtnNormalImage: 'home_login_normal',
  loginBtnDisabledImage: 'home_login_disable',
  loginBtnSelectedImage: 'home_login_highlight',
  checkBoxHidden: false,
  privacyState: false,
  privacyColor: [Colors.text3, Colors.primary5],
  privacyWebNavColor: Colors.primary5,
  navTitile: '朗拓明岚一键登录',
  PrivacyText: ['登录代表您已阅读并同意《', '》和《', '', '》'],
});

/** Lets the carrier read the phone's number in advance. */
export const preLogin = async (): Promise<void> => {
  if (usesMail()) return;
  try {
    const { code } = await oneKeyLogin.preLogin(5000);
    console.log('carrier login prepared', code);
  } catch (error) {
    console.log('carrier login not prepared', error);
  }
};

/** Prepares the login by the carrier when the application starts. */
export const initOneLogin = async (): Promise<void> => {
  if (usesMail()) return;
  if (__DEV__) oneKeyLogin.setDebugMode(true);
  try {
    const { code } = await oneKeyLogin.init();
    if (code === READY_CODE && !store.getState().app.nimboAuth) await preLogin();
  } catch (error) {
    console.log('carrier login not available', error);
  }
};

/** The carrier's page is open, or about to be. */
let isUnderWay = false;

/** Opens the carrier's login page, and returns its result once it closes. */
const openCarrierPage = async (): Promise<{ code: number; content?: string }> => {
  try {
    return (await oneKeyLogin.checkVerifyEnable()) ? await oneKeyLogin.loginAuth(carrierPage()) : { code: -1 };
  } catch (error) {
    console.log('carrier login failed', error);
    return { code: -1 };
  }
};

/**
 * Signs in with the number of the phone's SIM card, on a page of the carrier. Opens the screen `routeName` instead if
 * the carrier can't do this or the user wants another way, and the usual login if accounts have mail addresses.
 * `isBase`: he was on a tab that needs a login, so on Android closing the page leads back to the home screen.
 */
export const loginAuth = async (
  _navigation: unknown,
  routeName: string,
  params?: { isBase?: boolean },
): Promise<void> => {
  // Carriers can't sign in mail addresses.
  if (usesMail()) return void navigateByName('Login');
  if (isUnderWay) return;
  isUnderWay = true;
  const isAndroid = platformName === 'android';
  let hasUserLeft = false;
  const listener = oneKeyLogin.addLoginListener((event) => {
    listener.remove();
    isUnderWay = false;
    hasUserLeft = true;
    if (event.loginBtn !== CLOSE_BUTTON) navigateByName(routeName, isAndroid ? { ...event, ...params } : event);
    else if (isAndroid && params?.isBase) store.dispatch(appActions.resetToHome());
  });
  const { code, content = '' } = await openCarrierPage();
  listener.remove();
  isUnderWay = false;
  // The listener has already handled the button that closed the page.
  if (hasUserLeft) return;
  if (code !== TOKEN_GIVEN_CODE) return void navigateByName(routeName, params);
  const token = encodeURIComponent(content);
  store.dispatch(appActions.oneKeyLogin({ appName: Urls.ovraOneKeyAppName, token, navMethod: '' }));
};
