import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

/** An alert with one button. */
export const say = (message?: string, title = I18n.t('common.notice')) =>
  overlays.show({ kind: 'alert', title, message, buttons: [{ text: I18n.t('common.confirm') }] });
