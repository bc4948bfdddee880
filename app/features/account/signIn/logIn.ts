import { Constant } from '#/core/constants/Constant';
import { route } from '#/core/constants/paths/route';
import { Urls } from '#/core/constants/Urls';
import { backFromLogin, innermostRoute, isOpen, navigateByName, type OpenRoute, reset } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { persistor, store } from '#/core/store/store';
import type { ChatUser, NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getOwner } from '#/model/store/ownership';
import { push } from '#/platform/push';
import { recordAuthProfile } from '#/services/cloud/authProfile';
import type { ProxyRequest } from '#/services/cloud/cloudCall';
import { nimboGet, nimboPost } from '#/services/cloud/transport';
import { askForProfileLater } from '../profile/profileInvitation';
import { addToLogin } from '../shared/accountState';
import { demandDone, type Reply } from '../shared/refusals';
import { retryUnanswered } from '../shared/retryUnanswered';
import { endLogin, forgetDetails } from '../shared/session';
import { importMissing, knownName, namesOf, takeOverNetworks } from './ownNetworks';

export type LoginReply = Reply & NimboAuth & { success?: boolean };

/** The screens that a login can open. */
const targets: Record<string, OpenRoute> = {
  LOGIN: { routeName: 'Login' },
  REGISTERED_SUCCEED: { routeName: 'RegisterSucceed' },
};

/**
 * Opens the screen that `navMethod` names, or the home screen. After an expired login, the same user returns to where
 * he was.
 */
export const openAfterLogin = (navMethod = '', isSameUser = false): void => {
  // The user's login has expired while he was working.
  if (isSameUser && !navMethod && backFromLogin()) return;
  reset([targets[navMethod] ?? { routeName: 'HomeTabs' }]);
  if (navMethod !== 'TRUENAME') return;
  // The quotes lie above the home, in an edition that has them.
  navigateByName('MakeSchemes', { isSecondTime: true });
  navigateByName('MSResult');
};

export const pageInFront = (): string | undefined => innermostRoute(store.getState().nav)?.key;

/** Takes back the networks that the cloud had refused when the user last signed out. */
const takeBackRefused = async (login: NimboAuth) => {
  const { account = '', userFlag, key } = login;
  try {
    const path = Urls.nimboPath.getSyncErrorNetworks(userFlag, key);
    // Several attempts, because they are requested only once for each login.
    const reply = await retryUnanswered(() => nimboGet<Reply & { syncerrnet?: NetworkRecord[] }>(path, {}, 5000));
    if (isCurrentLogin(login)) await importMissing(account, demandDone(reply).syncerrnet ?? []);
  } catch (error) {
    console.log('refused networks not read', error);
  }
};

/**
 * Returns the account's name, which replies to a login may lack. Without it, the user's networks would belong to
 * nobody.
 */
const accountOf = async ({ key, userFlag }: LoginReply): Promise<string> => {
  const rememberedName = await knownName(userFlag);
  if (rememberedName) return rememberedName;
  const body: ProxyRequest = { method: 'GET', route: Urls.nimboPath.getAccountInfo, timeout: 8000 };
  const accountInfo = demandDone(await nimboPost(route`/proxy/nimbo/key/${key}`, body, {}, 10000));
  // The user's id is unique, too. A later login with his name takes over his networks.
  const name = accountInfo.phone || accountInfo.userName || accountInfo.account || userFlag;
  if (!name) throw new Error(I18n.t('common.unknownError'));
  return name;
};

/** Adds the account's name to a login that an earlier version stored without it. */
export const nameLogin = async (login: NimboAuth): Promise<void> => {
  const account = await accountOf(login);
  if (!isCurrentLogin(login)) return;
  await takeOverNetworks(account, login.userFlag);
  addToLogin(login.key, { account });
};

type LoginOrigin = {
  /** The page on which the user signed in. */
  page: string | undefined;
  navMethod?: string;
  /** The WeChat user, if he signed in that way. */
  wechatUser?: ChatUser | null;
};

/**
 * Completes every kind of login: stores it, gives the user his networks, removes the data of another user, and opens
 * the next screen. `page`: where the user signed in; he may have gone back since. Work that he needn't wait for follows
 * in the background.
 */
export const completeLogin = async (
  { code, msg, success, ...login }: LoginReply,
  { page, navMethod, wechatUser }: LoginOrigin,
): Promise<void> => {
  // A login without a key can be neither used nor ended.
  if (!login.key) throw new Error(I18n.t('cloudCommon.noList'));
  const { userFlag } = login;
  const account = login.account || (await accountOf(login));
  login.account = account;
  const ownNames = await namesOf(account, userFlag);
  const isSignedInAlready = !!userFlag && store.getState().app.userFlag === userFlag;
  // After an expired login, the data on the phone still belongs to its user.
  const formerAccount = getOwner();
  const isSameUser = !!formerAccount && ownNames.has(formerAccount);
  if (!isSignedInAlready) {
    // The next user must not see another one's data, nor may a synchronisation of the former login go on.
    endLogin();
    if (!isSameUser) forgetDetails();
  }
  await takeOverNetworks(account, userFlag);
  askForProfileLater(account);
  // A WeChat user who has left must not be bound to the next account.
  store.dispatch(appActions.setUserInfo(wechatUser ?? null));
  store.dispatch(appActions.setNimboAuth(login));
  // Without a name, the login has the user's id (`userFlag`) as its account. Nobody can sign in with that.
  if (account === userFlag)
    store.dispatch(appActions.setAccountList(store.getState().app.accountList?.filter((name) => name !== account)));
  await persistor.flush();
  // A user who has gone back may be working there, but not in forms of the former user.
  const hasGoneBack = page && !isOpen(page, store.getState().nav?.routes);
  if (!hasGoneBack || (formerAccount && !isSameUser)) openAfterLogin(navMethod, isSameUser);
  if (!Constant.isIntlVersion()) push.setAlias({ sequence: 0, alias: account });
  void recordAuthProfile();
  if (!isSignedInAlready) void takeBackRefused(login);
};
