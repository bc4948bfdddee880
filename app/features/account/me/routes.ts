import { lazyScreen } from '#/core/lazyScreen';
import { type RouteSet, searchable } from '#/core/routes';

/** The user's own pages, in both installer editions. */
export const ownPages: RouteSet = {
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
};

/** What the international edition adds or has in another form. */
export const ownPagesIntl: RouteSet = {
  GreadSet: { screen: lazyScreen(() => import('./GreadSetEn')) },
  UserPasswordEn: { screen: lazyScreen(() => import('./UserPasswordEn')) },
  LanguageSetting: { screen: lazyScreen(() => import('./LanguageSetting')) },
  AddUserProfile: { screen: lazyScreen(() => import('./AddUserProfile')) },
};
