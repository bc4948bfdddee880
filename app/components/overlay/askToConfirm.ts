import { I18n } from '#/core/text/I18n';
import { ask } from './ask';

/** What has no risk is done at once, else the user first agrees to it. */
export const askToConfirm = (risk: string | undefined, run: () => void): void => {
  if (!risk) {
    run();
    return;
  }
  ask({
    title: I18n.t('common.notice'),
    message: risk,
    buttons: [{ text: I18n.t('common.cancel') }, { text: I18n.t('common.confirm'), onPress: run }],
  });
};
