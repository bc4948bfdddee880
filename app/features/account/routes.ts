import { lazy } from 'react';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import { ownPages, ownPagesIntl } from './me/routes';

const screens: RouteSet = {
  ...ownPages,
  Login: { screen: lazy(() => import('./Login')) },
  ForgotPwd: { screen: lazy(async () => ({ default: (await import('./FoundPassword')).ForgotPwd })) },
  InputValidCode: { screen: lazy(async () => ({ default: (await import('./FoundPassword')).InputValidCode })) },
  SetNewPwd: { screen: lazy(async () => ({ default: (await import('./FoundPassword')).SetNewPwd })) },
  Register: { screen: lazy(() => import('./Register')) },
  RegisterXy: { screen: lazy(() => import('./RegisterXy')) },
  ResetPwd: { screen: lazy(() => import('./ResetPwd')) },
  ResetPwdSucceed: { screen: lazy(() => import('./ResetPwdSucceed')) },
};

const intlScreens: RouteSet = {
  ...ownPagesIntl,
  RegisterEn: { screen: lazy(() => import('./RegisterEn')) },
  CountryList: { screen: lazy(() => import('./CountryList')) },
  PrivacyPolicy: { screen: lazy(() => import('./PrivacyPolicy')) },
  ResetPwdEn: { screen: lazy(() => import('./ResetPwdEn')) },
  UserTimeZoneEn: { screen: lazy(() => import('./UserTimeZoneEn')) },
  RegisterSucceed: { screen: lazy(() => import('./RegisterSucceed')) },
};

export const accountRoutes: ModuleScreenMap = {
  default: { default: screens },
  intl: { default: screens, en: intlScreens, zh: intlScreens },
};
