export { getProviderMember, getTeamMemberSelf, uploadWechatInfo } from './membership';
