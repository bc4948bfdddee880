import { I18n } from './I18n';

/** The message for a failure for which a device gives no reason. */
export const tryLater = () => I18n.t('common.failedForNow');
