import { ask } from '#/components/overlay/ask';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

/** Asks whether to sign out, and starts it. */
export const askSignOut = (): void => {
  ask({
    title: I18n.t('account.exitAccount'),
    message: I18n.t('account.changeAccount'),
    buttons: [
      { text: I18n.t('common.noAndThankyou'), style: 'cancel' },
      { text: I18n.t('account.exitAccount'), onPress: () => store.dispatch(appActions.logout()) },
    ],
  });
};
