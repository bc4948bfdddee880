import { type AlertButton, overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

/** Tells the user something in a dialog. Its one button closes it, unless others are given. */
export const tell = (titleKey: string, message?: string, buttons?: AlertButton[]): void => {
  overlays.show({
    kind: 'alert',
    title: I18n.t(titleKey),
    message,
    buttons: buttons ?? [{ text: I18n.t('common.confirm') }],
  });
};
