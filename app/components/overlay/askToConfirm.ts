import { I18n } from '#/core/text/I18n';
import { ask } from './ask';

/** `act`: the label of the confirm button. */
type Question = { title?: string; act?: string };

/** Runs at once without a risk, else after the user has agreed to it. */
export const askToConfirm = (risk: string | undefined, run: () => void, { title, act }: Question = {}): void => {
  if (!risk) {
    run();
    return;
  }
  ask({
    title: title ?? I18n.t('common.notice'),
    message: risk,
    buttons: [{ text: I18n.t('common.cancel') }, { text: act ?? I18n.t('common.confirm'), onPress: run }],
  });
};

/** The same before a form is saved. */
export const askToSave = (risk: string | undefined, run: () => void): void =>
  askToConfirm(risk, run, { title: I18n.t('common.saveAnyway'), act: I18n.t('common.save') });
