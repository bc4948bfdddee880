import { type RouteValue, route } from './route';

type Value = RouteValue;

const login = (userFlag: Value, key: Value) => route`?userFlag=${userFlag}&accessKey=${key}`;

/** A path that names only the user; callers may go on with "&". */
const ofUser = (path: string) => (userFlag: Value, key: Value) => path + login(userFlag, key);

const binding = {
  addCustomerBind: (userFlag: Value, key: Value, provider: Value) =>
    `/bind/customer/add${login(userFlag, key)}${route`&provider=${provider}`}`,
  cancelCustomerBind: (userFlag: Value, key: Value, id: Value) =>
    `/bind/customer/cancel${login(userFlag, key)}${route`&id=${id}`}`,
  getCustomerBind: ofUser('/bind/customer'),
  checkCustomerBindProvider: (phone: Value) => route`/bind/provider/check?phone=${phone}`,
  getCustomerBindProvider: ofUser('/bind/provider'),
  checkCustomerBindProviderAuth: ofUser('/bind/provider/permission'),
  unbindCustomerBindProvider: ofUser('/bind/provider/unbind'),
  verifyCustomerBindProvider: (userFlag: Value, key: Value, messageId: Value, accept: Value) =>
    `/bind/provider/verify${login(userFlag, key)}${route`&bindMsgId=${messageId}&accept=${accept}`}`,
  verifyAuthBindBoss: (userFlag: Value, key: Value, messageId: Value, accept: Value) =>
    `/bind/team/verify${login(userFlag, key)}${route`&bindMsgId=${messageId}&accept=${accept}`}`,
  countBindMsg: ofUser('/bind/messages/count'),
  getBindMsgList: ofUser('/bind/messages'),
  getBindMsgOutline: ofUser('/bind/messages/outline'),
  setReadBindMsg: ofUser('/bind/messages/read'),
  addAuthProvider: (userFlag: Value, key: Value, contact: Value) =>
    `/bind/auth/add${login(userFlag, key)}${route`&contact=${contact}`}`,
  cancelAuthProvider: (userFlag: Value, key: Value, id: Value) =>
    `/bind/auth/cancel${login(userFlag, key)}${route`&id=${id}`}`,
  getAuthProvider: ofUser('/bind/auth'),
  verifyAuthProvider: (userFlag: Value, key: Value, messageId: Value, accept: Value) =>
    `/bind/auth/verify${login(userFlag, key)}${route`&bindMsgId=${messageId}&accept=${accept}`}`,
  verifyAuthProviderIntl: (userFlag: Value, key: Value, messageId: Value, accept: Value, level: Value) =>
    `/bind/auth/verify/intl${login(userFlag, key)}${route`&bindMsgId=${messageId}&accept=${accept}&level=${level}`}`,
};

const app = {
  getUserXy: () => '/ovraapp/app2/agreement',
  getAppUserCenterHomeUrl: ofUser('/ovraapp/usercenter/home'),
  personIntegral: (userFlag: Value) => route`/ovraapp/integral?userFlag=${userFlag}`,
  countShare: (account: Value) => route`/ovraapp/share/count?account=${account}`,
  saveSyncError: '/ovraapp/syncerror/save',
  experienceVersion: (appVersion: Value) => route`/ovraapp/firmware/experience?version=${appVersion}`,
  speedTestServer: '/ovraapp/speedtest/servers',
  offlineTest: (userFlag: Value, key: Value, kind: Value) =>
    `/ovraapp/offlinetest/history${login(userFlag, key)}${route`&kind=${kind}`}`,
  createVideoUrl: (userFlag: Value, key: Value, account: Value) =>
    `/ovraapp/video/create${login(userFlag, key)}${route`&account=${account}`}`,
  remotepushVideoUrl: (videoId: Value, userFlag: Value, key: Value, account: Value) =>
    `${route`/ovraapp/video/${videoId}`}${login(userFlag, key)}${route`&account=${account}`}`,
  UpdateRemotepushVideoUrl: (videoId: Value, userFlag: Value, key: Value, id: Value) =>
    `${route`/ovraapp/video/${videoId}/status`}${login(userFlag, key)}${route`&id=${id}`}`,
};

const networks = {
  maintenanceNetworks: (key: Value, page: Value, perPage: Value) =>
    route`/ovraapp/networks/quality?accessKey=${key}&page=${page}&per_page=${perPage}`,
  getBandwidth: (userFlag: Value, key: Value, sn: Value, intfName: Value) =>
    `/ovraapp/bandwidth${login(userFlag, key)}${route`&sn=${sn}&intfName=${intfName}`}`,
  setBandwidth: ofUser('/ovraapp/bandwidth'),
  getPykDeviceStatus: (userFlag: Value, key: Value, tenantId: Value, sn: Value) =>
    `/ovraapp/bridge/status${login(userFlag, key)}${route`&tenantId=${tenantId}&sn=${sn}`}`,
};

const subAccounts = {
  getSubAccountList: '/partner/sub/list',
  getSubProcessBySub: '/partner/sub/process',
  cancelSubProcess: '/partner/sub/process/cancel',
  insertSubProcess: '/partner/sub/process/add',
  insertSub: '/partner/sub/add',
  updateSubState: '/partner/sub/state',
};

/** Service routes for the international proxy. */
const workshops = {
  getScheduleList: (userId: Value, family: Value) =>
    route`/service/api/workshop/schedule?userId=${userId}&commonType=${family}`,
  produceWorkshop: '/service/api/workshop/create',
  checkWorkshopInfo: '/service/api/workshop/check',
  updateWorkshop: '/service/api/workshop/update',
  deleteWorkshop: (workshopCode: Value, userId: Value) =>
    route`/service/api/workshop/delete?workshopCode=${workshopCode}&userId=${userId}`,
  getWorkshopCode: (workshopCode: Value) => route`/service/api/workshop/qrcode?workshopCode=${workshopCode}`,
  getScheduleStatistics: (userId: Value, workshopCode: Value, pageSize: Value, pageIndex: Value) =>
    route`/service/api/workshop/attendance?userId=${userId}&workshopCode=${workshopCode}&pageSize=${pageSize}&pageIndex=${pageIndex}`,
  getEnrollmentCode: (workshopCode: Value) => route`/service/api/workshop/enrollment?workshopCode=${workshopCode}`,
  getNpsbyCode: (workshopCode: Value) => route`/service/api/workshop/nps?workshopCode=${workshopCode}`,
  getWorkshopTotalClientCount: (userId: Value) => route`/service/api/workshop/attendance/total?userId=${userId}`,
  getWorkshopCountWithAttend: (userId: Value) => route`/service/api/workshop/attended/count?userId=${userId}`,
  sendUserListByEmail: '/service/api/workshop/attendance/email',
  getTavrinStatistics: (userId: Value, pageSize: Value, pageIndex: Value) =>
    route`/service/api/workshop/kit/attendance?userId=${userId}&pageSize=${pageSize}&pageIndex=${pageIndex}`,
  getTavrinPeriodCount: (userId: Value, from: Value, to: Value) =>
    route`/service/api/workshop/kit/count?userId=${userId}&from=${from}&to=${to}`,
  getAttendanceLog: (userId: Value) => route`/service/api/workshop/punch/log?userId=${userId}`,
  checkQRCodeState: (workshopCode: Value) => route`/service/api/workshop/punch/check?workshopCode=${workshopCode}`,
  postWorkshopSurvey: '/service/api/workshop/survey',
  getCouponList: (userId: Value) => route`/service/api/workshop/coupon?userId=${userId}`,
  useCoupon: '/service/api/workshop/coupon/use',
  cancelUseCoupon: '/service/api/workshop/coupon/cancel',
  partnerUseCoupon: '/service/api/workshop/coupon/partner/use',
};

/** The version-4 platform. */
export const nimbo4Path = { ...binding, ...app, ...networks, ...subAccounts, ...workshops };
