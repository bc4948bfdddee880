import type { NavState } from '#/core/navigation';
import type { Action, ActionType } from './actions';
import { parseShareMessage } from './shareMessage';
import type { AppSlice, NimboAuth, StoreState } from './types';

// biome-ignore lint/suspicious/noExplicitAny: each action brings what its slice stores
type Payload = any;
type Change<S> = keyof S | ((state: S, payload: Payload) => Partial<S>);
type Changes<S> = { [T in ActionType]?: Change<S> };

/**
 * Makes a slice from its initial state and a table of actions. An action has either the name of the field that takes
 * its payload, or a function that returns the changed fields.
 */
const slice =
  <S extends object>(initial: S, changes: Changes<S>) =>
  (state: S = initial, { type, payload }: Action<Payload>): S => {
    const change = changes[type as ActionType];
    if (!change) return state;
    return { ...state, ...(typeof change === 'function' ? change(state, payload) : { [change]: payload }) };
  };

const listCopy = (list: Payload) => (Array.isArray(list) ? [...list] : list);

const deepCopy = <T>(value: T): T => {
  if (Array.isArray(value)) return value.map(deepCopy) as T;
  if (value === null || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, deepCopy(field)])) as T;
};

const MAX_ACCOUNTS = 12;

const logIn = (state: AppSlice, auth: NimboAuth): Partial<AppSlice> => {
  const allAccounts = new Set([auth.account as string, ...(state.accountList ?? [])]);
  const accountList = [...allAccounts].slice(0, MAX_ACCOUNTS);
  if (auth.account === '') return { accountList, nimboAuth: null, account: '' };
  if (auth.userFlag && typeof auth.userFlag === 'string' && typeof auth.account === 'string') {
    return { accountList, nimboAuth: auth, userFlag: auth.userFlag, account: auth.account, owner: auth.account };
  }
  return { accountList, nimboAuth: auth };
};

const app = slice<AppSlice>(
  {},
  {
    setNimboAuth: logIn,
    setAccountList: (_, list) => {
      if (!Array.isArray(list)) return {};
      const accounts = [...new Set(list)];
      return {
        accountList: accounts.length > MAX_ACCOUNTS ? accounts.filter((account) => account !== list[0]) : accounts,
      };
    },
    setDefaultTenant: (_, tenant) => {
      if (typeof tenant?.id !== 'number') return {};
      const { id, ovraParentGroupId } = tenant;
      return {
        defaultTenantId: id,
        ...(typeof ovraParentGroupId === 'string' ? ({ pgid: ovraParentGroupId } satisfies Partial<AppSlice>) : {}),
      };
    },
    clearAccount: ({ owner, account, lastNet }, isSigningOut) => ({
      // Earlier versions kept no owner.
      owner: isSigningOut ? null : (owner ?? account),
      nimboAuth: null,
      account: null,
      userFlag: null,
      // The data of this account's social login must not pass to the next account.
      userInfo: null,
      defaultTenantId: null,
      pgid: null,
      webTunnel: {},
      unreadMsgNumber: '',
      personIntegral: 0,
      portListData: [],
      portData: [],
      diagnosisInfoNums: 0,
      isSelFilter: false,
      isFirstLoqDetail: 0,
      handsBackRouter: '',
      // A user who signs in again continues with the same home.
      lastNet: isSigningOut ? {} : lastNet,
      safeAreaTop: '',
      safeAreaTopBg: '',
      searchData: [],
      logList: [],
      logCount: 0,
      dataSchemeList: [],
      provideMember: '',
    }),
    setClipboard: ({ account }, text) => {
      const shareParse = parseShareMessage(text, account ?? undefined);
      return { shareParse, shareNet: shareParse !== null };
    },
    setPhoneMac: 'phoneMac',
    setFetching: 'fetching',
    setSmsFetching: 'smsMsg',
    setRegisterFetching: 'regMsg',
    setStartTime: 'startTime',
    setUserInfo: 'userInfo',
    setHomeData: 'homeData',
    setCommonABTest: 'commonABTest',
    setSchemeId: 'schemeId',
    setSchemeCenter: 'schemeCenter',
    setWifiUrl: 'wifiUrl',
    setDevFirmwareList: 'devFirmwareList',
    setUpgradeList: 'upgradeList',
    setWebTunnel: 'webTunnel',
    delWebTunnel: () => ({ webTunnel: {} }),
    setUnreadMsgNumber: 'unreadMsgNumber',
    setPersonIntegral: 'personIntegral',
    setPortListData: 'portListData',
    setPortData: 'portData',
    setDiagnosisInfoNums: 'diagnosisInfoNums',
    isSelFilter: 'isSelFilter',
    isFirstLoqDetail: 'isFirstLoqDetail',
    setProviderPermission: 'providerPermission',
    setSmartSceneFeedback: 'smartSceneFeedbacks',
    setCommonTip: 'commomTip',
    setNetworkConnectStatus: 'networkConnectStatus',
    setIpcSwtichStatus: 'ipcSwtichStatus',
    setIpcSwtichShow: 'ipcSwtichStatus',
    setDisplayPan: 'displayPan',
    setDisplayBeta: 'displayBeta',
    setMale: 'isMale',
    setLasterNpsSurvey: (_, { npsId, npsTitle }) => ({ npsId, npsTitle }),
    setProjectId: 'BridgeProjectId',
    setProjectName: 'BridgeProjectName',
    setBrideGroupId: 'BridgeGroupId',
    setBrideGroupName: 'BridgeGroupName',
    saveBrideIpConfig: 'BrideIpConfig',
    delBrideIpConfig: () => ({ BrideIpConfig: undefined }),
    saveCameraIpList: 'cameraIpList',
    delCameraIpList: () => ({ cameraIpList: undefined }),
    setUserHandsBackRouter: 'handsBackRouter',
    setLastNet: 'lastNet',
    safeAreaTop: 'safeAreaTop',
    safeAreaTopBg: 'safeAreaTopBg',
    setSearchData: 'searchData',
    setFirstLaunch: 'firstLaunch',
    setHideNotice: 'showNotice',
    setShowFeedbackPopUp: 'showFeedbackPopUp',
    setRouterModalTimes: 'routerModalTimes',
    setPingConfig: 'pingConfig',
    setAlarmContent: 'alarmContent',
    setCloseBannerTips: 'closeBannerTips',
    setLastSurveyTime: 'lastSurveyTime',
    setSurveyItem: 'surveyItem',
    setNetBridgeFirmware: 'netBridgeFirmware',
    toggleHelpVedioFloatWindow: 'helpVedioFloatWindow',
  },
);

const emptySwitch: StoreState['switch'] = {
  aggregateList: [],
  qkSwitch: '',
  qkDevice: '',
  aggregatePortData: [],
  supportLgp: false,
};

const emptyHome: StoreState['home'] = {
  articleList: [],
  zhoubaoMsgTotalNum: 0,
  videoObj: '',
  videoInstallObj: '',
  minVideoList: [],
  videoRandom: 3,
  videoLearnedId: [],
  videoLearnedIdAll: [],
};

/** Reports a new state of the navigator, with the navigation action that led to it. */
export const navChanged = (state: NavState, cause?: { type: string; payload?: unknown }) => ({
  type: NAV_CHANGED,
  payload: { state, cause },
});
export const NAV_CHANGED = 'navChanged';

export const slices = {
  app,
  nav: (state: NavState | null = null, { type, payload }: Action<Payload>): NavState | null =>
    type === NAV_CHANGED ? payload.state : state,
  notice: slice<StoreState['notice']>(
    {},
    {
      setNoticeList: (_, list) => ({ noticeList: listCopy(list) }),
      setNoticesUnread: 'noticesUnread',
      setNoticeClassSummaryList: (_, list) => ({ noticeClassSummaryList: listCopy(list) }),
      setSleepyMsgTotalNum: 'sleepyMsgTotalNum',
      clearAccount: () => ({
        noticeList: undefined,
        noticesUnread: undefined,
        noticeClassSummaryList: undefined,
        sleepyMsgTotalNum: undefined,
      }),
    },
  ),
  switch: slice(emptySwitch, {
    setAggregateList: 'aggregateList',
    setQkSwitch: 'qkSwitch',
    setQkDevice: 'qkDevice',
    setAggregatePortData: 'aggregatePortData',
    setSupportLgp: 'supportLgp',
    clearAccountSwitch: () => emptySwitch,
  }),
  program: slice<StoreState['program']>(
    { modalIndex: null, dataSchemeList: [] },
    { setModalIndex: 'modalIndex', setDataSchemeList: 'dataSchemeList' },
  ),
  deviceTypeMap: slice<StoreState['deviceTypeMap']>(
    {},
    { setNimboAllDeviceTypeMap: (_, types) => ({ nimboAllDeviceTypeMap: { ...types } }) },
  ),
  userCenter: slice<StoreState['userCenter']>(
    {
      provideMember: null,
      teamMembers: null,
      cityList: [],
      appVersionInfo: '',
      demoList: [],
      userCenterBannerList: null,
      publishContent: {},
    },
    {
      setProviderMember: 'provideMember',
      getTeamMembers: 'teamMembers',
      setCityList: 'cityList',
      setVersionInfo: 'appVersionInfo',
      setDemoList: 'demoList',
      setBannerList: 'userCenterBannerList',
      setPublishContent: 'publishContent',
      clearAccountUserCenter: () => ({
        provideMember: null,
        teamMembers: null,
        cityList: [],
        appVersionInfo: '',
        userCenterBannerList: null,
      }),
    },
  ),
  home: slice(emptyHome, {
    getArticleList: 'articleList',
    getZhoubaoMsgTotalNum: 'zhoubaoMsgTotalNum',
    setVideoObj: 'videoObj',
    setVideoInstallObj: 'videoInstallObj',
    getMinVideoList: 'minVideoList',
    setVideoRandom: 'videoRandom',
    setVideoLearnId: 'videoLearnedId',
    setVideoLearnIdAll: 'videoLearnedIdAll',
    clearAccountHome: () => emptyHome,
  }),
  internet: slice<StoreState['internet']>(
    { repeatList: [], smartSceneArray: [], wirelessList: [], lineNetList: [], smartSceneFeedbacks: [] },
    {
      setRepeatList: (_, list) => ({ repeatList: listCopy(list) }),
      setSmartSceneArray: (_, list) => ({ smartSceneArray: deepCopy(list) }),
      setWirelessList: (_, list) => ({ wirelessList: listCopy(list) }),
      setLineNetList: (_, list) => ({ lineNetList: listCopy(list) }),
    },
  ),
  webViewCommon: slice({ downProNumber: 0 }, { setDowmProNumber: 'downProNumber' }),
  tamvelo: slice<StoreState['tamvelo']>(
    {},
    {
      setHomeCurrentNetwork: 'homeCurrentNetwork',
      setHomeCurNetReState: 'homeCurNetReState',
      setHomeUser: 'homeUser',
      setWebEvent: 'webEvent',
      clearHomeNet: () => ({ homeCurrentNetwork: null, homeCurNetReState: null, homeUser: null, webEvent: null }),
    },
  ),
  cloudDeviceList: slice<StoreState['cloudDeviceList']>(
    { cloudDeviceList: {} },
    { setCloudDeviceList: 'cloudDeviceList', clearCloudDeviceList: () => ({ cloudDeviceList: {} }) },
  ),
  cloudStaList: slice<StoreState['cloudStaList']>(
    { cloudStaList: {} },
    { setCloudStaList: 'cloudStaList', clearCloudStaList: () => ({ cloudStaList: {} }) },
  ),
  guide: slice<StoreState['guide']>(
    {},
    {
      setProductTipShow: 'productTipShow',
      setSchemeTipShow: 'schemeTipShow',
      setDiscoverTipShow: 'discoverTipShow',
    },
  ),
};
