import { I18n } from '#/core/text/I18n';
import { ask } from './ask';

type Question = {
  title: string;
  message?: string;
  /** The label of the confirm button, by default "Delete". */
  act?: string;
  /** The label of the other button, by default "Cancel". */
  stay?: string;
};

/** Asks before something is lost for good. Returns the question's key for `overlays.close`. */
export const askBefore = (
  { title, message, act = I18n.t('common.delete'), stay = I18n.t('common.cancel') }: Question,
  run: () => void,
): number =>
  ask({
    title,
    message,
    buttons: [
      { text: stay, style: 'cancel' },
      { text: act, style: 'danger', onPress: run },
    ],
  });
