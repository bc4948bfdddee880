import type { AlertButton } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { ask } from './ask';

type Options = {
  title?: string;
  content?: string;
  showCancel?: boolean;
  confirmText?: string;
  cancelText?: string;
  onConfirmPress?: () => void;
  onCancelPress?: () => void;
  closeOnClickOverlay?: boolean;
};

type Button = { text?: string; onPress?: () => void };
type AlertOptions = { cancelable?: boolean };
type AlertArguments =
  | [content: string]
  | [title: string, content: string, buttons?: Button[], options?: AlertOptions]
  | [content: string, buttons: Button[], options?: AlertOptions];

/**
 * Returns the dialog's options for the arguments of an alert. These are a title, a text, buttons and settings, or the
 * same without the title. If the text is empty, the title takes its place.
 */
export const alertOptions = (...[first, second, third, fourth]: AlertArguments): Options => {
  const hasTitle = typeof second === 'string';
  const content = hasTitle ? second : first;
  const buttonList = hasTitle ? third : second;
  const { cancelable } = ((hasTitle ? fourth : third) ?? {}) as AlertOptions;
  const buttons = Array.isArray(buttonList) ? buttonList : [];
  const [cancelButton, confirmButton = cancelButton] = buttons;
  const hasCancel = buttons.length > 1;
  return {
    title: hasTitle && content ? first : '',
    content: content || first,
    showCancel: hasCancel,
    confirmText: confirmButton?.text,
    onConfirmPress: confirmButton?.onPress,
    ...(hasCancel && { cancelText: cancelButton?.text, onCancelPress: cancelButton?.onPress }),
    closeOnClickOverlay: cancelable === true,
  };
};

/** Asks the user to confirm something. Returns the question's key for `overlays.close`. */
const confirm = ({
  title,
  content,
  showCancel = true,
  confirmText = I18n.t('common.confirm'),
  cancelText = I18n.t('common.cancel'),
  onConfirmPress,
  onCancelPress,
  closeOnClickOverlay = false,
}: Options = {}) => {
  const cancelButton: AlertButton = { text: cancelText, style: 'cancel', onPress: onCancelPress };
  const confirmButton: AlertButton = { text: confirmText, onPress: onConfirmPress };
  return ask({
    title,
    message: content,
    buttons: showCancel ? [cancelButton, confirmButton] : [confirmButton],
    closeOnBackdrop: closeOnClickOverlay,
  });
};

/** A question with one or two buttons. It closes before it calls the pressed button's handler. */
export const Dialog = { confirm, alert: (...args: AlertArguments) => confirm(alertOptions(...args)) };
