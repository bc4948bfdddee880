import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

/** Shows an alert without a title and with one button. */
export const alertMsg = (text: string, _ignored?: unknown, onConfirm?: () => void): void => {
  overlays.show({
    kind: 'alert',
    message: text,
    buttons: [{ text: I18n.t('common.confirm'), onPress: onConfirm }],
  });
};
