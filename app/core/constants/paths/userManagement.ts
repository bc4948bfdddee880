import { userRoute } from './route';

export const userManagement = {
  getTeamMemberSelf: userRoute('/market/member/self'),
  updateTeamMemberSelfUrl: userRoute('/market/member/self/update', 'fullName'),
  deleteSelfUrl: userRoute('/market/member/self/delete'),
  addTeamUrl: userRoute('/market/team/add'),
  updateTeamUrl: userRoute('/market/team/update'),
  deleteTeamUrl: userRoute('/market/team/delete', 'teamId'),
  transferTeamUrl: userRoute('/market/team/transfer', 'id'),
  getTeamListUrl: userRoute('/market/team/members'),
  getTeamListFuzzyUrl: userRoute('/market/team/members/search'),
  getTeamStaffUrl: userRoute('/market/staff'),
  updateTeamStaffUrl: userRoute('/market/staff/update'),
  deleteTeamStaffUrl: userRoute('/market/staff/delete', 'id'),
  addMemberUrl: userRoute('/market/staff/invite', 'bindPhone'),
  bindMemberRequestUrl: userRoute('/market/request/verify', 'bindMsgId', 'accept'),
  cancelMemberRequestUrl: userRoute('/market/request/cancel', 'id'),
  getCompanyByCountry: userRoute('/market/company/search'),
  bindCompanyBoss: userRoute('/market/company/join', 'email'),
  getbindBossState: userRoute('/market/company/join/state'),
};
