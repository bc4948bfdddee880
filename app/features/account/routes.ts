import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import { ownPages, ownPagesIntl } from './me/routes';

const screens: RouteSet = {
  ...ownPages,
  Login: { screen: lazyScreen(() => import('./Login')) },
  ForgotPwd: { screen: lazyScreen(async () => ({ default: (await import('./FoundPassword')).ForgotPwd })) },
  InputValidCode: { screen: lazyScreen(async () => ({ default: (await import('./FoundPassword')).InputValidCode })) },
  SetNewPwd: { screen: lazyScreen(async () => ({ default: (await import('./FoundPassword')).SetNewPwd })) },
  Register: { screen: lazyScreen(() => import('./Register')) },
  RegisterXy: { screen: lazyScreen(() => import('./RegisterXy')) },
  ResetPwd: { screen: lazyScreen(() => import('./ResetPwd')) },
  ResetPwdSucceed: { screen: lazyScreen(() => import('./ResetPwdSucceed')) },
};

const intlScreens: RouteSet = {
  ...ownPagesIntl,
  RegisterEn: { screen: lazyScreen(() => import('./RegisterEn')) },
  CountryList: { screen: lazyScreen(() => import('./CountryList')) },
  PrivacyPolicy: { screen: lazyScreen(() => import('./PrivacyPolicy')) },
  ResetPwdEn: { screen: lazyScreen(() => import('./ResetPwdEn')) },
  UserTimeZoneEn: { screen: lazyScreen(() => import('./UserTimeZoneEn')) },
  RegisterSucceed: { screen: lazyScreen(() => import('./RegisterSucceed')) },
};

export const accountRoutes: ModuleScreenMap = {
  default: { default: screens },
  intl: { default: screens, en: intlScreens, zh: intlScreens },
};
