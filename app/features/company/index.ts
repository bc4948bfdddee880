export {
  _onGodRealName,
  getBossSystemPublishBoard,
  getBossSystemPublishOrder,
  getBossSystemUserRealname,
  type Ranked,
  uploadWechatInfo,
} from './backOffice';
export { EndRow } from './binding/EndRow';
export { RequestCard } from './binding/RequestCard';
export {
  getMembership,
  getProviderMember,
  getTeamMemberSelf,
  hasCompanyRole,
  type Membership,
  readMembership,
  useKnowsMembership,
  useMembership,
} from './membership';
export { type Counter, counterPage } from './own/counters';
export { type CityRow, getCityList, getCityName, regionTable } from './regions/regionTable';
export {
  bindCompanyBossReq,
  bindMemberRequest,
  cancelCompanyRequest,
  cancelMemberRequest,
  getBindBossState,
  type JoinRequestState,
  masterAcctBindSubAcct,
  type ProviderLevel,
  verifyAuthProvider,
  verifyAuthProviderIntl,
} from './requests';
export { _identityName, companyLabel } from './roleLabels';
export { givenName } from './staff/staff';
export {
  type CompanyRow,
  getCompanyByCountry,
  getTeamList,
  getTeamListByTeamId,
  getTeamListByTeamIdPage,
  type Search,
  type StaffMember,
  updateTeamMemberSelf,
} from './teamCalls';
