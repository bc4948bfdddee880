import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';

/** Says why something can't be done now. */
export const explain = (message: string) => tell('common.notice', message, [{ text: I18n.t('common.gotit') }]);
