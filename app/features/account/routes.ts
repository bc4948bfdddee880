import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, noHeader, type RouteSet } from '#/core/routes';
import { ownPages, ownPagesIntl } from './me/routes';
import type { Country } from './places/countries';
import type { TimeZone } from './places/timeZones';

declare module '#/core/navigation' {
  interface Routes {
    Login:
      | {
          /** What the login opens. */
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
    /** `isBinding`: binds the WeChat user of the last authorisation to the account. */
    ResetPwd: { account?: string; isBinding?: boolean } | undefined;
    ResetPwdSucceed: undefined;
    RegisterEn: undefined;
    CountryList: { setCountry?: (country: Country) => void } | undefined;
    PrivacyPolicy: undefined;
    ResetPwdEn: { account?: string } | undefined;
    UserTimeZoneEn:
      | {
          chosen?: string;
          /** Gets the chosen zone. Without it, the zone is stored in the account. */
          setTimeZone?: (zone: TimeZone) => void;
        }
      | undefined;
    RegisterSucceed: undefined;
  }
}

const screens = {
  ...ownPages,
  Login: { screen: lazyScreen(() => import('./signIn/Login')), navigationOptions: noHeader },
  ForgotPwd: { screen: lazyScreen(async () => ({ default: (await import('./passwords/FoundPassword')).ForgotPwd })) },
  InputValidCode: {
    screen: lazyScreen(async () => ({ default: (await import('./passwords/FoundPassword')).InputValidCode })),
  },
  SetNewPwd: { screen: lazyScreen(async () => ({ default: (await import('./passwords/FoundPassword')).SetNewPwd })) },
  Register: { screen: lazyScreen(() => import('./registering/Register')) },
  RegisterXy: { screen: lazyScreen(() => import('./registering/RegisterXy')) },
  ResetPwd: { screen: lazyScreen(() => import('./passwords/ResetPwd')) },
  ResetPwdSucceed: { screen: lazyScreen(() => import('./passwords/ResetPwdSucceed')) },
} satisfies RouteSet;

const intlScreens = {
  ...ownPagesIntl,
  RegisterEn: { screen: lazyScreen(() => import('./registering/RegisterEn')) },
  CountryList: { screen: lazyScreen(() => import('./places/CountryList')) },
  PrivacyPolicy: { screen: lazyScreen(() => import('./registering/PrivacyPolicy')) },
  ResetPwdEn: { screen: lazyScreen(() => import('./passwords/ResetPwdEn')) },
  UserTimeZoneEn: { screen: lazyScreen(() => import('./places/UserTimeZoneEn')) },
  RegisterSucceed: { screen: lazyScreen(() => import('./registering/RegisterSucceed')), navigationOptions: noHeader },
} satisfies RouteSet;

export const accountRoutes = {
  default: { default: screens },
  intl: { default: screens, en: intlScreens, zh: intlScreens },
  homeIntl: { default: { ...screens, ...intlScreens } },
} satisfies ModuleScreenMap;
