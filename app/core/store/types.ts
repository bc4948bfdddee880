import type { NavState } from '#/core/navigation';
import type { ShareOffer } from './shareMessage';

type Unknown = Record<string, unknown>;

/** The cloud's login reply, with what the account tasks add to it. */
export type NimboAuth = {
  account?: string;
  /** The user's id in the cloud. */
  userFlag?: string;
  /** The access key that every cloud call carries. */
  key?: string;
  accountId?: number | string;
  tenantId?: number;
  tenantName?: string;
  timeZone?: string;
  language?: string;
  continent?: string;
  company?: string;
  phoneNumber?: string;
  /** The name of the account's country. */
  address?: string;
  firstName?: string;
  lastName?: string;
  isActivate?: boolean;
  expiredTime?: number;
  remainDay?: number;
  remainTime?: number;
  permitCreateGroup?: boolean;
};

/** The user's record in the chat service. It is sent back to the cloud unchanged. */
export type ChatUser = { unionid?: string; openid?: string; nickname?: string; headimgurl?: string };

/** The home that was shown last. */
export type LastNet = { lnid?: string; networkName?: string };

/** A field that was never written is absent; readers take that as empty, zero or false. */
export type AppSlice = {
  nimboAuth?: NimboAuth | null;
  account?: string | null;
  userFlag?: string | null;
  accountList?: string[];
  /** The account that signed in last, until it signs out. If its login expires, its networks stay visible. */
  owner?: string | null;
  defaultTenantId?: number | null;
  pgid?: string | null;
  fetching?: boolean;
  phoneMac?: string;
  smsMsg?: string;
  regMsg?: string;
  startTime?: number;
  userInfo?: ChatUser | null;
  // biome-ignore lint/suspicious/noExplicitAny: the home content is the cloud's and grows without us
  homeData?: any;
  commonABTest?: Unknown;
  schemeId?: string;
  schemeCenter?: Unknown;
  wifiUrl?: string;
  devFirmwareList?: Unknown[];
  upgradeList?: unknown;
  webTunnel?: Unknown;
  unreadMsgNumber?: number | string;
  personIntegral?: number;
  portListData?: unknown[];
  portData?: unknown[];
  diagnosisInfoNums?: number;
  isSelFilter?: boolean;
  isFirstLoqDetail?: number;
  providerPermission?: Unknown;
  smartSceneFeedbacks?: unknown[];
  commomTip?: unknown;
  networkConnectStatus?: unknown;
  ipcSwtichStatus?: unknown;
  displayPan?: boolean;
  displayBeta?: boolean;
  isMale?: boolean;
  npsId?: string;
  npsTitle?: string;
  BridgeProjectId?: string;
  BridgeProjectName?: string;
  BridgeGroupId?: string;
  BridgeGroupName?: string;
  BrideIpConfig?: Unknown;
  cameraIpList?: unknown;
  handsBackRouter?: string;
  lastNet?: LastNet;
  safeAreaTop?: string;
  safeAreaTopBg?: string;
  searchData?: unknown[];
  logList?: unknown[];
  logCount?: number;
  dataSchemeList?: unknown[];
  provideMember?: unknown;
  firstLaunch?: unknown;
  showNotice?: unknown;
  showFeedbackPopUp?: unknown;
  routerModalTimes?: unknown;
  pingConfig?: unknown;
  alarmContent?: unknown;
  closeBannerTips?: unknown;
  lastSurveyTime?: unknown;
  surveyItem?: unknown;
  netBridgeFirmware?: unknown;
  helpVedioFloatWindow?: unknown;
  /** The network that another user shares by the message on the clipboard. */
  shareParse?: ShareOffer | null;
  /** Whether that offer is shown. */
  shareNet?: boolean;
};

type NoticeSlice = {
  noticeList?: Unknown[];
  /** Some notices could not be read: there may be more than these. */
  noticesUnread?: boolean;
  noticeClassSummaryList?: Unknown[];
  sleepyMsgTotalNum?: number;
};

type SwitchSlice = {
  aggregateList: unknown[];
  qkSwitch: unknown;
  qkDevice: unknown;
  aggregatePortData: unknown[];
  supportLgp: boolean;
};

type UserCenterSlice = {
  provideMember: Unknown | null;
  teamMembers: unknown;
  cityList: unknown[];
  appVersionInfo: unknown;
  demoList: unknown[];
  userCenterBannerList: unknown[] | null;
  publishContent: Unknown;
};

type HomeSlice = {
  articleList: unknown[];
  zhoubaoMsgTotalNum: number;
  videoObj: unknown;
  videoInstallObj: unknown;
  minVideoList: unknown[];
  videoRandom: number;
  videoLearnedId: unknown[];
  videoLearnedIdAll: unknown[];
};

type InternetSlice = {
  repeatList: unknown[];
  smartSceneArray: unknown[];
  wirelessList: unknown[];
  lineNetList: unknown[];
  smartSceneFeedbacks: unknown[];
};

type TamveloSlice = {
  homeCurrentNetwork?: Unknown | null;
  homeCurNetReState?: unknown;
  homeUser?: Unknown | null;
  webEvent?: unknown;
};

type GuideSlice = { productTipShow?: unknown; schemeTipShow?: unknown; discoverTipShow?: unknown };

export type StoreState = {
  app: AppSlice;
  nav: NavState | null;
  notice: NoticeSlice;
  switch: SwitchSlice;
  program: { modalIndex: unknown; dataSchemeList: unknown[] };
  deviceTypeMap: { nimboAllDeviceTypeMap?: Record<string, Unknown> };
  userCenter: UserCenterSlice;
  home: HomeSlice;
  internet: InternetSlice;
  webViewCommon: { downProNumber: number };
  tamvelo: TamveloSlice;
  cloudDeviceList: { cloudDeviceList: { nimboGroupId?: number; cacheTime?: number; deviceList?: unknown[] } };
  cloudStaList: { cloudStaList: { nimboGroupId?: number; cacheTime?: number; staList?: unknown[] } };
  guide: GuideSlice;
};
