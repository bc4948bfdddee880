import { ask } from '#/components/overlay/ask';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Tells what signing in is needed for, and leads there unless the user declines. */
export const askToSignIn = (textKey: string, buttonKey = 'login.goLogin', onDecline?: () => void): void => {
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t(textKey),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel', onPress: onDecline },
      { text: I18n.t(buttonKey), onPress: () => navigate('Login') },
    ],
  });
};
