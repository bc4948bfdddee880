/*
 * Leads a user to the login so that a quote can be shown with its prices, either directly or after
 * a dialog asks first. The quote itself is not handed to the login; only its id is kept, in the
 * store.
 */
import { ask } from '#/components/overlay/ask';
import { navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { SchemeResult } from '../making/schemeRecords';

/** Opens the login, which then returns to this quote with its prices. */
export const signInForPrices = ({ schemeId }: SchemeResult) => {
  // Comes before the navigation, so the id is already stored when the login opens.
  store.dispatch(appActions.setSchemeId(`${schemeId}`));
  navigate('Login', { navMethod: 'TRUENAME' });
};

export const offerSignIn = (quote: SchemeResult) =>
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t('makeSchemes.loginFirst2Price'),
    buttons: [
      { text: I18n.t('common.cancel') },
      { text: I18n.t('makeSchemes.goLogin'), onPress: () => signInForPrices(quote) },
    ],
  });
