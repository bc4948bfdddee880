import { lazy } from 'react';
import type { RouteEntry, RouteSet } from '#/core/routes';
import { I18n } from '#/core/text/I18n';

/** The search names it in the language of the moment. */
const found = (screen: RouteEntry['screen'], key: string): RouteEntry => ({
  screen,
  enableSearch: true,
  level: 1,
  get details() {
    return I18n.t(key);
  },
});

/** The user's own pages, in both installer editions. */
export const ownPages: RouteSet = {
  GreadSet: found(
    lazy(() => import('./GreadSet')),
    'account.setAccount',
  ),
  thirdAccountBind: found(
    lazy(() => import('./ThirdAccountBind')),
    'login.accountAndSecurity',
  ),
  CompleteAccount: { screen: lazy(() => import('./CompleteAccount')) },
  ChangePhoneBind: { screen: lazy(() => import('./ChangePhoneBind')) },
};

/** What the international edition adds or has in another form. */
export const ownPagesIntl: RouteSet = {
  GreadSet: { screen: lazy(() => import('./GreadSetEn')) },
  UserPasswordEn: { screen: lazy(() => import('./UserPasswordEn')) },
  LanguageSetting: { screen: lazy(() => import('./LanguageSetting')) },
  AddUserProfile: { screen: lazy(() => import('./AddUserProfile')) },
};
