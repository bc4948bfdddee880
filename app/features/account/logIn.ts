import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { reset } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { persistor, store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { push } from '#/platform/push';
import { recordAuthProfile } from '#/services/cloud/authProfile';
import { nimboGet } from '#/services/cloud/transport';
import type { ChatUser } from '#/services/cloud/wechat';
import { importMissing, takeOverNetworks } from './ownNetworks';
import { accepted, type Reply } from './refusals';
import { endLogin, forgetDetails } from './session';
import { withTries } from './withTries';

export type LoginReply = Reply & NimboAuth;

/** Where a login leads. The last screen is shown, the others lie below it. */
const targets: Record<string, { routeName: string; params?: object }[]> = {
  TRUENAME: [
    { routeName: 'HomeTabs' },
    { routeName: 'MakeSchemes', params: { isSecondTime: true } },
    { routeName: 'MSResult' },
  ],
  LOGIN: [{ routeName: 'Login' }],
  REGISTERED_SUCCEED: [{ routeName: 'RegisterSucceed' }],
};

export const leadOn = (navMethod = ''): void => reset(targets[navMethod] ?? [{ routeName: 'HomeTabs' }]);

/** Networks that the cloud had refused when their owner last signed out; they are tried again from here. */
const importRefused = async ({ account = '', userFlag, key }: NimboAuth) => {
  try {
    const path = Urls.nimboPath.getSyncErrorNetworks(userFlag, key);
    // Nobody asks for them a second time while the user stays signed in.
    const reply = await withTries(() => nimboGet<Reply & { syncerrnet?: NetworkRecord[] }>(path, {}, 5000));
    await importMissing(account, accepted(reply).syncerrnet ?? []);
  } catch (error) {
    console.log('refused networks not read', error);
  }
};

/** What every way of signing in ends with. `chatUser`: the WeChat user who signed in this way, if one did. */
export const completeLogin = async (
  { code, msg, success, ...login }: LoginReply,
  navMethod?: string,
  chatUser?: ChatUser | null,
): Promise<void> => {
  const { account = '', userFlag } = login;
  const { app } = store.getState();
  const isReturning = !!userFlag && app.userFlag === userFlag;
  if (!isReturning) {
    // Nothing of somebody else is for the next one to see, nor may his synchronisation go on.
    if (app.nimboAuth) endLogin();
    forgetDetails();
  }
  await takeOverNetworks(account, userFlag);
  if (!isReturning) await importRefused(login);
  // Whoever showed his WeChat and left must not be bound to the account of the next one.
  store.dispatch(appActions.setUserInfo(chatUser ?? null));
  store.dispatch(appActions.setNimboAuth(login));
  if (!Constant.isIntlVersion()) push.setAlias({ sequence: 0, alias: account });
  await recordAuthProfile();
  await persistor.flush();
  leadOn(navMethod);
};
