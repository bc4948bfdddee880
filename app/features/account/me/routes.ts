import { lazyScreen } from '#/core/lazyScreen';
import { type RouteSet, searchable } from '#/core/routes';

declare module '#/core/navigation' {
  interface Routes {
    GreadSet: undefined;
    thirdAccountBind: undefined;
    /** `cb` gets the number or mail address if it has an account. */
    CompleteAccount: { cb?: (account: string) => void } | undefined;
    ChangePhoneBind: undefined;
    UserPasswordEn: undefined;
    LanguageSetting: undefined;
    AddUserProfile: { checkUserProfile?: boolean } | undefined;
  }
}

/** The user's own pages, in both installer editions. */
export const ownPages = {
  GreadSet: searchable(
    'account.setAccount',
    lazyScreen(() => import('./GreadSet')),
  ),
  thirdAccountBind: searchable(
    'login.accountAndSecurity',
    lazyScreen(() => import('./ThirdAccountBind')),
  ),
  CompleteAccount: { screen: lazyScreen(() => import('./CompleteAccount')) },
  ChangePhoneBind: { screen: lazyScreen(() => import('./ChangePhoneBind')) },
} satisfies RouteSet;

/** Pages that only the international edition has, or has in another form. */
export const ownPagesIntl = {
  GreadSet: { screen: lazyScreen(() => import('./GreadSetEn')) },
  UserPasswordEn: { screen: lazyScreen(() => import('./UserPasswordEn')) },
  LanguageSetting: { screen: lazyScreen(() => import('./LanguageSetting')) },
  AddUserProfile: { screen: lazyScreen(() => import('../profile/AddUserProfile')) },
} satisfies RouteSet;
