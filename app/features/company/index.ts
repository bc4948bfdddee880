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
export { renameSelf } from './changeMembership';
export {
  getProviderMember,
  getTeamMemberSelf,
  hasCompanyRole,
  type Membership,
  useKnowsMembership,
  useMembership,
} from './membership';
export { askStaffName } from './own/askStaffName';
export { CompanyEntryCard } from './own/CompanyEntryCard';
export { type Counter, counterPage } from './own/counters';
export { type CityRow, getCityName, regionTable } from './regions/regionTable';
export {
  bindCompanyBossReq,
  bindMemberRequest,
  cancelCompanyRequest,
  cancelMemberRequest,
  getBindBossState,
  type JoinRequestState,
  type ProviderLevel,
  verifyAuthProvider,
  verifyAuthProviderIntl,
} from './requests';
export { _identityName } from './roleLabels';
export { Person } from './staff/Person';
export { PersonCard } from './staff/PersonCard';
export { MailButton } from './staff/ReachButton';
export { givenName } from './staff/staff';
export { getCompanyByCountry, getTeamList, getTeamListByTeamIdPage, type Search, type StaffMember } from './teamCalls';
