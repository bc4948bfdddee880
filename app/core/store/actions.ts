import type { Payloads } from './payloads';

/** A change of the store, or a request to a watcher task. */
export type Action<P = unknown> = { type: string; payload?: P };

// biome-ignore lint/suspicious/noExplicitAny: the payload is whatever the slice or task that the type names expects
export type Creator<P = any> = { (payload?: P): Action<any>; type: string };

const account = [
  // requests to the account tasks
  'login',
  'wechatLogin',
  'codeLogin',
  'oneKeyLogin',
  'register',
  'resetPwd',
  'sendRegisterSms',
  'sendResetPwdSms',
  'suggestion',
  'indexData',
  'logout',
  'keyExpire',
  'toggleHelpVedioFloatWindow',
  // requests to the navigation tasks
  'resetToHome',
  'resetToIntroduction',
  // the login and what belongs to it
  'setNimboAuth',
  'setAccountList',
  'setUserInfo',
  'setDefaultTenant',
  'clearAccount',
  'setPhoneMac',
  'setFetching',
  'setSmsFetching',
  'setRegisterFetching',
  'setStartTime',
  // pop-ups, tips and flags
  'setCloseBannerTips',
  'setFirstLaunch',
  'setShowFeedbackPopUp',
  'setHideNotice',
  'setNetworkConnectStatus',
  'setPingConfig',
  'setClipboard',
  'setAlarmContent',
  'setDisplayPan',
  'setDisplayBeta',
  'setMale',
  'setCommonTip',
  'setCommonABTest',
  'setRouterModalTimes',
  'setUserHandsBackRouter',
  'setLasterNpsSurvey',
  'setLastSurveyTime',
  'setSurveyItem',
  'safeAreaTop',
  'safeAreaTopBg',
  'isSelFilter',
  'isFirstLoqDetail',
  // bridge projects of the earlier kind
  'setProjectId',
  'setProjectName',
  'setBrideGroupName',
  'setBrideGroupId',
  'saveBrideIpConfig',
  'delBrideIpConfig',
  'saveCameraIpList',
  'delCameraIpList',
  'setNetBridgeFirmware',
  // firmware
  'setUpgradeList',
  'setDevFirmwareList',
  // what the cloud gives the home and user pages
  'setSchemeId',
  'setWifiUrl',
  'setUnreadMsgNumber',
  'setPersonIntegral',
  'setHomeData',
  'setSearchData',
  'setProviderPermission',
  'setSchemeCenter',
  'setSmartSceneFeedback',
  'setLastNet',
  // the current network and its devices
  'setWebTunnel',
  'delWebTunnel',
  'setPortListData',
  'setPortData',
  'setDiagnosisInfoNums',
  'setIpcSwtichStatus',
  'setIpcSwtichShow',
] as const;

const others = [
  // notices
  'setNoticeList',
  'setNoticesUnread',
  'setNoticeClassSummaryList',
  'setSleepyMsgTotalNum',
  'scanNotice',
  // switch
  'setQkSwitch',
  'setQkDevice',
  'setAggregatePortData',
  'setAggregateList',
  'setSupportLgp',
  'clearAccountSwitch',
  // quotes
  'setModalIndex',
  'setDataSchemeList',
  // device types
  'setNimboAllDeviceTypeMap',
  // user centre
  'setProviderMember',
  'getTeamMembers',
  'setCityList',
  'clearAccountUserCenter',
  'setVersionInfo',
  'setDemoList',
  'setBannerList',
  'setPublishContent',
  // learning content of the home tab
  'getArticleList',
  'getZhoubaoMsgTotalNum',
  'setVideoObj',
  'setVideoInstallObj',
  'clearAccountHome',
  'getMinVideoList',
  'setVideoRandom',
  'setVideoLearnId',
  'setVideoLearnIdAll',
  // smart scenes
  'setRepeatList',
  'setSmartSceneArray',
  'setWirelessList',
  'setLineNetList',
  // web view
  'setDowmProNumber',
  // the home editions' network
  'setHomeCurrentNetwork',
  'setHomeCurNetReState',
  'clearHomeNet',
  'setHomeUser',
  'setWebEvent',
  // caches of the cloud's lists
  'setCloudDeviceList',
  'clearCloudDeviceList',
  'setCloudStaList',
  'clearCloudStaList',
  // one-time tips
  'setProductTipShow',
  'setSchemeTipShow',
  'setDiscoverTipShow',
] as const;

export type ActionType = (typeof account)[number] | (typeof others)[number];

const creator = (type: ActionType): Creator =>
  Object.assign((payload?: unknown) => (payload === undefined ? { type } : { type, payload }), { type });

/** The creator of every action of the application, by its type. */
export const appActions = Object.fromEntries([...account, ...others].map((type) => [type, creator(type)])) as {
  [Type in ActionType]: Type extends keyof Payloads ? Creator<Payloads[Type]> : Creator;
};

export function getType(creator: Creator): string;
export function getType(...creators: [Creator, Creator, ...Creator[]]): string[];
export function getType(...creators: Creator[]) {
  return creators.length === 1 ? creators[0]?.type : creators.map(({ type }) => type);
}
