export { ActivateAccountModal } from './me/ActivateAccountModal';
export { useSignOut } from './me/useSignOut';
export { useCountryTitle } from './places/countries';
export { askForProfileLater, isProfileWanted } from './profile/profileInvitation';
export {
  type Answer,
  isIncomplete,
  isMissing,
  isNeeded,
  isQuestion,
  type QuestionRecord,
} from './profile/questions/answers';
export { Question } from './profile/questions/Question';
export { SingleSelection } from './profile/questions/SingleSelection';
export { Agreement } from './registering/Agreement';
export { paragraphsOf } from './registering/paragraphs';
export { AccountForm } from './shared/AccountForm';
export { accountName, isAccountPassword, isPhoneNumber, phoneDigits, usesMail } from './shared/accountRules';
export { activationText, getAppUserCenterHome, getUserAccountInfo, getUserActivateState } from './shared/accountState';
export { CodeButton } from './shared/CodeButton';
export { CodeField } from './shared/CodeField';
export { Fields } from './shared/Fields';
export { mayUseNetwork } from './shared/mayUseNetwork';
export { NewPasswordField } from './shared/NewPasswordField';
export { PhoneField } from './shared/PhoneField';
export { useAccountState } from './shared/useAccountState';
export { useFieldOrder } from './shared/useFieldOrder';
export { initOneLogin, loginAuth, preLogin } from './signIn/carrierLogin';
export { gotoLogin, needGoToLogin } from './signIn/loginGate';
export { namesOf, releaseSynced } from './signIn/ownNetworks';
export { PasswordsKept } from './signIn/PasswordsKept';
export { WechatWay } from './signIn/WechatWay';
export { bindAndLogIn, isWechatUsable, logInWithWechat } from './signIn/wechatLogin';
