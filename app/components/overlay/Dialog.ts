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

/** Turns the arguments of an alert into the options of a dialog. */
export const alertOptions = (...[first, second, third, fourth]: AlertArguments): Options => {
  const titled = typeof second === 'string';
  const content = titled ? second : first;
  const list = titled ? third : second;
  const { cancelable } = ((titled ? fourth : third) ?? {}) as AlertOptions;
  const buttons = Array.isArray(list) ? list : [];
  const [cancel, confirm = cancel] = buttons;
  return {
    title: titled && content ? first : '',
    content: content || first,
    showCancel: buttons.length > 1,
    confirmText: confirm?.text,
    onConfirmPress: confirm?.onPress,
    ...(buttons.length > 1 && { cancelText: cancel?.text, onCancelPress: cancel?.onPress }),
    closeOnClickOverlay: cancelable === true,
  };
};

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
  const refuse: AlertButton = { text: cancelText, style: 'cancel', onPress: onCancelPress };
  const accept: AlertButton = { text: confirmText, onPress: onConfirmPress };
  return ask({
    title,
    message: content,
    buttons: showCancel ? [refuse, accept] : [accept],
    closeOnBackdrop: closeOnClickOverlay,
  });
};

/** A question with one or two buttons. It closes before it calls the pressed button's handler. */
export const Dialog = { confirm, alert: (...args: AlertArguments) => confirm(alertOptions(...args)) };
