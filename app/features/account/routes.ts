import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import type { Country } from './countries';
import { ownPages, ownPagesIntl } from './me/routes';
import type { TimeZone } from './timeZones';

declare module '#/core/navigation' {
  interface Routes {
    Login:
      | {
          /** Where the login leads. */
          navMethod?: string;
          /** The registered number to which a WeChat user is to be bound. */
          completeAccount?: string;
          reload?: () => void;
        }
      | undefined;
    ForgotPwd: undefined;
    InputValidCode: undefined;
    SetNewPwd: undefined;
    Register: { completeAccount?: string } | undefined;
    RegisterXy: { setXyCheck?: () => void } | undefined;
    /** `isBinding`: the WeChat user of the last authorisation is to be bound to the account. */
    ResetPwd: { account?: string; isBinding?: boolean } | undefined;
    ResetPwdSucceed: undefined;
    RegisterEn: undefined;
    CountryList: { setCountry?: (country: Country) => void } | undefined;
    PrivacyPolicy: undefined;
    ResetPwdEn: { account?: string } | undefined;
    UserTimeZoneEn:
      | {
          chosen?: string;
          /** Takes the chosen zone; without it the zone becomes the account's. */
          setTimeZone?: (zone: TimeZone) => void;
        }
      | undefined;
    RegisterSucceed: undefined;
  }
}

const screens = {
  ...ownPages,
  Login: { screen: lazyScreen(() => import('./Login')) },
  ForgotPwd: { screen: lazyScreen(async () => ({ default: (await import('./FoundPassword')).ForgotPwd })) },
  InputValidCode: { screen: lazyScreen(async () => ({ default: (await import('./FoundPassword')).InputValidCode })) },
  SetNewPwd: { screen: lazyScreen(async () => ({ default: (await import('./FoundPassword')).SetNewPwd })) },
  Register: { screen: lazyScreen(() => import('./Register')) },
  RegisterXy: { screen: lazyScreen(() => import('./RegisterXy')) },
  ResetPwd: { screen: lazyScreen(() => import('./ResetPwd')) },
  ResetPwdSucceed: { screen: lazyScreen(() => import('./ResetPwdSucceed')) },
} satisfies RouteSet;

const intlScreens = {
  ...ownPagesIntl,
  RegisterEn: { screen: lazyScreen(() => import('./RegisterEn')) },
  CountryList: { screen: lazyScreen(() => import('./CountryList')) },
  PrivacyPolicy: { screen: lazyScreen(() => import('./PrivacyPolicy')) },
  ResetPwdEn: { screen: lazyScreen(() => import('./ResetPwdEn')) },
  UserTimeZoneEn: { screen: lazyScreen(() => import('./UserTimeZoneEn')) },
  RegisterSucceed: { screen: lazyScreen(() => import('./RegisterSucceed')) },
} satisfies RouteSet;

export const accountRoutes = {
  default: { default: screens },
  intl: { default: screens, en: intlScreens, zh: intlScreens },
  homeIntl: { default: { ...screens, ...intlScreens } },
} satisfies ModuleScreenMap;
