import { Constant } from '#/core/constants/Constant';
import { route } from '#/core/constants/paths/route';
import { Urls } from '#/core/constants/Urls';
import { backFromLogin, innermostRoute, isOpen, navigateByName, type OpenRoute, reset } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { persistor, store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getOwner } from '#/model/store/ownership';
import { push } from '#/platform/push';
import { recordAuthProfile } from '#/services/cloud/authProfile';
import { nimboGet, nimboPost } from '#/services/cloud/transport';
import type { ChatUser } from '#/services/cloud/wechat';
import { askForProfileLater } from '../profile/profileInvitation';
import { addToLogin } from '../shared/accountState';
import { demandDone, type Reply } from '../shared/refusals';
import { endLogin, forgetDetails } from '../shared/session';
import { withTries } from '../shared/withTries';
import { importMissing, knownName, namesOf, takeOverNetworks } from './ownNetworks';

export type LoginReply = Reply & NimboAuth;

/** Where a login leads. */
const targets: Record<string, OpenRoute> = {
  LOGIN: { routeName: 'Login' },
  REGISTERED_SUCCEED: { routeName: 'RegisterSucceed' },
};

const open = (navMethod = '', isSameUser = false): void => {
  // His login has run out while he was at work.
  if (isSameUser && !navMethod && backFromLogin()) return;
  reset([targets[navMethod] ?? { routeName: 'HomeTabs' }]);
  if (navMethod !== 'TRUENAME') return;
  // The quotes lie above the home, in an edition that has them.
  navigateByName('MakeSchemes', { isSecondTime: true });
  navigateByName('MSResult');
};

export const pageInFront = (): string | undefined => innermostRoute(store.getState().nav)?.key;

/**
 * Leads on from a page, without one from wherever the user is. Who has gone on to another form by then is left there, until
 * he comes back.
 */
export const leadOn = (page: string | undefined, navMethod?: string, isSameUser?: boolean): void => {
  if (!page || page === pageInFront()) return void open(navMethod, isSameUser);
  const login = store.getState().app.nimboAuth;
  const stop = store.subscribe(() => {
    const isBack = page === pageInFront();
    if (!isBack && isOpen(page, store.getState().nav?.routes) && isCurrentLogin(login)) return;
    stop();
    if (isBack && isCurrentLogin(login)) open(navMethod, isSameUser);
  });
};

/** Networks that the cloud had refused when their owner last signed out; they are tried again from here. */
const importRefused = async (login: NimboAuth) => {
  const { account = '', userFlag, key } = login;
  try {
    const path = Urls.nimboPath.getSyncErrorNetworks(userFlag, key);
    // Nobody asks for them a second time while the user stays signed in.
    const reply = await withTries(() => nimboGet<Reply & { syncerrnet?: NetworkRecord[] }>(path, {}, 5000));
    if (isCurrentLogin(login)) await importMissing(account, demandDone(reply).syncerrnet ?? []);
  } catch (error) {
    console.log('refused networks not read', error);
  }
};

/** Replies to a login may leave out the account's name, without which the user's networks would be nobody's. */
const accountOf = async ({ key, userFlag }: LoginReply): Promise<string> => {
  const known = await knownName(userFlag);
  if (known) return known;
  const body = { method: 'GET', route: Urls.nimboPath.getAccountInfo, timeout: 8000 };
  const found = demandDone(await nimboPost(route`/proxy/nimbo/key/${key}`, body, {}, 10000));
  // His flag tells him from everybody else as well. A later login that knows his name takes his networks over.
  const name = found.phone || found.userName || found.account || userFlag;
  if (!name) throw new Error(I18n.t('common.unknownError'));
  return name;
};

/** A login that an earlier version kept without the account's name gets it. */
export const nameLogin = async (login: NimboAuth): Promise<void> => {
  const account = await accountOf(login);
  if (!isCurrentLogin(login)) return;
  await takeOverNetworks(account, login.userFlag);
  addToLogin(login.key, { account });
};

type Origin = {
  /** The page on which the user asked for it. */
  page: string | undefined;
  navMethod?: string;
  /** The WeChat user who signed in this way, if one did. */
  chatUser?: ChatUser | null;
};

/** What every way of signing in ends with. What the user need not wait for follows, and ends with the login. */
export const completeLogin = async (
  { code, msg, success, ...login }: LoginReply,
  { page, navMethod, chatUser }: Origin,
): Promise<void> => {
  // The cloud would know nobody by this login, and nobody could sign out of it.
  if (!login.key) throw new Error(I18n.t('cloudCommon.noList'));
  const { userFlag } = login;
  const account = login.account || (await accountOf(login));
  login.account = account;
  const names = await namesOf(account, userFlag);
  const isReturning = !!userFlag && store.getState().app.userFlag === userFlag;
  const former = getOwner();
  const isSameUser = !!former && names.has(former);
  if (!isReturning) {
    // Nothing of somebody else is for the next one to see, nor may his synchronisation go on. His login may be one that
    // can't be read yet.
    endLogin();
    if (!isSameUser) forgetDetails();
  }
  await takeOverNetworks(account, userFlag);
  askForProfileLater(account);
  // Whoever showed his WeChat and left must not be bound to the account of the next one.
  store.dispatch(appActions.setUserInfo(chatUser ?? null));
  store.dispatch(appActions.setNimboAuth(login));
  // Nobody can sign in with that.
  if (account === userFlag)
    store.dispatch(appActions.setAccountList(store.getState().app.accountList?.filter((name) => name !== account)));
  await persistor.flush();
  // Whoever went back meanwhile would stand in the forms of the one before him.
  const isAmongOthers = former && !isSameUser && page && !isOpen(page, store.getState().nav?.routes);
  leadOn(isAmongOthers ? undefined : page, navMethod, isSameUser);
  if (!Constant.isIntlVersion()) push.setAlias({ sequence: 0, alias: account });
  void recordAuthProfile();
  if (!isReturning) void importRefused(login);
};
