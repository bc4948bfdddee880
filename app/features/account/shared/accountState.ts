import { route } from '#/core/constants/paths/route';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { getAppVersion, platformName } from '#/platform/phone';
import type { AppFields } from '#/services/cloud/appPlatform';
import type { ProxyRequest } from '#/services/cloud/cloudCall';
import { nimbo4Post, nimboPost } from '#/services/cloud/transport';
import { endUnactivated } from './activation';
import { ACTIVATION_DUE, ACTIVATION_EXPIRED } from './mailState';

const DAY_MS = 24 * 3600000;

/** Returns the whole days until then, or 0 if the moment has passed or is unknown. */
export const daysUntil = (moment = 0): number => Math.max(0, Math.floor((moment - Date.now()) / DAY_MS));

/**
 * Says that the account isn't activated, and how long it still works without that. `expiredTime`: when it ends; 0 or
 * absent if that is unknown.
 */
export const activationText = (expiredTime?: number): string => {
  if (!expiredTime) return I18n.t('account.notActivatedYet');
  const num = daysUntil(expiredTime);
  return num ? I18n.t('account.notActivateTip', { num }) : I18n.t('account.notActivatedLast');
};

type AccountState = { code: number; msg?: string; area?: string; expiredDate?: number; remainDay?: number };

/** Adds data to the login with this key. Another login may have followed while the cloud answered. */
export const addToLogin = (key: string | undefined, newFields: Partial<NimboAuth>) => {
  const { nimboAuth } = store.getState().app;
  if (nimboAuth && nimboAuth.key === key) store.dispatch(appActions.setNimboAuth({ ...nimboAuth, ...newFields }));
};

/**
 * Asks the cloud about the current login, at the address that `request` returns. Passes the reply and the login's key
 * to `onReply`, and returns the reply. Never throws: without a login or an answer, the returned `code` is -1.
 */
const askAboutLogin = async (
  request: (login: NimboAuth) => string,
  onReply: (reply: AccountState, key?: string) => void,
) => {
  const login = store.getState().app.nimboAuth;
  if (!login) return { code: -1, msg: 'no login' };
  try {
    const body: ProxyRequest = { method: 'GET', route: request(login), timeout: 12000 };
    const reply = await nimboPost<AccountState>(Urls.nimboPath.proxy, body, {}, 12000);
    onReply(reply, login.key);
    return reply;
  } catch (error) {
    console.log('the account state could not be read', error);
    return { code: -1, msg: 'get data failed.' };
  }
};

/**
 * Reads whether the account is activated, and how many days it still works without that. Ends the login if there are
 * none left.
 */
export const getUserActivateState = (): Promise<AccountState> =>
  askAboutLogin(
    ({ account }) =>
      route`/service/api/internationalRegister/check/activation/state?account=${account ?? ''}&access_token=`,
    (reply, key) => {
      if (reply.code === ACTIVATION_EXPIRED) {
        endUnactivated(key, reply.area);
      } else if (reply.code === ACTIVATION_DUE) {
        const { expiredDate } = reply;
        reply.remainDay = daysUntil(expiredDate);
        addToLogin(key, {
          isActivate: false,
          remainDay: reply.remainDay,
          ...(expiredDate ? ({ expiredTime: expiredDate } satisfies Partial<NimboAuth>) : {}),
        });
      } else {
        addToLogin(key, { isActivate: true, expiredTime: 0 });
      }
    },
  );

/** Reads whether the account may create projects in the cloud. */
export const getCreateGroupPermissions = (): Promise<AccountState> =>
  askAboutLogin(
    () => Urls.nimboPath.getCreateGroupPermissions,
    ({ code }, key) => addToLogin(key, { permitCreateGroup: code !== 27 }),
  );

/** Renews what the account may do. */
export const getUserAccountInfo = async (): Promise<void> => {
  await getUserActivateState();
  await getCreateGroupPermissions();
};

type Notice = Record<'noticeType' | 'title' | 'content' | 'name' | 'url' | 'openMode' | 'img', string> & {
  index: number;
};

const NO_NOTICE = {
  id: -1,
  noticeType: '',
  title: '',
  content: '',
  linkText: '',
  linkUrl: '',
  openMode: '',
  img: '',
  show: false,
};

/** Returns what the store keeps of the first notice. */
const noticeFrom = (notice: Notice | undefined) => {
  if (!notice) return NO_NOTICE;
  const { index, name, url, noticeType, title, content, openMode, img } = notice;
  const stored = store.getState().userCenter.publishContent;
  // A notice that the user has closed stays closed.
  const show = stored.id === index ? stored.show : true;
  return { id: index, noticeType, title, content, linkText: name, linkUrl: url, openMode, img, show };
};

/** Renews the banners and the notice on the user's own page. */
export const getAppUserCenterHome = async (): Promise<void> => {
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  if (!nimboAuth) return;
  const { userFlag, key, account: accountId } = nimboAuth;
  try {
    const reply = await nimbo4Post(Urls.nimbo4Path.getAppUserCenterHomeUrl(userFlag ?? '', key ?? ''), {
      appVersion: getAppVersion(),
      userFlag,
      accountId,
      staOs: platformName,
      staId,
    } satisfies AppFields);
    if (reply.code !== 0 || store.getState().app.nimboAuth?.key !== key) return;
    if (reply.banners) store.dispatch(appActions.setBannerList(reply.banners));
    if (reply.notice) store.dispatch(appActions.setPublishContent(noticeFrom(reply.notice.list?.[0])));
  } catch (error) {
    console.log('the user page could not be read', error);
  }
};
