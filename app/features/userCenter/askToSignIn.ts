import { ask } from '#/components/overlay/ask';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Tells why signing in is needed, and opens the login if the user agrees. */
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
