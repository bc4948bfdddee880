import type { ChatUser, LastNet, NimboAuth, StoreState } from './types';

/** The international form for a new account. */
export type MailForm = {
  email: string;
  password: string;
  country: string;
  countryCode: string;
  area: string;
  cloud: string;
  timezone: string;
  /** The user's distributor, and the person there whom he knows. */
  vadCode?: string;
  vadName?: string;
  vadSale?: string;
};

/** The domestic one. `userInfo`: the WeChat user to be bound to the account. */
export type PhoneForm = {
  tel: string;
  password: string;
  captcha: string;
  role?: string;
  serviceProvider?: string;
  teamName?: string;
  userName?: string;
  userInfo?: ChatUser | null;
};

/** `navMethod`: what opens after the login. */
type Login = { account?: string; navMethod?: string };

/** What actions bring that have more than one field. */
export type Payloads = {
  // The account tasks send these to the cloud.
  login: Login & { password: string };
  codeLogin: Login & { appName: string; captcha: string };
  oneKeyLogin: Login & { appName: string; token: string };
  register: PhoneForm | { nimboRegisterData: MailForm };
  /** Domestic forms name the account `tel`. */
  resetPwd: { account?: string; tel?: string; password: string; captcha: string };
  suggestion: {
    content: string;
    contact: string;
    imgidList: string[];
    account: string;
    source: string;
    sysLog: unknown;
    networkName?: string;
    lnid?: string;
    groupId?: number;
    /** The feedback form, which closes after sending. */
    page?: { key?: string };
  };
  // These are stored.
  setNimboAuth: NimboAuth;
  setUserInfo: ChatUser | null;
  setDefaultTenant: { id: number; ovraParentGroupId?: string; userType?: string };
  setLastNet: LastNet;
  setLasterNpsSurvey: { npsId: string; npsTitle: string };
  setCloudDeviceList: StoreState['cloudDeviceList']['cloudDeviceList'];
  setCloudStaList: StoreState['cloudStaList']['cloudStaList'];
};
