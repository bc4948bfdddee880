import { createElement } from 'react';
import { type AlertButton, overlays } from '#/core/overlays';
import { AlertDialog } from './AlertDialog';
import { withRoles } from './Answers';

type Question = {
  title?: string;
  message?: string;
  buttons: AlertButton[];
  /** False: only its buttons end it. */
  cancelable?: boolean;
  /** A tap beside it closes it too. */
  closeOnBackdrop?: boolean;
};

/** Shows something above all screens and gives the key by which `overlays.close` takes it away. */
export const showByKey = (entry: Parameters<typeof overlays.show>[0]): number => {
  overlays.show(entry);
  return overlays.list().at(-1)?.id ?? 0;
};

export const ask = ({ title, message, buttons, cancelable, closeOnBackdrop }: Question): number => {
  const answers = withRoles(buttons);
  /** There is nothing to decide: who leaves it has pressed its button. */
  const isMessage = buttons.length === 1;
  if ((cancelable !== false || isMessage) && !closeOnBackdrop) {
    return showByKey({ kind: 'alert', title, message, buttons: answers });
  }
  return showByKey({
    kind: 'element',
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
