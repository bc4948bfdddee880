import { I18n } from '#/core/text/I18n';

/** The texts of the kit's own buttons, in the present language. */
export const kitLocale = {
  get okText() {
    return I18n.t('common.confirm');
  },
  get cancelText() {
    return I18n.t('common.cancel');
  },
  get buttonText() {
    return I18n.t('common.button');
  },
};
