export { getProviderMember, getTeamMemberSelf, uploadWechatInfo } from './membership';
export {
  bindMemberRequest,
  type ProviderLevel,
  updateTeamMemberSelf,
  verifyAuthProvider,
  verifyAuthProviderIntl,
} from './requests';
