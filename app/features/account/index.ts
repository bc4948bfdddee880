export { isPhoneNumber, phoneDigits } from './accountRules';
export { getAppUserCenterHome, getUserAccountInfo, getUserActivateState } from './accountState';
export { clearPreLoginCache, initOneLogin, loginAuth, preLogin } from './carrierLogin';
export { gotoLogin, needGoToLogin } from './loginGate';
export { ActivateAccountModal } from './me/ActivateAccountModal';
export { isProfileSaved } from './me/savedProfiles';
export { paragraphsOf } from './paragraphs';
