import { Constant } from '#/core/constants/Constant';
import { appEvents } from '#/core/events';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { endProcess, uploadPerfProcesses } from '#/core/telemetry/perf';
import { getAppUserCenterHome, getUserAccountInfo } from '#/features/account';
import { getProviderMember, getTeamMemberSelf, uploadWechatInfo } from '#/features/company';
import { getGlobleNoticeNums, readMessageClasses, readNotices } from '#/features/notices';
import { noticeRecvShareNetwork } from '#/model/share/noticeRecvShareNetwork';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncSceneConfig } from '#/model/sync/syncSceneConfig';
import { getAppVersion } from '#/platform/phone';
import { checkCustomerBindProviderAuth } from '#/services/cloud/customerBind';
import { gethomeData, getIntegralNums } from '#/services/cloud/homeContent';
import { getSchemeCenter } from '#/services/cloud/schemes';
import { fetchWifiUrl } from '#/services/cloud/wifiUrl';

/** What can be refreshed. Each function stores its result itself. */
const calls = {
  notices: getGlobleNoticeNums,
  networks: () => syncNetworks(),
  homeData: gethomeData,
  scenes: syncSceneConfig,
  perf: uploadPerfProcesses,
  wifiUrl: () => fetchWifiUrl(getAppVersion()),
  provider: getProviderMember,
  team: getTeamMemberSelf,
  customerBind: checkCustomerBindProviderAuth,
  account: getUserAccountInfo,
  schemes: getSchemeCenter,
  userCenter: getAppUserCenterHome,
  points: getIntegralNums,
  wechat: uploadWechatInfo,
} satisfies Record<string, () => Promise<unknown>>;

type Call = keyof typeof calls;

const homeTab: Call[] = ['notices', 'networks', 'homeData', 'scenes', 'perf', 'wifiUrl', 'provider', 'team'];
const diagnosis: Call[] = ['networks', 'scenes'];
const cloudTab: Call[] = ['notices', 'homeData', 'customerBind', 'team', 'account', 'provider'];
const userCenter: Call[] = ['notices', 'points', 'homeData', 'provider', 'team', 'customerBind', 'userCenter'];

/** What a page shows besides its own data, by edition. */
const pages: Record<'intl' | 'default' | 'home', Record<string, Call[]>> = {
  intl: {
    Home: [...homeTab, 'account'],
    Project: [...homeTab, 'customerBind', 'account'],
    UserCenter: cloudTab,
    Discovery: cloudTab,
    Scheme: cloudTab,
    Create: cloudTab,
    DiagnosisInfoListAll: diagnosis,
  },
  default: {
    Home: [...homeTab, 'schemes', 'customerBind', 'userCenter'],
    Project: [...homeTab, 'schemes', 'customerBind', 'wechat', 'userCenter'],
    UserCenter: userCenter,
    DiagnosisInfoListAll: diagnosis,
  },
  home: {
    Home: ['notices', 'networks', 'homeData', 'wifiUrl', 'provider'],
    Project: ['networks', 'homeData', 'scenes', 'perf', 'wifiUrl'],
    UserCenter: userCenter,
    DiagnosisInfoListAll: diagnosis,
  },
};

const runningCalls = new Set<string>();

/** Starts the call, unless it is running for the same login. A failure is only logged. */
const startCall = async (name: Call) => {
  const runKey = `${name} ${store.getState().app.nimboAuth?.key}`;
  if (runningCalls.has(runKey)) return;
  runningCalls.add(runKey);
  try {
    await calls[name]();
  } catch (error) {
    console.log('refresh failed', name, error);
  } finally {
    runningCalls.delete(runKey);
  }
};

/** Marks the store as fetching until `load` has ended. */
const whileFetching = async (load: () => Promise<void>) => {
  store.dispatch(appActions.setFetching(true));
  try {
    await load();
  } catch (error) {
    console.log('notices not read', error);
  } finally {
    store.dispatch(appActions.setFetching(false));
  }
};

const isHome = (page: string | undefined) => page === 'Home' || page === 'Project';

/** The login for which the clipboard has been read since the application came to the front. */
let clipboardReadFor: string | undefined;

/** Looks for a shared network on the clipboard, once: an iPhone asks the user each time. */
const lookForSharedNetwork = async () => {
  // In the home editions the page does this itself.
  if (Constant.isHomeApp()) return;
  const { key = '' } = store.getState().app.nimboAuth ?? {};
  if (clipboardReadFor === key) return;
  clipboardReadFor = key;
  await noticeRecvShareNetwork();
};

/**
 * Runs when the application comes to the front. The clipboard may have changed, and the user may have followed the
 * link that activates his account.
 */
export const onFront = (page: string | undefined) => {
  clipboardReadFor = undefined;
  if (isHome(page)) void lookForSharedNetwork();
  else void refreshPage(page);
  if (Constant.isIntlVersion() && store.getState().app.nimboAuth?.isActivate === false) void startCall('account');
};

/**
 * Reads again what a page shows besides its own data, such as notices or the user's account. On the home page, also
 * looks on the clipboard for a network that was shared with the user, and then announces that a questionnaire may be
 * shown. `page`: the name of the page in front.
 */
export const refreshPage = async (page: string | undefined) => {
  if (page === 'ExampleNoticeCenter') {
    return whileFetching(() => readNotices(false));
  }
  if (page === 'MsgLargeClassList') {
    return whileFetching(readMessageClasses);
  }
  const installerEdition = Constant.isIntlVersion() ? 'intl' : 'default';
  const edition = Constant.isHomeApp() ? 'home' : installerEdition;
  const callNames = pages[edition][page ?? ''];
  if (!callNames) return;
  if (isHome(page)) endProcess();
  // Don't wait for the clipboard first: the phone may ask the user about it.
  await Promise.all([isHome(page) && lookForSharedNetwork(), ...callNames.map(startCall)]);
  if (isHome(page)) appEvents.emit('modal_questionnaire', { tabPage: 0 });
};
