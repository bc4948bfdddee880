import { lazyScreen } from '#/core/lazyScreen';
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
    lazyScreen(() => import('./GreadSet')),
    'account.setAccount',
  ),
  thirdAccountBind: found(
    lazyScreen(() => import('./ThirdAccountBind')),
    'login.accountAndSecurity',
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
