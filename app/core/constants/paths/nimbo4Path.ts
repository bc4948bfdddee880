import { route, userRoute, type Value } from './route';

const binding = {
  addCustomerBind: userRoute('/bind/customer/add', 'provider'),
  cancelCustomerBind: userRoute('/bind/customer/cancel', 'id'),
  getCustomerBind: userRoute('/bind/customer'),
  checkCustomerBindProvider: (phone: Value) => route`/bind/provider/check?phone=${phone}`,
  getCustomerBindProvider: userRoute('/bind/provider'),
  checkCustomerBindProviderAuth: userRoute('/bind/provider/permission'),
  unbindCustomerBindProvider: userRoute('/bind/provider/unbind'),
  verifyCustomerBindProvider: userRoute('/bind/provider/verify', 'bindMsgId', 'accept'),
  verifyAuthBindBoss: userRoute('/bind/team/verify', 'bindMsgId', 'accept'),
  countBindMsg: userRoute('/bind/messages/count'),
  getBindMsgList: userRoute('/bind/messages'),
  getBindMsgOutline: userRoute('/bind/messages/outline'),
  setReadBindMsg: userRoute('/bind/messages/read'),
  addAuthProvider: userRoute('/bind/auth/add', 'contact'),
  cancelAuthProvider: userRoute('/bind/auth/cancel', 'id'),
  getAuthProvider: userRoute('/bind/auth'),
  verifyAuthProvider: userRoute('/bind/auth/verify', 'bindMsgId', 'accept'),
  verifyAuthProviderIntl: userRoute('/bind/auth/verify/intl', 'bindMsgId', 'accept', 'level'),
};

const app = {
  getUserXy: () => '/ovraapp/app2/agreement',
  getAppUserCenterHomeUrl: userRoute('/ovraapp/usercenter/home'),
  personIntegral: (userFlag: Value) => route`/ovraapp/integral?userFlag=${userFlag}`,
  getIntegralList: (userFlag: Value) => route`/ovraapp/integral/list?userFlag=${userFlag}`,
  countShare: (account: Value) => route`/ovraapp/share/count?account=${account}`,
  saveSyncError: '/ovraapp/syncerror/save',
  experienceVersion: (appVersion: Value) => route`/ovraapp/firmware/experience?version=${appVersion}`,
  speedTestServer: '/ovraapp/speedtest/servers',
  offlineTest: userRoute('/ovraapp/offlinetest/history', 'kind'),
  createVideoUrl: userRoute('/ovraapp/video/create', 'account'),
  remotepushVideoUrl: (videoId: Value, userFlag: Value, key: Value, account: Value) =>
    userRoute(route`/ovraapp/video/${videoId}`, 'account')(userFlag, key, account),
  UpdateRemotepushVideoUrl: (videoId: Value, userFlag: Value, key: Value, id: Value) =>
    userRoute(route`/ovraapp/video/${videoId}/status`, 'id')(userFlag, key, id),
};

const networks = {
  maintenanceNetworks: (key: Value, page: Value, perPage: Value) =>
    route`/ovraapp/networks/quality?accessKey=${key}&page=${page}&per_page=${perPage}`,
  getBandwidth: userRoute('/ovraapp/bandwidth', 'sn', 'intfName'),
  setBandwidth: userRoute('/ovraapp/bandwidth'),
  getPykDeviceStatus: userRoute('/ovraapp/bridge/status', 'tenantId', 'sn'),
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
  /** Both go to the version-4 platform itself, as the proxy takes no forms. */
  punch: '/service/api/workshop/punch',
  uploadAttendance: '/service/api/workshop/attendance/upload',
  getVadUsers: (userId: Value) => route`/service/api/workshop/vad/users?userId=${userId}`,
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
