import { createElement } from 'react';
import { type AlertButton, overlays } from '#/core/overlays';
import { AlertDialog } from './AlertDialog';
import { withRoles } from './Answers';

type Question = {
  title?: string;
  message?: string;
  buttons: AlertButton[];
  /** False: only its buttons close it. */
  cancelable?: boolean;
  /** A tap beside it closes it too. */
  closeOnBackdrop?: boolean;
};

/** Shows an overlay and returns its key for `overlays.close`. */
export const showByKey = (entry: Parameters<typeof overlays.show>[0]): number => overlays.show(entry).id;

/**
 * Asks the user a question, with a button for each answer. Unless `cancelable` is false, he can also go back without
 * answering; with `closeOnBackdrop`, a tap beside the question closes it, too. If there is only one button, going back
 * presses it, except with `closeOnBackdrop`. Returns the question's key for `overlays.close`.
 */
export const ask = ({ title, message, buttons, cancelable, closeOnBackdrop }: Question): number => {
  const answers = withRoles(buttons);
  /** With one button there is nothing to decide, so closing it presses the button. */
  const isMessage = buttons.length === 1;
  if ((cancelable !== false || isMessage) && !closeOnBackdrop) {
    // In an overlay of this kind, going back presses the button that cancels, or the only one.
    return showByKey({ kind: 'alert', title, message, buttons: answers });
  }
  return showByKey({
    kind: 'element',
    isDialog: true,
    onBack: cancelable === false ? () => true : undefined,
    render: (close) =>
      createElement(AlertDialog, {
        title,
        message,
        buttons: answers,
        close,
        onBackdrop: closeOnBackdrop ? close : undefined,
      }),
  });
};
