import { getModuleScreens } from '#/core/routes';
import { configure } from '#/core/settings';
import { routeTables } from './routeTables';

const shared = `HomeTabs HomeAdvertising NetDiagnosis StaDetailInfo SmartView UserCenter EditKestroPassword EditLan
  NetWorkEdit EditNetAccount RadioChannelSet Login ForgotPwd SetNewPwd InputValidCode Register RegisterXy ResetPwd
  ResetPwdSucceed About Banner Suggestion OvraViewCommon Update PrivacyStatement GreadSet thirdAccountBind
  CompleteAccount ChangePhoneBind UserCenterDetail UserBlackList UserBlackConfig ShareCenter HomeLogin ShareHomeApp
  HomeAbout HomeStaInfo HomeNetChannelInterfere HomeRegister HomeUserCenterDetail`.split(/\s+/);

test.each(['homeIntl', 'homeDefault'] as const)('%s has every screen that its pages and the cloud open', (edition) => {
  configure({ edition });
  const screens = Object.assign({}, ...routeTables().map((table) => getModuleScreens(table, edition, 'en')));
  expect(shared.filter((name) => !(name in screens))).toEqual([]);
  expect(screens).not.toHaveProperty('Advertising');
  // In `homeDefault` users sign in by phone number, on a page that replaces the other login.
  expect(screens.Login.screen === screens.HomeLogin.screen).toBe(edition === 'homeDefault');
});
