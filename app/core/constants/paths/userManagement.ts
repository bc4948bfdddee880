import { type RouteValue, route } from './route';

type Value = RouteValue;

/** A path of the market service for the user who is logged in, with the call's own value where it has one. */
const of =
  (path: string, name = '') =>
  (userFlag: Value, key: Value, value?: Value) =>
    path +
    route`?userFlag=${userFlag}&accessKey=${key}` +
    (name && value !== undefined ? `&${name}${route`=${value}`}` : '');

export const userManagement = {
  getTeamMemberSelf: of('/market/member/self'),
  updateTeamMemberSelfUrl: of('/market/member/self/update', 'fullName'),
  deleteSelfUrl: of('/market/member/self/delete'),
  addTeamUrl: of('/market/team/add'),
  updateTeamUrl: of('/market/team/update'),
  deleteTeamUrl: of('/market/team/delete', 'teamId'),
  transferTeamUrl: of('/market/team/transfer', 'id'),
  getTeamListUrl: of('/market/team/members'),
  getTeamListFuzzyUrl: of('/market/team/members/search'),
  getTeamStaffUrl: of('/market/staff'),
  updateTeamStaffUrl: of('/market/staff/update'),
  deleteTeamStaffUrl: of('/market/staff/delete', 'id'),
  addMemberUrl: of('/market/staff/invite', 'bindPhone'),
  bindMemberRequestUrl: (userFlag: Value, key: Value, messageId: Value, accept: Value) =>
    route`/market/request/verify?userFlag=${userFlag}&accessKey=${key}&bindMsgId=${messageId}&accept=${accept}`,
  cancelMemberRequestUrl: of('/market/request/cancel', 'id'),
  getCompanyByCountry: of('/market/company/search'),
  bindCompanyBoss: of('/market/company/join', 'email'),
  getbindBossState: of('/market/company/join/state'),
};
