import { ask } from '#/components/overlay/ask';
import { I18n } from '#/core/text/I18n';

/** Through the cloud a wrong line can't be mended from there any more. */
export const askToChangeLines = (fromNimbo: boolean, change: () => void): void => {
  if (!fromNimbo) {
    change();
    return;
  }
  ask({
    title: I18n.t('createNet.changeLine'),
    message: I18n.t('createNet.changeLineTip'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('createNet.changeIt'), onPress: change },
    ],
  });
};
