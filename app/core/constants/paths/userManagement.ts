import { ofUser } from './route';

export const userManagement = {
  getTeamMemberSelf: ofUser('/market/member/self'),
  updateTeamMemberSelfUrl: ofUser('/market/member/self/update', 'fullName'),
  deleteSelfUrl: ofUser('/market/member/self/delete'),
  addTeamUrl: ofUser('/market/team/add'),
  updateTeamUrl: ofUser('/market/team/update'),
  deleteTeamUrl: ofUser('/market/team/delete', 'teamId'),
  transferTeamUrl: ofUser('/market/team/transfer', 'id'),
  getTeamListUrl: ofUser('/market/team/members'),
  getTeamListFuzzyUrl: ofUser('/market/team/members/search'),
  getTeamStaffUrl: ofUser('/market/staff'),
  updateTeamStaffUrl: ofUser('/market/staff/update'),
  deleteTeamStaffUrl: ofUser('/market/staff/delete', 'id'),
  addMemberUrl: ofUser('/market/staff/invite', 'bindPhone'),
  bindMemberRequestUrl: ofUser('/market/request/verify', 'bindMsgId', 'accept'),
  cancelMemberRequestUrl: ofUser('/market/request/cancel', 'id'),
  getCompanyByCountry: ofUser('/market/company/search'),
  bindCompanyBoss: ofUser('/market/company/join', 'email'),
  getbindBossState: ofUser('/market/company/join/state'),
};
