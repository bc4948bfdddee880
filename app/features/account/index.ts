export { AccountForm } from './AccountForm';
export { Agreement } from './Agreement';
export { accountName, isAccountPassword, isPhoneNumber, phoneDigits, usesMail } from './accountRules';
export { getAppUserCenterHome, getUserAccountInfo, getUserActivateState } from './accountState';
export { CodeButton } from './CodeButton';
export { CodeField } from './CodeField';
export { clearPreLoginCache, initOneLogin, loginAuth, preLogin } from './carrierLogin';
export { useCountryTitle } from './countries';
export { Fields } from './Fields';
export { gotoLogin, needGoToLogin } from './loginGate';
export { mayUseNetwork } from './mayUseNetwork';
export { ActivateAccountModal } from './me/ActivateAccountModal';
export { askForProfileLater, isProfileWanted } from './me/profileInvitation';
export {
  type Answer,
  isIncomplete,
  isMissing,
  isNeeded,
  isQuestion,
  type QuestionRecord,
} from './me/questions/answers';
export { Question } from './me/questions/Question';
export { SingleSelection } from './me/questions/SingleSelection';
export { useSignOut } from './me/useSignOut';
export { NewPasswordField } from './NewPasswordField';
export { namesOf, releaseSynced } from './ownNetworks';
export { PasswordsKept } from './PasswordsKept';
export { PhoneField } from './PhoneField';
export { paragraphsOf } from './paragraphs';
export { useAccountState } from './useAccountState';
export { useFieldOrder } from './useFieldOrder';
export { WechatWay } from './WechatWay';
export { bindAndLogIn, isWechatUsable, logInWithWechat } from './wechatLogin';
