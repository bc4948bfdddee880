import { I18n } from '#/core/text/I18n';
import { ask } from './ask';

type Question = {
  title: string;
  message?: string;
  /** The word on the button that does it: "Delete" unless told. */
  act?: string;
  /** The word on the button that leaves it: "Cancel" unless told. */
  stay?: string;
};

/** Asks before something is gone for good. Gives the key by which `overlays.close` takes the question away. */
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
